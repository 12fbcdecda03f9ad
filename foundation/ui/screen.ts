// What the screen and the device ask of a component: narrow or wide, phone or desktop, focus, long lists.
import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { isDialogLoading } from './controls/dialogFocus';

const WIDE_QUERY = '(min-width: 48em)';

function watchWidth(onChange: () => void) {
  const query = window.matchMedia(WIDE_QUERY);
  query.addEventListener('change', onChange);
  return () => query.removeEventListener('change', onChange);
}

/** Less than 768 px wide; false until the screen can be measured. */
export const useIsNarrow = (): boolean =>
  useSyncExternalStore(
    watchWidth,
    () => !window.matchMedia(WIDE_QUERY).matches,
    () => false,
  );

/** The user agent of a phone or tablet; false until mounted. */
export function useIsMobile(): { isMobile: boolean } {
  const isNarrow = useIsNarrow();
  const [isMobile, setIsMobile] = useState(false);

  // Device emulation in a browser's tools changes the width and the user agent together.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the width is the signal to look again
  useEffect(() => setIsMobile(isMobileUserAgent()), [isNarrow]);

  return { isMobile };
}

/** A Mac, iPhone or iPad; false until mounted. */
export function useIsMac(): boolean {
  const [isMac, setIsMac] = useState(false);
  useEffect(() => setIsMac(navigator.userAgent.includes('Mac')), []);
  return isMac;
}

/**
 * Focuses the element after mounting and whenever `trigger` changes; never without one. Not on phones, where the
 * keyboard would jump up, not inside a frame, which would take the focus from the page around it, and not while the user
 * waits for a dialog.
 */
export function useAutoFocus<T extends HTMLElement = HTMLTextAreaElement>(trigger: unknown) {
  const elementRef = useRef<T>(null);
  const { isIframe } = useUrlVariant();

  useEffect(() => {
    if (trigger === undefined || isIframe || isMobileUserAgent() || isDialogLoading()) return;
    elementRef.current?.focus();
  }, [trigger, isIframe]);

  return elementRef;
}

/** How many entries of a long list to show; the caller cuts the list. */
export function useLoadMore(initial: number, step: number) {
  const [visibleContentCount, setVisibleContentCount] = useState(initial);
  const handleLoadMore = useCallback(() => setVisibleContentCount((count) => count + step), [step]);
  return { visibleContentCount, handleLoadMore };
}

// Hooks for components that depend on the screen or the device: its width, its kind, the first focus, and long lists.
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

/** Tells whether the window is less than 768 px wide. Returns false while the page is pre-rendered. */
export const useIsNarrow = (): boolean =>
  useSyncExternalStore(
    watchWidth,
    () => !window.matchMedia(WIDE_QUERY).matches,
    () => false,
  );

/** Tells whether the user agent is that of a phone or tablet. Returns false until the component has mounted. */
export function useIsMobile(): { isMobile: boolean } {
  const isNarrow = useIsNarrow();
  const [isMobile, setIsMobile] = useState(false);

  // Device emulation in a browser's tools changes the width and the user agent together.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new width may mean a new user agent
  useEffect(() => setIsMobile(isMobileUserAgent()), [isNarrow]);

  return { isMobile };
}

/** Tells whether the device is a Mac, an iPhone or an iPad. Returns false until the component has mounted. */
export function useIsMac(): boolean {
  const [isMac, setIsMac] = useState(false);
  useEffect(() => setIsMac(navigator.userAgent.includes('Mac')), []);
  return isMac;
}

/**
 * Returns a ref, and focuses its element after mounting and whenever `trigger` changes, but never while `trigger` is
 * undefined. Doesn't focus the element:
 * - on phones and tablets, because the keyboard would open,
 * - in a frame, because the page around the frame would lose the focus,
 * - while the user waits for a dialog that is loading.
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

/** Returns how many entries of a long list to show, and a function that shows more. The caller shortens the list. */
export function useLoadMore(initial: number, step: number) {
  const [visibleContentCount, setVisibleContentCount] = useState(initial);
  const handleLoadMore = useCallback(() => setVisibleContentCount((count) => count + step), [step]);
  return { visibleContentCount, handleLoadMore };
}

// Hooks for components that depend on the screen or the device: its width, its kind, the first focus, and long lists.
import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { isMobileDevice, isMobileUserAgent } from '~/foundation/config/platformInfo';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { isDialogLoading, isUserElsewhere } from './controls/dialogFocus';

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
 *
 * Composers pass their `attachments`, and get the focus when these change, too. But files can also return to a composer
 * by themselves, for example after a failed order. So the composer then doesn't take the focus from another text field
 * or from a dialog.
 */
export function useAutoFocus<T extends HTMLElement = HTMLTextAreaElement>(trigger: unknown, attachments?: unknown) {
  const elementRef = useRef<T>(null);
  const lastTrigger = useRef<unknown>(undefined);
  const { isIframe } = useUrlVariant();

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the attachments matters
  useEffect(() => {
    const isSameTrigger = lastTrigger.current === trigger;
    lastTrigger.current = trigger;
    if (trigger === undefined || isIframe || isMobileDevice() || isDialogLoading()) return;
    if (isSameTrigger && isUserElsewhere(elementRef.current)) return;
    elementRef.current?.focus();
  }, [trigger, attachments, isIframe]);

  return elementRef;
}

/** Returns how many entries of a long list to show, and a function that shows more. The caller shortens the list. */
export function useLoadMore(initial: number, step: number) {
  const [visibleContentCount, setVisibleContentCount] = useState(initial);
  const handleLoadMore = useCallback(() => setVisibleContentCount((count) => count + step), [step]);
  return { visibleContentCount, handleLoadMore };
}

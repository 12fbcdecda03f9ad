import { type RefObject, useEffect, useEffectEvent } from 'react';

/** The next page is loaded when the end of the list is this close to the lower edge of its scroller. */
const MARGIN = '400px';

/**
 * Calls `loadMore` when the end of a list comes into view or near it, and again while it stays near. After a failure, the
 * next call waits until the user has scrolled away and back. Otherwise a failing service would get one request after
 * another.
 */
export function useLoadMoreNearEnd(
  scroller: RefObject<HTMLElement | null>,
  end: RefObject<HTMLElement | null>,
  loadMore: () => Promise<boolean>,
  /** True once the list has items. */
  isReady: boolean,
): void {
  const load = useEffectEvent(loadMore);

  useEffect(() => {
    const mark = end.current;
    if (!mark || !isReady) return;
    const observer = new IntersectionObserver(
      async ([entry]) => {
        if (!entry?.isIntersecting || !(await load())) return;
        // The observer only reports changes. If it starts again, it also reports that the end is still near.
        observer.unobserve(mark);
        observer.observe(mark);
      },
      // Without `root`, the margin has no effect, because the scroller clips the list.
      { root: scroller.current, rootMargin: MARGIN },
    );
    observer.observe(mark);
    return () => observer.disconnect();
  }, [scroller, end, isReady]);
}

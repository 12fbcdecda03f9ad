import { type RefObject, useEffect, useEffectEvent } from 'react';

/** So far below the screen the next page is already worth asking for. */
const MARGIN = '400px';

/**
 * Asks for more as the end of a list comes near, and again while it stays near. After a failure it waits until the user
 * has scrolled away and back: a service in trouble isn't asked over and over.
 */
export function useLoadMoreNearEnd(
  end: RefObject<HTMLElement | null>,
  loadMore: () => Promise<boolean>,
  /** The list has begun. */
  isReady: boolean,
): void {
  const load = useEffectEvent(loadMore);

  useEffect(() => {
    const mark = end.current;
    if (!mark || !isReady) return;
    const observer = new IntersectionObserver(
      async ([entry]) => {
        if (!entry?.isIntersecting || !(await load())) return;
        // Watching anew reports where the mark is now.
        observer.unobserve(mark);
        observer.observe(mark);
      },
      { rootMargin: MARGIN },
    );
    observer.observe(mark);
    return () => observer.disconnect();
  }, [end, isReady]);
}

// Opens the next or previous item when the user swipes sideways. Vertical swipes scroll the page as usual.
import { useRef, useState } from 'react';
import { type SwipeEventData, useSwipeable } from 'react-swipeable';

/** In pixels. Shorter swipes have no effect. */
const SWIPE_DISTANCE = 50;

interface SwipeNavigation {
  goToNext?: () => void;
  goToPrevious?: () => void;
}

/**
 * Returns `swipeHandlers`, the props for the element that the user swipes, and `swipeOffset`, the distance in pixels
 * that the finger has moved so far.
 */
export function useSwipeNavigation({ goToNext, goToPrevious }: SwipeNavigation) {
  const isHorizontal = useRef(false);
  const [swipeOffset, setSwipeOffset] = useState(0);

  const swipeHandlers = useSwipeable({
    touchEventOptions: { passive: false },
    onSwiping({ first, absX, absY, deltaX, event }: SwipeEventData) {
      // The first movement decides whether the whole swipe is horizontal.
      if (first) isHorizontal.current = absX > absY;
      if (!isHorizontal.current) return;
      setSwipeOffset(deltaX);
      if (event.cancelable) event.preventDefault();
    },
    onSwiped({ absX, deltaX }: SwipeEventData) {
      setSwipeOffset(0);
      if (!isHorizontal.current || absX < SWIPE_DISTANCE) return;
      if (deltaX < 0) goToNext?.();
      else goToPrevious?.();
    },
  });
  return { swipeOffset, swipeHandlers };
}

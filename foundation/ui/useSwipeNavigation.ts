// A finger that moves to the side leads to the next or previous of something. Moves up and down stay the page's own.
import { useRef, useState } from 'react';
import { type SwipeEventData, useSwipeable } from 'react-swipeable';

/** In pixels. */
const SWIPE_DISTANCE = 50;

interface SwipeNavigation {
  goToNext?: () => void;
  goToPrevious?: () => void;
}

/** Spread `swipeHandlers` over the element that is swiped; `swipeOffset` is how far it has been moved. */
export function useSwipeNavigation({ goToNext, goToPrevious }: SwipeNavigation) {
  const isHorizontal = useRef(false);
  const [swipeOffset, setSwipeOffset] = useState(0);

  const swipeHandlers = useSwipeable({
    touchEventOptions: { passive: false },
    onSwiping({ first, absX, absY, deltaX, event }: SwipeEventData) {
      // The first movement settles the direction.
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

import { type PointerEvent, useRef } from 'react';

/** How far the user must swipe to close a drawer, in pixels. */
const SWIPE_DISTANCE = 60;

/** Returns the event handlers for an element that the user closes by swiping to one side. */
export function useSwipeAway(side: 'left' | 'right', onSwipe: () => void) {
  const start = useRef<{ x: number; y: number } | null>(null);

  return {
    onPointerDown(event: PointerEvent) {
      start.current = event.pointerType === 'touch' && event.isPrimary ? { x: event.clientX, y: event.clientY } : null;
    },
    onPointerUp(event: PointerEvent) {
      if (!start.current || !event.isPrimary) return;
      const right = event.clientX - start.current.x;
      const distance = side === 'right' ? right : -right;
      const down = Math.abs(event.clientY - start.current.y);
      start.current = null;
      if (distance >= SWIPE_DISTANCE && distance > 2 * down) onSwipe();
    },
    onPointerCancel() {
      start.current = null;
    },
  };
}

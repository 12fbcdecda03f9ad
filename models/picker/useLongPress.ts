import { type MouseEvent, type PointerEvent, useEffect, useRef } from 'react';

const LONG_PRESS_MS = 500;
const STILL_PX = 10;

/**
 * Returns event handlers for an element. They call `onLongPress` when a finger rests on the element, and suppress the
 * click that may follow when the finger is lifted.
 */
export function useLongPress(onLongPress: () => void) {
  const press = useRef({ timer: 0, x: 0, y: 0, wasLong: false });
  const cancel = () => clearTimeout(press.current.timer);

  useEffect(() => () => clearTimeout(press.current.timer), []);

  return {
    onPointerDown({ pointerType, clientX, clientY }: PointerEvent) {
      cancel();
      press.current.wasLong = false;
      if (pointerType !== 'touch') return;
      const timer = window.setTimeout(() => {
        press.current.wasLong = true;
        onLongPress();
      }, LONG_PRESS_MS);
      press.current = { timer, x: clientX, y: clientY, wasLong: false };
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      const { x, y } = press.current;
      if (Math.abs(clientX - x) > STILL_PX || Math.abs(clientY - y) > STILL_PX) cancel();
    },
    onPointerUp: cancel,
    onPointerCancel: cancel,
    onClickCapture(event: MouseEvent) {
      if (!press.current.wasLong) return;
      press.current.wasLong = false;
      event.preventDefault();
      event.stopPropagation();
    },
  };
}

import { type PointerEvent, useState } from 'react';

const CLOSING_DISTANCE = 150;

/** From this distance on, a press on a button of the sheet is a drag, and the button gets no click. */
const DRAG_DISTANCE = 10;

/**
 * Returns the event handlers and the distance that let a sheet follow the finger downwards. Closes the sheet if the
 * user has dragged it far enough and lets go.
 */
export function useDragToClose(onClose: () => void) {
  const [startY, setStartY] = useState<number | null>(null);
  const [distance, setDistance] = useState(0);

  const settle = () => {
    setStartY(null);
    setDistance(0);
  };

  return {
    distance,
    isDragging: startY !== null,
    dragHandlers: {
      onPointerDown(event: PointerEvent<HTMLElement>) {
        setStartY(event.clientY);
      },
      onPointerMove(event: PointerEvent<HTMLElement>) {
        if (startY === null) return;
        const moved = Math.max(0, event.clientY - startY);
        setDistance(moved);
        if (Math.abs(event.clientY - startY) > DRAG_DISTANCE) event.currentTarget.setPointerCapture(event.pointerId);
      },
      onPointerUp() {
        if (distance > CLOSING_DISTANCE) onClose();
        settle();
      },
      onPointerCancel: settle,
    },
  };
}

import { type PointerEvent, useState } from 'react';

const CLOSING_DISTANCE = 150;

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
        event.currentTarget.setPointerCapture(event.pointerId);
        setStartY(event.clientY);
      },
      onPointerMove(event: PointerEvent) {
        if (startY !== null) setDistance(Math.max(0, event.clientY - startY));
      },
      onPointerUp() {
        if (distance > CLOSING_DISTANCE) onClose();
        settle();
      },
      onPointerCancel: settle,
    },
  };
}

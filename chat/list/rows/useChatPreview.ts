// Decides when the preview of a chat appears beside its row in the chat list.
import { type PointerEvent, useCallback, useEffect, useRef, useState } from 'react';

const DELAY_MS = 600;

export interface PreviewPlace {
  chatKey: string;
  top: number;
  left: number;
}

/** Returns event handlers for the element around the rows, and the position of the preview while it is shown. */
export function useChatPreview(isOff: boolean) {
  const [place, setPlace] = useState<PreviewPlace | null>(null);
  const timer = useRef(0);
  const hoveredRow = useRef<Element | null>(null);
  const pointer = useRef({ x: 0, y: 0 });

  /** Hides the preview until the mouse moves to another row. */
  const hide = useCallback(() => {
    clearTimeout(timer.current);
    setPlace(null);
  }, []);

  useEffect(() => {
    window.addEventListener('keydown', hide);
    return () => {
      window.removeEventListener('keydown', hide);
      hide();
    };
  }, [hide]);

  const leave = () => {
    hoveredRow.current = null;
    hide();
  };

  const rowOf = (target: EventTarget) => (target as Element).closest<HTMLElement>('[data-chat-key]');

  // When the list moves and another row comes under the resting mouse, the preview disappears. That row doesn't open a
  // preview.
  const onPointerOver = ({ target }: PointerEvent) => {
    if (rowOf(target) !== hoveredRow.current) leave();
  };

  const onPointerMove = ({ target, pointerType, screenX, screenY }: PointerEvent) => {
    const hasMoved = screenX !== pointer.current.x || screenY !== pointer.current.y;
    pointer.current = { x: screenX, y: screenY };
    const row = rowOf(target);
    if (pointerType !== 'mouse' || !hasMoved || row === hoveredRow.current) return;
    leave();
    hoveredRow.current = row;
    if (!row) return;
    timer.current = window.setTimeout(() => {
      const { top, right } = row.getBoundingClientRect();
      setPlace({ chatKey: row.dataset.chatKey ?? '', top, left: right + 12 });
    }, DELAY_MS);
  };

  return {
    preview: isOff ? null : place,
    previewHandlers: { onPointerOver, onPointerMove, onPointerLeave: leave, onPointerDown: hide, onWheel: hide },
  };
}

// A bar at the composer's upper edge, which the user drags with a finger to make the field higher or lower.
import { type PointerEvent, type RefObject, useRef } from 'react';
import styles from './Composer.module.css';

/** Limits for the height, in pixels, that the user can give the composer's field. */
export const MIN_FIELD_HEIGHT = 56;
export const MAX_FIELD_HEIGHT = 359;

export function ComposerResizeHandle({ field }: { field: RefObject<HTMLTextAreaElement | null> }) {
  const start = useRef({ y: 0, height: 0 });

  const onPointerDown = (event: PointerEvent) => {
    event.currentTarget.setPointerCapture?.(event.pointerId);
    start.current = { y: event.clientY, height: field.current?.offsetHeight ?? MIN_FIELD_HEIGHT };
  };

  const onPointerMove = ({ clientY, buttons }: PointerEvent) => {
    const area = field.current;
    if (!area || !buttons) return;
    const height = start.current.height + start.current.y - clientY;
    area.style.height = `${Math.min(Math.max(height, MIN_FIELD_HEIGHT), MAX_FIELD_HEIGHT)}px`;
    area.scrollTop = area.scrollHeight;
  };

  return <div className={styles.handle} aria-hidden onPointerDown={onPointerDown} onPointerMove={onPointerMove} />;
}

// A bar on the composer's upper edge, by which a finger draws it higher or lower.
import { type PointerEvent, type RefObject, useRef } from 'react';
import styles from './Composer.module.css';

export const LOWEST = 56;
export const HIGHEST = 359;

export function ComposerHandle({ field }: { field: RefObject<HTMLTextAreaElement | null> }) {
  const start = useRef({ y: 0, height: 0 });

  const onPointerDown = (event: PointerEvent) => {
    // Without the capture, the moves would stop arriving as soon as the finger leaves this bar.
    event.currentTarget.setPointerCapture?.(event.pointerId);
    start.current = { y: event.clientY, height: field.current?.offsetHeight ?? LOWEST };
  };

  const onPointerMove = ({ clientY, buttons }: PointerEvent) => {
    const area = field.current;
    if (!area || !buttons) return;
    // `clientY` grows downwards, so drawing up adds height: from 100px at y 500, a finger at y 450
    // gives 150px. At y 100 the result would be 500px, which is cut to 359.
    const height = start.current.height + start.current.y - clientY;
    area.style.height = `${Math.min(Math.max(height, LOWEST), HIGHEST)}px`;
    area.scrollTop = area.scrollHeight;
  };

  return <div className={styles.handle} aria-hidden onPointerDown={onPointerDown} onPointerMove={onPointerMove} />;
}

import { useLayoutEffect, useRef } from 'react';
import { toastColumn } from './UndoCountdownToasts';

/**
 * Takes the toasts that offer to undo a deletion into a drawer while the drawer is open. Screen readers and the Tab key
 * can't leave the drawer, so they couldn't reach the toasts' buttons outside of it.
 */
export function UndoToastPlace({ isOpen }: { isOpen: boolean }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!isOpen || !place.current) return;
    moveAnimated(toastColumn(), place.current);
    return () => moveAnimated(toastColumn(), document.body);
  }, [isOpen]);
  return <div ref={place} />;
}

const targetOf = ({ effect }: Animation) => (effect as KeyframeEffect).target;

/** Moves an element to another place. Its animations go on, although browsers would start them again. */
function moveAnimated(element: HTMLElement, place: HTMLElement): void {
  const earlier = element.getAnimations({ subtree: true });
  const times = new Map(earlier.map((animation) => [targetOf(animation), animation.currentTime]));
  place.append(element);
  for (const animation of element.getAnimations({ subtree: true })) {
    const time = times.get(targetOf(animation));
    if (time === undefined) animation.finish();
    else animation.currentTime = time;
  }
}

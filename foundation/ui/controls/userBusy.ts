// Whether the user is in the middle of something: he writes, awaits an answer, or has a dialog open.
import { useEffect } from 'react';
import { create } from 'zustand';
import { useIsDialogSlotTaken } from './openDialogs';

const answersArriving = create(() => 0);

/** For the screen on which an answer is awaited and read. */
export function useUserBusyWhile(isArriving: boolean): void {
  useEffect(() => {
    if (!isArriving) return;
    answersArriving.setState((count) => count + 1, true);
    return () => answersArriving.setState((count) => count - 1, true);
  }, [isArriving]);
}

/** Whoever stops for so long isn't in the middle of a word. */
const WRITING_PAUSE_MS = 5000;

const isWriting = create(() => false);
let pause: ReturnType<typeof setTimeout> | undefined;

/** Also called when a dialog gives way: it then stays away for as long as after a letter. */
export function markUserBusy(): void {
  clearTimeout(pause);
  pause = setTimeout(() => isWriting.setState(false, true), WRITING_PAUSE_MS);
  isWriting.setState(true, true);
}

if (typeof window !== 'undefined') {
  // In whatever field. An input method tells of each step of a composition in the same way. The field hears it first: drawn
  // anew before that, it would stand there without the letter.
  window.addEventListener('input', markUserBusy);
}

/** The user is in the middle of something: nothing may open by itself. */
export function useIsUserBusy(): boolean {
  const isTaken = useIsDialogSlotTaken();
  const isAnswerArriving = answersArriving((count) => count > 0);
  return isWriting() || isTaken || isAnswerArriving;
}

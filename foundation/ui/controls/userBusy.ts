// Knows whether the user is busy: they are writing, waiting for an answer, or have a dialog open.
import { useEffect } from 'react';
import { create } from 'zustand';
import { useIsDialogSlotTaken } from './openDialogs';

const answersArriving = create(() => 0);

/** Marks the user as busy while an answer is arriving on the screen. */
export function useUserBusyWhile(isArriving: boolean): void {
  useEffect(() => {
    if (!isArriving) return;
    answersArriving.setState((count) => count + 1, true);
    return () => answersArriving.setState((count) => count - 1, true);
  }, [isArriving]);
}

/** A user who hasn't typed for this long is no longer writing. */
const WRITING_PAUSE_MS = 5000;

const isWriting = create(() => false);
let pause: ReturnType<typeof setTimeout> | undefined;

/**
 * Marks the user as busy for a few seconds. Called for each typed character. Also called when a dialog that has opened
 * by itself closes because the user types or clicks, so that it doesn't open again immediately.
 */
export function markUserBusy(): void {
  clearTimeout(pause);
  pause = setTimeout(() => isWriting.setState(false, true), WRITING_PAUSE_MS);
  isWriting.setState(true, true);
}

if (typeof window !== 'undefined') {
  // 'input' events come from all text fields, also while the user composes a Chinese or Japanese character. This
  // listener must run after the field's own handler, so it doesn't use `capture`. Otherwise React could render the
  // field with its old text, and the typed character would be lost.
  window.addEventListener('input', markUserBusy);
}

/** Tells whether the user is busy. While they are, no dialog may open by itself. */
export function useIsUserBusy(): boolean {
  const isTaken = useIsDialogSlotTaken();
  const isAnswerArriving = answersArriving((count) => count > 0);
  return isWriting() || isTaken || isAnswerArriving;
}

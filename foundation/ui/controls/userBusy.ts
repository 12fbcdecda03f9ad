// Knows whether the user is busy: they are writing, waiting for an answer, or have a dialog open.
import { useEffect } from 'react';
import { create } from 'zustand';
import { useIsDialogSlotTaken } from './openDialogs';

/** Returns a store that is true for some milliseconds after each call of the function `start`. */
function createTimedState(milliseconds: number) {
  const store = create(() => false);
  let end: ReturnType<typeof setTimeout> | undefined;
  const start = () => {
    clearTimeout(end);
    end = setTimeout(() => store.setState(false, true), milliseconds);
    store.setState(true, true);
  };
  return [store, start] as const;
}

/** A user who hasn't typed for five seconds is no longer writing. */
const [isWriting, startWriting] = createTimedState(5000);
/** After the end of an answer, the user gets half a minute to read it. */
const [isReading, startReading] = createTimedState(30_000);
const answersArriving = create(() => 0);

/** Marks the user as busy while an answer is arriving on the screen. */
export function useUserBusyWhile(isArriving: boolean): void {
  useEffect(() => {
    if (!isArriving) return;
    answersArriving.setState((count) => count + 1, true);
    return () => {
      answersArriving.setState((count) => count - 1, true);
      startReading();
    };
  }, [isArriving]);
}

/**
 * Marks the user as busy for a few seconds. Called for each typed character. Also called when a dialog that has opened
 * by itself closes because the user types or clicks, so that it doesn't open again immediately.
 */
export const markUserBusy = startWriting;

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

/** Tells whether the user is busy or is probably still reading the last answer. Until then, offers wait. */
export function useIsUserBusyOrReading(): boolean {
  const isBusy = useIsUserBusy();
  return isReading() || isBusy;
}

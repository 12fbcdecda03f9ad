// Which dialogs are open: they lie over each other, and those that nobody asked for wait until the user has a moment.
import { useEffect, useEffectEvent, useId, useLayoutEffect, useState } from 'react';
import { create } from 'zustand';
import { randomUuid } from '~/foundation/format/randomUuid';
import { useBackCloses } from '~/foundation/shell/dialogHistory';
import { dialogStore } from '~/foundation/shell/dialogs';

/** By their ids, the topmost last. */
const openDialogs = create<string[]>(() => []);

let shownCount = 0;

function countShown(change: number): void {
  shownCount += change;
  // The styles keep everything behind a dialog still. While one is on its way the page lives on.
  document.documentElement.toggleAttribute('data-dialog-open', shownCount > 0);
}

/** For a dialog that opens after some work: nothing else opens meanwhile. Returns how to give the place back. */
export function takePlace(id: string = randomUuid()): () => void {
  openDialogs.setState((ids) => [...ids, id], true);
  return () => openDialogs.setState((ids) => ids.filter((other) => other !== id), true);
}

/** Of dialogs that lie over each other only the one on top hears the keyboard and Back: they close one at a time. */
export function useIsOnTop(isOpen: boolean, onClose: () => void): boolean {
  const id = useId();
  useBackCloses(isOpen, onClose);
  // Before it is painted: a dialog that can be seen hears Escape.
  useLayoutEffect(() => {
    if (!isOpen) return;
    const leavePlace = takePlace(id);
    countShown(1);
    return () => {
      leavePlace();
      countShown(-1);
    };
  }, [isOpen, id]);
  return openDialogs((ids) => ids.at(-1) === id);
}

/** The code of a dialog that was asked for may still be on its way. */
const isDialogComing = (asked: object): boolean => Object.values(asked).some(Boolean);

/** For effects: of several that would open something at the same moment only the first one finds the place free. */
export const isPlaceTaken = (): boolean => openDialogs.getState().length > 0 || isDialogComing(dialogStore.getState());

export function useIsPlaceTaken(): boolean {
  const isOpen = openDialogs((ids) => ids.length > 0);
  const isComing = dialogStore(isDialogComing);
  return isOpen || isComing;
}

const answersArriving = create(() => 0);

/** For the screen on which an answer is awaited and read. */
export function useAnswerArriving(isArriving: boolean): void {
  useEffect(() => {
    if (!isArriving) return;
    answersArriving.setState((count) => count + 1, true);
    return () => answersArriving.setState((count) => count - 1, true);
  }, [isArriving]);
}

/** The user is in the middle of something: nothing may open by itself. */
export function useIsUserBusy(): boolean {
  const isTaken = useIsPlaceTaken();
  const isAnswerArriving = answersArriving((count) => count > 0);
  return isTaken || isAnswerArriving;
}

/** For a dialog that nobody asked for: it opens once it is due and the user isn't busy. */
export function useSelfOpening(isDue: boolean, onOpen?: () => void) {
  /** While it is open. */
  const [leavePlace, setLeavePlace] = useState<() => void>();
  const [wasOpened, setWasOpened] = useState(false);
  const isUserBusy = useIsUserBusy();

  const open = useEffectEvent(() => {
    // Of several that are due at the same moment the first one gets the place.
    if (wasOpened || isPlaceTaken()) return;
    const leave = takePlace();
    setLeavePlace(() => leave);
    setWasOpened(true);
    onOpen?.();
  });

  useEffect(() => {
    if (isDue && !isUserBusy) open();
  }, [isDue, isUserBusy]);

  useEffect(() => leavePlace, [leavePlace]);

  return { isOpen: leavePlace !== undefined, close: () => setLeavePlace(undefined) };
}

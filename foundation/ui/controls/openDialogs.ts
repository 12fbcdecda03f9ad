// Which dialogs are open or on their way, and which of them lies on top.
import { useId, useLayoutEffect } from 'react';
import { create } from 'zustand';
import { randomUuid } from '~/foundation/format/randomUuid';
import { useCloseOnBack } from '~/foundation/shell/dialogHistory';
import { dialogStore } from '~/foundation/shell/dialogs';

/** By their ids, the topmost last. */
const openDialogs = create<string[]>(() => []);

let shownCount = 0;

function countShown(change: number): void {
  shownCount += change;
  // The styles keep everything behind a dialog still. While one is on its way the page lives on.
  document.documentElement.toggleAttribute('data-dialog-open', shownCount > 0);
}

/** False while a dialog's code is loading, or while it opens by itself: until then the keys belong to the page. */
export const isDialogShown = (): boolean => shownCount > 0;

/** For a dialog that opens after some work: nothing else opens meanwhile. Returns how to give the place back. */
export function reserveDialogSlot(id: string = randomUuid()): () => void {
  openDialogs.setState((ids) => [...ids, id], true);
  return () => openDialogs.setState((ids) => ids.filter((other) => other !== id), true);
}

/** Of dialogs that lie over each other only the one on top hears the keyboard and Back: they close one at a time. */
export function useDialogStack(isOpen: boolean, onClose: () => void): boolean {
  const id = useId();
  useCloseOnBack(isOpen, onClose);
  // Before it is painted: a dialog that can be seen hears Escape.
  useLayoutEffect(() => {
    if (!isOpen) return;
    const releaseDialogSlot = reserveDialogSlot(id);
    countShown(1);
    return () => {
      releaseDialogSlot();
      countShown(-1);
    };
  }, [isOpen, id]);
  return openDialogs((ids) => ids.at(-1) === id);
}

/** The code of a dialog that was asked for may still be on its way. */
const isDialogComing = (asked: object): boolean => Object.values(asked).some(Boolean);

/** For effects: of several that would open something at the same moment only the first one finds the place free. */
export const isDialogSlotTaken = (): boolean =>
  openDialogs.getState().length > 0 || isDialogComing(dialogStore.getState());

export function useIsDialogSlotTaken(): boolean {
  const isOpen = openDialogs((ids) => ids.length > 0);
  const isComing = dialogStore(isDialogComing);
  return isOpen || isComing;
}

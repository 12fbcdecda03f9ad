// Knows which dialogs are open or about to open, and which one is on top.
import { useId, useLayoutEffect } from 'react';
import { create } from 'zustand';
import { randomUuid } from '~/foundation/format/randomUuid';
import { useCloseOnBack } from '~/foundation/shell/dialogHistory';
import { dialogStore } from '~/foundation/shell/dialogs';

/** The ids of the dialogs, the topmost last. */
const openDialogs = create<string[]>(() => []);

let shownCount = 0;

function countShown(change: number): void {
  shownCount += change;
  // kit.css pauses all animations behind an open dialog. While a dialog's code is loading, the animations go on.
  document.documentElement.toggleAttribute('data-dialog-open', shownCount > 0);
}

/**
 * Tells whether a dialog is open and gets the keys. False while the code of a dialog is loading, and while a dialog
 * that opens by itself is still appearing: then the keys belong to the page.
 */
export const isDialogShown = (): boolean => shownCount > 0;

/**
 * Called when a dialog opens or begins to load. Until the returned function is called, no other dialog opens by itself,
 * and Escape doesn't close the dialogs that were open before.
 */
export function reserveDialogSlot(id: string = randomUuid()): () => void {
  openDialogs.setState((ids) => [...ids, id], true);
  return () => openDialogs.setState((ids) => ids.filter((other) => other !== id), true);
}

/**
 * Registers an open dialog, and tells whether it is on top. Only the topmost dialog reacts to the keyboard and to the
 * browser's Back button, so that dialogs close one at a time.
 */
export function useDialogStack(isOpen: boolean, onClose: () => void): boolean {
  const id = useId();
  useCloseOnBack(isOpen, onClose);
  // A layout effect, so that the dialog reacts to Escape as soon as it is visible.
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

/** Tells whether `openDialog` has opened a dialog that isn't closed yet. The dialog's code may still be loading. */
const isDialogComing = (asked: object): boolean => Object.values(asked).some(Boolean);

/**
 * Tells whether a dialog is open or about to open. Effects call this function just before they open a dialog. The value
 * of `useIsDialogSlotTaken` may be stale then, because another effect may have opened a dialog after the last render.
 */
export const isDialogSlotTaken = (): boolean =>
  openDialogs.getState().length > 0 || isDialogComing(dialogStore.getState());

/** Tells whether a dialog is open or about to open, and renders the component again when this changes. */
export function useIsDialogSlotTaken(): boolean {
  const isOpen = openDialogs((ids) => ids.length > 0);
  const isComing = dialogStore(isDialogComing);
  return isOpen || isComing;
}

// Opens dialogs that the user hasn't asked for, such as offers. They wait until the user isn't busy. If the user does
// something before they can have seen the dialog, it closes and opens again later.
import { useEffect, useEffectEvent, useState } from 'react';
import { create } from 'zustand';
import { isDialogSlotTaken, reserveDialogSlot } from './openDialogs';
import { markUserBusy, useIsUserBusyOrReading } from './userBusy';

/** A dialog that is opening by itself, and that the user hasn't seen yet. */
interface OpeningDialog {
  /** Closes the dialog. It opens again when the user isn't busy. */
  giveWay: () => void;
  /** Records that the user has seen the dialog. */
  markSeen: () => void;
}

/**
 * The dialog that is opening by itself. `isStill` is true when its animation has ended, but the focus isn't in the
 * dialog yet. Until the focus is there, typed characters still go to the page.
 */
const openingDialogStore = create<{ dialog: OpeningDialog | null; isStill: boolean }>(() => ({
  dialog: null,
  isStill: false,
}));

/** Time for the dialog's animation, and for the user's reaction: a hand that is about to click can't stop at once. */
const COMING_MS = 600;

const CONTROL = 'a, button, input, select, textarea, label, [contenteditable]';

/**
 * Closes the opening dialog when the user types, or clicks on a button, link or field, because they began before they
 * could see the dialog.
 */
function giveWay(event: Event): void {
  const { dialog, isStill } = openingDialogStore.getState();
  if (!dialog) return;
  const isPress = event instanceof MouseEvent;
  // The dialog has stopped moving and covers the page. So the user has seen the dialog, and the press was meant for it.
  // Usually, `onFocus` has already marked the dialog as seen, but not if another window had the focus until now.
  if (isPress && isStill) {
    dialog.markSeen();
    return;
  }
  if (isPress && !(event.target as Element).closest?.(CONTROL)) return;
  markUserBusy();
  dialog.giveWay();
}

function onFocus({ target }: Event): void {
  const { dialog, isStill } = openingDialogStore.getState();
  if (isStill && (target as Element).closest?.('[role="dialog"]')) dialog?.markSeen();
}

if (typeof window !== 'undefined') {
  // Not in the capture phase, so that the text field handles the event first (see `userBusy.ts`).
  window.addEventListener('input', giveWay);
  for (const type of ['keydown', 'pointerdown', 'click']) window.addEventListener(type, giveWay, true);
  // Not 'focusin', which Safari doesn't fire when its window comes back to the front.
  window.addEventListener('focus', onFocus, true);
}

/**
 * Tells whether a dialog must be inert, so that all presses and keys go to the page below. Only a dialog that opens by
 * itself is inert: while it is still moving, and while it closes because the user is busy.
 */
export function useIsDialogInert(isShown: boolean): boolean {
  const { dialog, isStill } = openingDialogStore();
  const [isComing, setIsComing] = useState(false);
  const isMoving = dialog !== null && !isStill;
  if (isShown && isComing !== isMoving) setIsComing(isMoving);

  useEffect(() => {
    if (!isShown || !isMoving) return;
    let timer = 0;
    // `COMING_MS` starts when the dialog is painted, because the first rendering can take long.
    const frame = requestAnimationFrame(() => {
      timer = window.setTimeout(() => openingDialogStore.setState({ isStill: true }), COMING_MS);
    });
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, [isShown, isMoving]);

  return isComing;
}

interface AutoOpenOptions {
  /** Loads the dialog's code before the dialog opens. If the code came later, the user could be busy again by then. */
  load?: () => Promise<unknown>;
  /** Called when the user has seen the dialog. */
  onSeen?: () => void;
}

/**
 * Opens a dialog by itself when it is due, its code has loaded and the user isn't busy. A dialog that the user has seen
 * opens again only if the component is mounted again. To prevent that too, `onSeen` can store a flag.
 */
export function useAutoOpen(isDue: boolean, { load, onSeen }: AutoOpenOptions = {}) {
  const [isHere, setIsHere] = useState(!load);
  /** Set while the dialog is open. This function lets other dialogs open by themselves again. */
  const [releaseDialogSlot, setReleaseDialogSlot] = useState<() => void>();
  const [wasSeen, setWasSeen] = useState(false);
  const isUserBusy = useIsUserBusyOrReading();

  const open = useEffectEvent(() => {
    if (wasSeen) return;
    if (load && !isHere) {
      // If the code can't load now, it is requested again the next time the user stops being busy.
      load()
        .then(() => setIsHere(true))
        .catch(() => {});
      return;
    }
    // If several dialogs are due at the same moment, only the first one opens.
    if (isDialogSlotTaken()) return;
    const leave = reserveDialogSlot();
    const dialog: OpeningDialog = {
      giveWay: () => setReleaseDialogSlot(undefined),
      markSeen: () => {
        openingDialogStore.setState({ dialog: null });
        setWasSeen(true);
        onSeen?.();
      },
    };
    openingDialogStore.setState({ dialog, isStill: false });
    setReleaseDialogSlot(() => () => {
      leave();
      if (openingDialogStore.getState().dialog === dialog) openingDialogStore.setState({ dialog: null });
    });
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: `isHere` runs it again when the code has loaded.
  useEffect(() => {
    if (isDue && !isUserBusy) open();
  }, [isDue, isUserBusy, isHere]);

  useEffect(() => releaseDialogSlot, [releaseDialogSlot]);

  return { isOpen: releaseDialogSlot !== undefined, close: () => setReleaseDialogSlot(undefined) };
}

// How a dialog that nobody asked for comes when the user has a moment, and gives way to whoever hasn't seen it yet.
import { useEffect, useEffectEvent, useState } from 'react';
import { create } from 'zustand';
import { isDialogSlotTaken, reserveDialogSlot } from './openDialogs';
import { markUserBusy, useIsUserBusy } from './userBusy';

/** Opens by itself, and doesn't stand still yet: nobody has seen it. */
interface OpeningDialog {
  /** It stays due. */
  giveWay: () => void;
  stand: () => void;
}

/** It stands still, but the focus is on its way: until then a letter goes to the page. */
const coming = create<{ dialog: OpeningDialog | null; isStill: boolean }>(() => ({ dialog: null, isStill: false }));

/** For moving in, and for a hand that has begun something to hear that it has been seen. */
const COMING_MS = 600;

const CONTROL = 'a, button, input, select, textarea, label, [contenteditable]';

/** Whoever does something now has begun it before he could see what comes. */
function giveWay(event: Event): void {
  const { dialog, isStill } = coming.getState();
  if (!dialog) return;
  const isPress = event instanceof MouseEvent;
  // It lies over everything else by then, also where the page has no focus to give before the first press.
  if (isPress && isStill) {
    dialog.stand();
    return;
  }
  if (isPress && !(event.target as Element).closest?.(CONTROL)) return;
  markUserBusy();
  dialog.giveWay();
}

function onFocus({ target }: Event): void {
  const { dialog, isStill } = coming.getState();
  if (isStill && (target as Element).closest?.('[role="dialog"]')) dialog?.stand();
}

if (typeof window !== 'undefined') {
  // As in `userBusy.ts`, the field hears it first.
  window.addEventListener('input', giveWay);
  for (const type of ['keydown', 'pointerdown', 'click']) window.addEventListener(type, giveWay, true);
  // Safari tells of no more than this when its window comes back to the front.
  window.addEventListener('focus', onFocus, true);
}

/**
 * For dialogs: until one that nobody has asked for stands still, and while it gives way, the page below it hears every press
 * and every key.
 */
export function useIsDialogInert(isShown: boolean): boolean {
  const { dialog, isStill } = coming();
  const [isComing, setIsComing] = useState(false);
  const isMoving = dialog !== null && !isStill;
  if (isShown && isComing !== isMoving) setIsComing(isMoving);

  useEffect(() => {
    if (!isShown || !isMoving) return;
    let timer = 0;
    // Not before it is painted, which can take long.
    const frame = requestAnimationFrame(() => {
      timer = window.setTimeout(() => coming.setState({ isStill: true }), COMING_MS);
    });
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, [isShown, isMoving]);

  return isComing;
}

interface AutoOpenOptions {
  /** Brings the dialog's code. What comes late would find the user busy again. */
  load?: () => Promise<unknown>;
  /** It has been seen. */
  onSeen?: () => void;
}

/**
 * For a dialog that nobody asked for: it opens when it is due, its code is here and the user isn't busy. Once he has seen it,
 * it doesn't open again.
 */
export function useAutoOpen(isDue: boolean, { load, onSeen }: AutoOpenOptions = {}) {
  const [isHere, setIsHere] = useState(!load);
  /** While it is open. */
  const [releaseDialogSlot, setReleaseDialogSlot] = useState<() => void>();
  const [wasSeen, setWasSeen] = useState(false);
  const isUserBusy = useIsUserBusy();

  const open = useEffectEvent(() => {
    if (wasSeen) return;
    if (load && !isHere) {
      // What doesn't come now is asked for again in the user's next free moment.
      load()
        .then(() => setIsHere(true))
        .catch(() => {});
      return;
    }
    // Of several that are due at the same moment the first one gets the place.
    if (isDialogSlotTaken()) return;
    const leave = reserveDialogSlot();
    const dialog: OpeningDialog = {
      giveWay: () => setReleaseDialogSlot(undefined),
      stand: () => {
        coming.setState({ dialog: null });
        setWasSeen(true);
        onSeen?.();
      },
    };
    coming.setState({ dialog, isStill: false });
    setReleaseDialogSlot(() => () => {
      leave();
      if (coming.getState().dialog === dialog) coming.setState({ dialog: null });
    });
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: its code has come.
  useEffect(() => {
    if (isDue && !isUserBusy) open();
  }, [isDue, isUserBusy, isHere]);

  useEffect(() => releaseDialogSlot, [releaseDialogSlot]);

  return { isOpen: releaseDialogSlot !== undefined, close: () => setReleaseDialogSlot(undefined) };
}

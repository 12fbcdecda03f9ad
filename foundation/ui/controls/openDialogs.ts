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

/** Whoever stops for so long isn't in the middle of a word. */
const WRITING_PAUSE_MS = 5000;

const isWriting = create(() => false);
let pause: ReturnType<typeof setTimeout> | undefined;

function hearLetter(): void {
  clearTimeout(pause);
  pause = setTimeout(() => isWriting.setState(false, true), WRITING_PAUSE_MS);
  isWriting.setState(true, true);
}

/** Opens by itself, and doesn't stand still yet: nobody has seen it. */
interface Coming {
  /** It stays due. */
  giveWay: () => void;
  stand: () => void;
}

/** It stands still, but the focus is on its way: until then a letter goes to the page. */
const coming = create<{ dialog: Coming | null; isStill: boolean }>(() => ({ dialog: null, isStill: false }));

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
  hearLetter();
  dialog.giveWay();
}

function hearFocus({ target }: Event): void {
  const { dialog, isStill } = coming.getState();
  if (isStill && (target as Element).closest?.('[role="dialog"]')) dialog?.stand();
}

if (typeof window !== 'undefined') {
  // In whatever field. An input method tells of each step of a composition in the same way. The field hears it first: drawn
  // anew before that, it would stand there without the letter.
  window.addEventListener('input', hearLetter);
  window.addEventListener('input', giveWay);
  for (const type of ['keydown', 'pointerdown', 'click']) window.addEventListener(type, giveWay, true);
  // Safari tells of no more than this when its window comes back to the front.
  window.addEventListener('focus', hearFocus, true);
}

/**
 * For dialogs: until one that nobody has asked for stands still, and while it gives way, the page below it hears every press
 * and every key.
 */
export function useIsComing(isShown: boolean): boolean {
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

/** The user is in the middle of something: nothing may open by itself. */
export function useIsUserBusy(): boolean {
  const isTaken = useIsPlaceTaken();
  const isAnswerArriving = answersArriving((count) => count > 0);
  return isWriting() || isTaken || isAnswerArriving;
}

interface SelfOpening {
  /** Brings the dialog's code. What comes late would find the user busy again. */
  load?: () => Promise<unknown>;
  /** It has been seen. */
  onOpen?: () => void;
}

/** For a dialog that nobody asked for: it opens once it is due, its code is here and the user isn't busy. */
export function useSelfOpening(isDue: boolean, { load, onOpen }: SelfOpening = {}) {
  const [isHere, setIsHere] = useState(!load);
  /** While it is open. */
  const [leavePlace, setLeavePlace] = useState<() => void>();
  const [wasOpened, setWasOpened] = useState(false);
  const isUserBusy = useIsUserBusy();

  const open = useEffectEvent(() => {
    if (wasOpened) return;
    if (load && !isHere) {
      // What doesn't come now is asked for again in the user's next free moment.
      load()
        .then(() => setIsHere(true))
        .catch(() => {});
      return;
    }
    // Of several that are due at the same moment the first one gets the place.
    if (isPlaceTaken()) return;
    const leave = takePlace();
    const dialog: Coming = {
      giveWay: () => setLeavePlace(undefined),
      stand: () => {
        coming.setState({ dialog: null });
        setWasOpened(true);
        onOpen?.();
      },
    };
    coming.setState({ dialog, isStill: false });
    setLeavePlace(() => () => {
      leave();
      if (coming.getState().dialog === dialog) coming.setState({ dialog: null });
    });
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: its code has come.
  useEffect(() => {
    if (isDue && !isUserBusy) open();
  }, [isDue, isUserBusy, isHere]);

  useEffect(() => leavePlace, [leavePlace]);

  return { isOpen: leavePlace !== undefined, close: () => setLeavePlace(undefined) };
}

// Parts of the page whose code hasn't come, and that have no place on the screen to say so themselves: one notice speaks
// for all of them.
import { useEffect, useEffectEvent } from 'react';
import { create } from 'zustand';
import { BACK_ONLINE_DELAY_MS, MissingCode } from '~/foundation/http/codeFiles';
import { toastFailure } from '../toasts/toasts';

interface MissingPart {
  /** Only loading the page anew brings it. */
  isGone: boolean;
  repeat: () => void;
  /** The user does without it. */
  giveUp?: () => void;
  /** The page to load when it is gone, if not the present one. */
  address?: string;
}

export const missingPartsStore = create<readonly MissingPart[]>(() => []);

/** Returns how to take the offer back. */
export function offerRetry(part: MissingPart): () => void {
  missingPartsStore.setState((parts) => [...parts, part], true);
  return () => missingPartsStore.setState((parts) => parts.filter((other) => other !== part), true);
}

/** Ends the notice and tells everyone it spoke for. */
export function settleMissingParts(settle: (part: MissingPart) => void): void {
  const parts = missingPartsStore.getState();
  missingPartsStore.setState([], true);
  parts.forEach(settle);
}

/** For work that somebody asked for and that needs code of its own: offers it again where the code is what failed. */
export function offerRetryOrToast(failure: unknown, repeat: () => void): void {
  if (failure instanceof MissingCode) offerRetry({ isGone: failure.isGone, repeat });
  else toastFailure(failure);
}

/** Calls `repeat` each time the connection is back, if `isNeeded` is true at that moment. */
export function useBackOnline(repeat: () => void, isNeeded = true): void {
  const onOnline = useEffectEvent(() => {
    if (isNeeded) repeat();
  });
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const listener = () => {
      clearTimeout(timer);
      timer = setTimeout(() => onOnline(), BACK_ONLINE_DELAY_MS);
    };
    window.addEventListener('online', listener);
    return () => {
      window.removeEventListener('online', listener);
      clearTimeout(timer);
    };
  }, []);
}

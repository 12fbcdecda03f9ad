// Parts of the page whose code hasn't come, and that have no place on the screen to say so themselves: one notice speaks
// for all of them.
import { useEffect, useEffectEvent } from 'react';
import { create } from 'zustand';
import { GETTING_THROUGH_MS, MissingCode } from '~/foundation/http/codeFiles';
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

export const missingParts = create<readonly MissingPart[]>(() => []);

/** Returns how to take the offer back. */
export function offerAgain(part: MissingPart): () => void {
  missingParts.setState((parts) => [...parts, part], true);
  return () => missingParts.setState((parts) => parts.filter((other) => other !== part), true);
}

/** Ends the notice and tells everyone it spoke for. */
export function settleMissingParts(settle: (part: MissingPart) => void): void {
  const parts = missingParts.getState();
  missingParts.setState([], true);
  parts.forEach(settle);
}

/** For work that somebody asked for and that needs code of its own: offers it again where the code is what failed. */
export function sayFailure(failure: unknown, repeat: () => void): void {
  if (failure instanceof MissingCode) offerAgain({ isGone: failure.isGone, repeat });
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
      timer = setTimeout(() => onOnline(), GETTING_THROUGH_MS);
    };
    window.addEventListener('online', listener);
    return () => {
      window.removeEventListener('online', listener);
      clearTimeout(timer);
    };
  }, []);
}

// Collects parts of the page whose code couldn't be loaded, and that have no place on the screen for a message. One
// notice offers a retry for all of them.
import { useEffect, useEffectEvent } from 'react';
import { create } from 'zustand';
import { BACK_ONLINE_DELAY_MS, MissingCode } from '~/foundation/http/codeFiles';
import { toastFailure } from '../toasts/toasts';

interface MissingPart {
  /** A new version has replaced the code, so that only a reload of the page helps. */
  isGone: boolean;
  repeat: () => void;
  /** Called when the user closes the notice without a retry. */
  giveUp?: () => void;
  /** The page to open if `isGone` is true. Without an address, the current page reloads. */
  address?: string;
}

/** The parts for which `MissingPartsNotice` offers a retry. */
export const missingPartsStore = create<readonly MissingPart[]>(() => []);

/** Adds a part to the notice. Returns a function that removes the part. */
export function offerRetry(part: MissingPart): () => void {
  missingPartsStore.setState((parts) => [...parts, part], true);
  return () => missingPartsStore.setState((parts) => parts.filter((other) => other !== part), true);
}

/** Closes `MissingPartsNotice`, and calls `settle` for each part, which either loads the part again or gives it up. */
export function settleMissingParts(settle: (part: MissingPart) => void): void {
  const parts = missingPartsStore.getState();
  missingPartsStore.setState([], true);
  parts.forEach(settle);
}

/** Reports that the user's action has failed. Offers a retry if code couldn't load, otherwise shows the error. */
export function offerRetryOrToast(failure: unknown, repeat: () => void): void {
  if (failure instanceof MissingCode) offerRetry({ isGone: failure.isGone, repeat });
  else toastFailure(failure);
}

/** Calls `repeat` a second after the browser is back online, if `isNeeded` is true by then. */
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

// Deletions that can still be taken back. The time runs on wherever the user goes meanwhile, and so does the offer.
import { create } from 'zustand';
import { randomUuid } from '~/foundation/format/randomUuid';

export const UNDO_SECONDS = 5;

interface Countdown {
  id: string;
  /** What is about to go, in the user's language. */
  label: string;
  onUndo: () => void;
}

export const countdownStore = create<{ running: Countdown[] }>(() => ({ running: [] }));

function take(id: string): Countdown | undefined {
  const { running } = countdownStore.getState();
  countdownStore.setState({ running: running.filter((countdown) => countdown.id !== id) });
  return running.find((countdown) => countdown.id === id);
}

/** Calls `onEnd` when the time has passed, or `onUndo` when the user thinks better of it. */
export function startUndoCountdown({ onEnd, ...offer }: Omit<Countdown, 'id'> & { onEnd: () => void }): void {
  const id = randomUuid();
  countdownStore.setState(({ running }) => ({ running: [...running, { ...offer, id }] }));
  setTimeout(() => take(id) && onEnd(), UNDO_SECONDS * 1000);
}

export const undo = (id: string): void => take(id)?.onUndo();

// Deletions that can still be taken back. The time runs on wherever the user goes meanwhile, and so does the offer. It
// ends with the page: what was deleted doesn't come back by a reload.
import { create } from 'zustand';
import { randomUuid } from '~/foundation/format/randomUuid';

export const UNDO_SECONDS = 5;

interface Countdown {
  id: string;
  /** What is about to go, in the user's language. */
  label: string;
  onUndo: () => void;
  onEnd: () => void;
}

export const countdownStore = create<{ running: Countdown[] }>(() => ({ running: [] }));

function take(id: string): Countdown | undefined {
  const { running } = countdownStore.getState();
  countdownStore.setState({ running: running.filter((countdown) => countdown.id !== id) });
  return running.find((countdown) => countdown.id === id);
}

/** Calls `onEnd` when the time has passed, or `onUndo` when the user thinks better of it. */
export function startUndoCountdown(countdown: Omit<Countdown, 'id'>): void {
  const id = randomUuid();
  countdownStore.setState(({ running }) => ({ running: [...running, { ...countdown, id }] }));
  // Once for all of them: a listener that is known already is not added again.
  window.addEventListener('pagehide', endCountdowns);
  setTimeout(() => take(id)?.onEnd(), UNDO_SECONDS * 1000);
}

export const undoDeletion = (id: string): void => take(id)?.onUndo();

/** For the end of a page or a session. */
export function endCountdowns(): void {
  for (const { id } of countdownStore.getState().running) take(id)?.onEnd();
}

// Deletions that the user can still undo. The countdown goes on when the user opens another page. When the browser tab
// is closed or reloaded, the deletion becomes final at once, so that the deleted items don't come back. On phones and
// tablets, this also happens when the page is hidden.
import { create } from 'zustand';
import { canPageEndUnnoticed } from '~/foundation/config/platformInfo';
import { randomUuid } from '~/foundation/format/randomUuid';

/** Limits how long the user can undo a deletion. */
export const UNDO_SECONDS = 5;

interface Countdown {
  id: string;
  /** Names what is being deleted, in the user's language. */
  label: string;
  onUndo: () => void;
  onEnd: () => void;
}

/** The deletions that the user can still undo. */
export const countdownStore = create<{ running: Countdown[] }>(() => ({ running: [] }));

function take(id: string): Countdown | undefined {
  const { running } = countdownStore.getState();
  countdownStore.setState({ running: running.filter((countdown) => countdown.id !== id) });
  return running.find((countdown) => countdown.id === id);
}

/** Starts a countdown. Calls `onUndo` if the user undoes the deletion, or `onEnd` when the deletion becomes final. */
export function startUndoCountdown(countdown: Omit<Countdown, 'id'>): void {
  const id = randomUuid();
  countdownStore.setState(({ running }) => ({ running: [...running, { ...countdown, id }] }));
  // Browsers ignore a listener that is already registered, so each of these exists only once for all countdowns.
  window.addEventListener('pagehide', endCountdowns);
  window.addEventListener('visibilitychange', endCountdownsOfHiddenPage);
  setTimeout(() => take(id)?.onEnd(), UNDO_SECONDS * 1000);
}

/** Undoes a deletion while its countdown is running. */
export const undoDeletion = (id: string): void => take(id)?.onUndo();

/** Makes all deletions final. Called when the browser tab is closed or reloaded, and when the user signs out. */
export function endCountdowns(): void {
  for (const { id } of countdownStore.getState().running) take(id)?.onEnd();
}

function endCountdownsOfHiddenPage(): void {
  if (canPageEndUnnoticed()) endCountdowns();
}

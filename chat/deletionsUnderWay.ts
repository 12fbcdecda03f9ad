// Remembers which chats are being deleted, so that they stay hidden if the page reloads before the service has deleted
// them. The list of [id, time] is stored in session storage under `chats_in_deletion`.
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';

const KEY = storageKeys.CHATS_IN_DELETION;
/** Entries that are older than this are ignored: the service has deleted the chat by then, or it never will. */
const LONGEST_MS = 60_000;

function readDeletions(): [id: number, begunAt: number][] {
  const kept = sessionStore.readJson(KEY);
  const entries = Array.isArray(kept) ? kept.filter(Array.isArray) : [];
  return entries.filter(([, begunAt]) => Date.now() - begunAt < LONGEST_MS) as [number, number][];
}

/** Returns whether a chat is being deleted, even if the deletion began before a reload. */
export const isDeletionUnderWay = (chatId: number): boolean => readDeletions().some(([id]) => id === chatId);

/** Stores that these chats are being deleted. */
export function rememberDeletions(ids: readonly number[]): void {
  const begun = ids.map((id) => [id, Date.now()]);
  sessionStore.setItem(KEY, JSON.stringify([...readDeletions(), ...begun]));
}

/** Removes these chats from the stored list of deletions. */
export function forgetDeletions(ids: readonly number[]): void {
  const others = readDeletions().filter(([id]) => !ids.includes(id));
  if (others.length > 0) sessionStore.setItem(KEY, JSON.stringify(others));
  else sessionStore.removeItem(KEY);
}

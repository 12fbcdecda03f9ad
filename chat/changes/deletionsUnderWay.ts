// A deletion may still be on its way when the next page asks for the chats: there they stay hidden, too.
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';

const KEY = storageKeys.CHATS_IN_DELETION;
/** By then the service has deleted them, or never will. */
const LONGEST_MS = 60_000;

function readDeletions(): [id: number, begunAt: number][] {
  const kept = sessionStore.readJson(KEY);
  const entries = Array.isArray(kept) ? kept.filter(Array.isArray) : [];
  return entries.filter(([, begunAt]) => Date.now() - begunAt < LONGEST_MS) as [number, number][];
}

export const isDeletionUnderWay = (chatId: number): boolean => readDeletions().some(([id]) => id === chatId);

export function rememberDeletions(ids: readonly number[]): void {
  const begun = ids.map((id) => [id, Date.now()]);
  sessionStore.setItem(KEY, JSON.stringify([...readDeletions(), ...begun]));
}

export function forgetDeletions(ids: readonly number[]): void {
  const others = readDeletions().filter(([id]) => !ids.includes(id));
  if (others.length > 0) sessionStore.setItem(KEY, JSON.stringify(others));
  else sessionStore.removeItem(KEY);
}

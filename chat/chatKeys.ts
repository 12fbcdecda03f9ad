// What is typed in a chat belongs to its key. A chat that was made on this page keeps the key that it had before its id,
// also when the page of chats is left and comes back with what the service has.
const keys = new Map<number, string>();

export const keyOfChat = (id: number): string => keys.get(id) ?? String(id);

export const keepKey = (id: number, key: string): void => void keys.set(id, key);

/** Undefined for what belongs to no chat of the service, nor to a tab: those have numbers below zero. */
export function idOfKey(key: string): string | undefined {
  const kept = [...keys].find(([, known]) => known === key);
  if (kept) return String(kept[0]);
  return /^-?\d+$/.test(key) ? key : undefined;
}

/** Of the question to several models, which has no chat yet. */
export const FIRST_QUESTION_KEY = 'first question to several models';

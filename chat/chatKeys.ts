// On this page, a chat is identified by its key. The service and the address use ids: a chat gets its id when the
// service creates it, and another id when it is cleared. The key stays the same, even if the user leaves the chats and
// returns to them.
const keys = new Map<number, string>();

/** Returns the key of the chat with this id, even if the chat has got another id since. */
export const keyOfChat = (id: number): string => keys.get(id) ?? String(id);

/** Remembers that the service's id belongs to the chat with this key. */
export const rememberChatKey = (id: number, key: string): void => void keys.set(id, key);

/**
 * Returns the latest id of the chat with this key, or undefined if the service doesn't know the chat yet. A negative id
 * belongs to one of our tabs beside the chats, such as the studio.
 */
export function chatIdOfKey(key: string): string | undefined {
  const latest = [...keys].findLast(([, known]) => known === key);
  if (latest) return String(latest[0]);
  return /^-?\d+$/.test(key) ? key : undefined;
}

/**
 * Used in place of a chat key for the question to several models, because that question has no chat yet. The browser
 * stores the draft under this name, so the name must stay as it is.
 */
export const MULTI_MODEL_QUESTION_KEY = 'first question to several models';

// On this page everything knows a chat by its key. The service and the address speak of ids: a chat gets its own when it
// is first needed there, and another one when it is cleared. It keeps its key when the page of chats is left and comes
// back with what the service has.
const keys = new Map<number, string>();

/** An earlier id leads to the chat, too. */
export const keyOfChat = (id: number): string => keys.get(id) ?? String(id);

export const rememberChatKey = (id: number, key: string): void => void keys.set(id, key);

/** Undefined for what belongs to no chat of the service, nor to a tab: those have numbers below zero. */
export function chatIdOfKey(key: string): string | undefined {
  const latest = [...keys].findLast(([, known]) => known === key);
  if (latest) return String(latest[0]);
  return /^-?\d+$/.test(key) ? key : undefined;
}

/** Of the question to several models, which has no chat yet. */
export const MULTI_MODEL_QUESTION_KEY = 'first question to several models';

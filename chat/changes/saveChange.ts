// Sends the changes of a chat one after the other, so that the service ends up with the latest one. Messages wait for
// these changes, so that the answer comes from the model that the user has just chosen.
import { type ChatChanges, changeChat } from '../chatApi';
import { findChat } from '../chatStore';

const unsaved = new Map<string, Promise<unknown>>();

/** Sends changes of a chat to the service, after the chat's earlier changes. Rejects if the request fails. */
export async function saveChange(key: string, changes: ChatChanges): Promise<void> {
  const chat = findChat(key);
  if (!chat) return;
  const saving = waitForChanges(key).then(() => changeChat(chat.id, changes));
  const settled = Promise.allSettled([saving]);
  unsaved.set(key, settled);
  try {
    await saving;
  } finally {
    if (unsaved.get(key) === settled) unsaved.delete(key);
  }
}

/** Resolves when the requests for the chat's changes have ended, even if they failed. */
export const waitForChanges = async (key: string): Promise<void> => {
  await unsaved.get(key);
};

/** Returns whether a change of the chat is still being saved. */
export const isBeingChanged = (key: string): boolean => unsaved.has(key);

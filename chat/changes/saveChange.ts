// Changes of a chat on their way to the service, one after the other: the last one made is the last one there. A message
// waits for them, so that the model that was just chosen answers.
import { type ChatChanges, changeChat } from '../chatApi';
import { findChat } from '../chatStore';

const unsaved = new Map<string, Promise<unknown>>();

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

export const waitForChanges = async (key: string): Promise<void> => {
  await unsaved.get(key);
};

export const isBeingChanged = (key: string): boolean => unsaved.has(key);

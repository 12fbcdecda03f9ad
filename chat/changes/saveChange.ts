// Changes of a chat on their way to the service, one after the other: the last one made is the last one there. A message
// waits for them, so that the model that was just chosen answers.
import { type ChatChanges, changeChat } from '../chatApi';

const unsaved = new Map<number, Promise<unknown>>();

export async function saveChange(chatId: number, changes: ChatChanges): Promise<void> {
  const saving = waitForChanges(chatId).then(() => changeChat(chatId, changes));
  const settled = Promise.allSettled([saving]);
  unsaved.set(chatId, settled);
  try {
    await saving;
  } finally {
    if (unsaved.get(chatId) === settled) unsaved.delete(chatId);
  }
}

export const waitForChanges = async (chatId: number): Promise<void> => {
  await unsaved.get(chatId);
};

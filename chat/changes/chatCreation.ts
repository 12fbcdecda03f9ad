// A new chat gets its place on the service when it is first needed there.
import { ROOT_FOLDER_ID } from '~/foundation/config/appConstants';
import { sleep } from '~/foundation/format/sleep';
import { createChat, getChatCategory } from '../chatApi';
import { addChat, bringForward, chatStore, findChat, promoteNewChat } from '../chatStore';
import { createNewChat } from '../newChat';
import type { Chat } from '../types';

/** The service needs a moment to find out what a chat is about. */
const CATEGORY_WAIT_MS = 3000;
const TITLE_LENGTH = 150;

export const cutTitle = (text: string): string => text.slice(0, TITLE_LENGTH);

/**
 * Gives a new chat its id; a chat that has one is returned as it is. Rejects when the service refuses.
 * The service reads in the whole title whether a picture or a video is wanted, and keeps its beginning.
 */
export async function ensureChat(chat: Chat, title: string): Promise<Chat> {
  if (chat.id !== 0) return chat;
  const { id, category } = await createChat({
    title,
    chatModel: chat.model,
    pluginType: chat.pluginType,
    folderId: chat.folderId || undefined,
    promtId: chat.prompt?.id,
  });
  const changes = { id, title: cutTitle(title), category: category || chat.category };
  promoteNewChat(chat.folderId, changes);
  learnCategory(id);
  return findChat({ id, folderId: ROOT_FOLDER_ID }) ?? { ...chat, ...changes };
}

async function learnCategory(chatId: number): Promise<void> {
  await sleep(CATEGORY_WAIT_MS);
  const answer = await getChatCategory(chatId).catch(() => undefined);
  const chat = chatStore.getState().chats.get(chatId);
  if (answer?.category && chat && chat.category !== answer.category) bringForward(chat, { category: answer.category });
}

/** A chat of its own for one model, beside the new chat. */
export async function createChatWith(model: string, title: string, folderId: number): Promise<Chat> {
  const { id, category } = await createChat({ title, chatModel: model, folderId: folderId || undefined });
  const entry = createNewChat();
  const chat = { ...entry, id, folderId, model, title: cutTitle(title), category: category || entry.category };
  addChat(chat);
  learnCategory(id);
  return chat;
}

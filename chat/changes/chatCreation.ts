// A new chat gets its place on the service when it is first needed there, and only once, whoever needs it.
import { storageKeys } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { lookFor, SHORT_LOOK } from '~/foundation/http/lookFor';
import { sessionStore } from '~/foundation/native/storage';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { createChat, getChatCategory, getChatPage, type NewChat } from '../chatApi';
import { ROOT_FOLDER_ID } from '../chatIds';
import { addChat, bringForward, chatStore, findChat, promoteNewChat, updateChat } from '../chatStore';
import { CHATS_PER_PAGE } from '../list/chatLists';
import { createNewChat } from '../newChat';
import type { Chat, ServerChat } from '../types';
import { changeField } from './changeField';

/** The service needs a moment to find out what a chat is about. */
const CATEGORY_WAIT_MS = 3000;
const TITLE_LENGTH = 150;

export const cutTitle = (text: string): string => text.slice(0, TITLE_LENGTH);

/** By the new chat's key. They stay: whoever began with the new chat finds out what has become of it. */
const creations = new Map<string, Promise<Chat>>();

export const isBeingCreated = ({ id, key }: Chat): boolean => id === 0 && creations.has(key);

/**
 * Gives a new chat its id; a chat that has one is returned as it is. Rejects when the service refuses.
 * The service reads in the whole title whether a picture or a video is wanted, and keeps its beginning.
 */
export async function ensureChat(chat: Chat, title: string): Promise<Chat> {
  if (chat.id !== 0) return chat;
  const creation = creations.get(chat.key) ?? create(findChat(chat) ?? chat, title);
  creations.set(chat.key, creation);
  try {
    const created = await creation;
    return findChat(created) ?? created;
  } catch (failure) {
    if (creations.get(chat.key) === creation) creations.delete(chat.key);
    throw failure;
  }
}

async function create(chat: Chat, title: string): Promise<Chat> {
  const { id, category, asked } = await createOnce(chat.key, {
    title,
    chatModel: chat.model,
    pluginType: chat.pluginType,
    folderId: chat.folderId || undefined,
    promtId: chat.prompt?.id,
  });
  const name = cutTitle(asked.title);
  const changes = { id, title: name, givenTitle: name, category: category || chat.category };
  promoteNewChat(chat.folderId, changes);
  learnCategory(id);
  const created = findChat({ id, folderId: ROOT_FOLDER_ID }) ?? { ...chat, ...changes };
  chooseAgain(created, asked.chatModel);
  return created;
}

/** Another model may have been chosen while the chat was being made. */
function chooseAgain({ id, model }: Chat, asked: string): void {
  if (model === asked) return;
  const place = { id, folderId: ROOT_FOLDER_ID };
  updateChat(place, { model: asked });
  changeField(place, 'model', model, { chatModel: model }).catch(toastFailure);
}

interface Asked extends NewChat {
  /** Whatever has been made since has a higher id. */
  newestId: number;
}

type Created = Pick<ServerChat, 'id' | 'category'> & { asked: Asked };

/** Creations whose answers got lost and that could not be found, by key: they may still turn up. */
const lost = new Map<string, Asked>();

/** What this window was creating when its page was loaded anew. The words are back in the composer then. */
let left = sessionStore.readJson(storageKeys.CHAT_IN_CREATION) as Asked | null;

function takeLeft({ title, chatModel }: NewChat): Asked | undefined {
  const earlier = left;
  left = null;
  return earlier?.title === title && earlier.chatModel === chatModel ? earlier : undefined;
}

/** An answer that got lost doesn't make a second chat: the first one is looked for. */
async function createOnce(key: string, request: NewChat): Promise<Created> {
  const created = await findOrCreate(key, request);
  sessionStore.removeItem(storageKeys.CHAT_IN_CREATION);
  return created;
}

async function findOrCreate(key: string, request: NewChat): Promise<Created> {
  const earlier = lost.get(key) ?? takeLeft(request);
  lost.delete(key);
  const found = earlier && (await findCreated(earlier).catch(() => undefined));
  if (found) return found;

  const asked = { ...request, newestId: Math.max(0, ...chatStore.getState().chats.keys()) };
  sessionStore.setItem(storageKeys.CHAT_IN_CREATION, JSON.stringify(asked));
  try {
    return { ...(await createChat(request)), asked };
  } catch (failure) {
    if (isRefusal(toHttpError(failure))) throw failure;
    const found = await lookFor(() => findCreated(asked), SHORT_LOOK);
    if (found) return found;
    lost.set(key, asked);
    throw failure;
  }
}

async function findCreated(asked: Asked): Promise<Created | undefined> {
  const { title, chatModel, folderId, newestId } = asked;
  const { chats } = await getChatPage({ offset: 0, takeCount: CHATS_PER_PAGE, folderId });
  const name = cutTitle(title);
  const chat = chats.find((chat) => chat.id > newestId && chat.title === name && chat.model === chatModel);
  return chat && { id: chat.id, category: chat.category, asked };
}

async function learnCategory(chatId: number): Promise<void> {
  await sleep(CATEGORY_WAIT_MS);
  const answer = await getChatCategory(chatId).catch(() => undefined);
  const chat = chatStore.getState().chats.get(chatId);
  if (answer?.category && chat && chat.category !== answer.category) bringForward(chat, { category: answer.category });
}

/** A chat of its own for one model, beside the new chat. */
export async function createChatWith(model: string, title: string, folderId: number): Promise<Chat> {
  const entry = createNewChat();
  const { id, category } = await createOnce(entry.key, { title, chatModel: model, folderId: folderId || undefined });
  const name = cutTitle(title);
  const chat = { ...entry, id, folderId, model, title: name, givenTitle: name, category: category || entry.category };
  addChat(chat);
  learnCategory(id);
  return chat;
}

// A new chat gets its place on the service when it is first needed there, and only once, whoever needs it.
import { storageKeys } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { pollUntilFound, SHORT_POLL } from '~/foundation/http/lostResponse';
import { sessionStore } from '~/foundation/native/storage';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { createChat, getChatCategory, getChatPage, type NewChat } from '../chatApi';
import { NEW_CHAT_ID } from '../chatIds';
import { chatStore, chatWithId, findChat, moveChatToTop, registerChat } from '../chatStore';
import { CHATS_PER_PAGE } from '../list/chatLists';
import { createNewChat } from '../newChat';
import type { Chat, ServerChat } from '../types';
import { changeField } from './changeField';
import { cutTitle } from './chatTitle';

/** The service needs a moment to find out what a chat is about. */
const CATEGORY_WAIT_MS = 3000;

/** By the new chat's key. They stay: whoever began with the new chat finds out what has become of it. */
const creations = new Map<string, Promise<void>>();

export const isBeingCreated = ({ id, key }: Chat): boolean => id === NEW_CHAT_ID && creations.has(key);

/**
 * Gives a new chat its id; a chat that has one keeps it. Rejects when the service refuses.
 * The service reads in the whole title whether a picture or a video is wanted, and keeps its beginning.
 */
export async function ensureChat(chat: Chat, title: string): Promise<void> {
  const { id, key } = chat;
  if (id !== NEW_CHAT_ID) return;
  const creation = creations.get(key) ?? create(findChat(key) ?? chat, title);
  creations.set(key, creation);
  try {
    await creation;
  } catch (failure) {
    creations.delete(key);
    throw failure;
  }
}

async function create(entry: Chat, title: string): Promise<void> {
  const { key } = entry;
  const { id, category, asked } = await createOnce(key, {
    title,
    chatModel: entry.model,
    pluginType: entry.pluginType,
    folderId: entry.folderId || undefined,
    promtId: entry.prompt?.id,
  });
  const chat = findChat(key) ?? entry;
  const name = cutTitle(asked.title);
  const named = { title: name, automaticTitle: name, category: category || chat.category };
  registerChat({ ...chat, ...named, id, model: asked.chatModel });
  learnCategory(key);
  // Another model may have been chosen while the chat was being made.
  const { model } = chat;
  if (model !== asked.chatModel) changeField(key, 'model', model, { chatModel: model }).catch(toastFailure);
}

interface CreationRequest extends NewChat {
  /** Whatever has been made since has a higher id. */
  newestId: number;
}

type Created = Pick<ServerChat, 'id' | 'category'> & { asked: CreationRequest };

/** Creations whose answers got lost and that could not be found, by key: they may still turn up. */
const lost = new Map<string, CreationRequest>();

/** By key, as the next page of this window finds them. */
const underWay = new Map<string, CreationRequest>();
const keepUnderWay = (): void =>
  sessionStore.setItem(storageKeys.CHAT_IN_CREATION, JSON.stringify([...underWay.values()]));

/** To what is under way. */
const answers = new WeakMap<CreationRequest, Promise<ServerChat>>();

const isMadeFor = (
  { title, chatModel, newestId }: CreationRequest,
  chat: Pick<ServerChat, 'id' | 'title' | 'model'>,
): boolean => chat.id > newestId && chat.title === cutTitle(title) && chat.model === chatModel;

/** A list has brought it before the answer that tells its id: its first question is still to come. */
export const isListedDuringCreation = (chat: Chat): boolean =>
  [...underWay].some(([key, asked]) => !lost.has(key) && isMadeFor(asked, chat));

/** What this window was creating when its page was loaded anew. The words are back in the composer then. */
let left = [sessionStore.readJson(storageKeys.CHAT_IN_CREATION) ?? []].flat() as CreationRequest[];

/** Whoever begins something else doesn't want them any more. */
function takeUnfinishedCreation({ title, chatModel }: NewChat): CreationRequest | undefined {
  const earlier = left.find((asked) => asked.title === title && asked.chatModel === chatModel);
  left = earlier ? left.filter((asked) => asked !== earlier) : [];
  return earlier;
}

/** An answer that got lost doesn't make a second chat: the first one is looked for. */
async function createOnce(key: string, request: NewChat): Promise<Created> {
  try {
    return await findOrCreate(key, request);
  } finally {
    if (!lost.has(key)) underWay.delete(key);
    keepUnderWay();
  }
}

async function findOrCreate(key: string, request: NewChat): Promise<Created> {
  const earlier = lost.get(key) ?? takeUnfinishedCreation(request);
  lost.delete(key);
  const found = earlier && (await findCreated(earlier).catch(() => undefined));
  if (found) return found;

  const knownIds = [...chatStore.getState().chats.values()].map(({ id }) => id);
  const asked = { ...request, newestId: Math.max(0, ...knownIds) };
  underWay.set(key, asked);
  keepUnderWay();
  const answer = createChat(request);
  answers.set(asked, answer);
  try {
    return { ...(await answer), asked };
  } catch (failure) {
    if (isRefusal(toHttpError(failure))) throw failure;
    const found = await pollUntilFound(() => findCreated(asked), SHORT_POLL);
    if (found) return found;
    lost.set(key, asked);
    throw failure;
  }
}

async function findCreated(asked: CreationRequest): Promise<Created | undefined> {
  // Until they are answered, nobody knows which of several chats in the same words is whose.
  const [title, model] = [cutTitle(asked.title), asked.chatModel];
  const alike = [...underWay.values()].filter((other) => isMadeFor(other, { id: Infinity, title, model }));
  await Promise.allSettled(alike.map((other) => answers.get(other)));
  const { chats } = await getChatPage({ offset: 0, takeCount: CHATS_PER_PAGE, folderId: asked.folderId });
  // Another one that was begun here in the same words has a key of its own.
  const isFree = ({ id }: ServerChat) => [undefined, String(id)].includes(chatWithId(id)?.key);
  const chat = chats.find((chat) => isMadeFor(asked, chat) && isFree(chat));
  return chat && { id: chat.id, category: chat.category, asked };
}

async function learnCategory(key: string): Promise<void> {
  await sleep(CATEGORY_WAIT_MS);
  const chat = findChat(key);
  const answer = chat && (await getChatCategory(chat.id).catch(() => undefined));
  if (answer?.category && answer.category !== findChat(key)?.category)
    moveChatToTop(key, { category: answer.category });
}

/** A chat of its own for one model, beside the new chat. Resolves with its key. */
export async function createChatForModel(model: string, title: string, folderId: number): Promise<string> {
  const chat = { ...createNewChat(), model, folderId };
  await ensureChat(chat, title);
  return chat.key;
}

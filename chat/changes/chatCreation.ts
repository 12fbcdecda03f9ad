// Creates a new chat on the service when it is first needed there, and only once, even if several actions need it.
import { storageKeys } from '~/foundation/config/storageKeys';
import { sleep } from '~/foundation/format/sleep';
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { pollUntilFound, SHORT_POLL } from '~/foundation/http/lostResponse';
import { sessionStore } from '~/foundation/native/storage';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { createChat, getChatCategory, getChatPage, type NewChat } from '../chatApi';
import { NEW_CHAT_ID } from '../chatIds';
import { CHATS_PER_PAGE } from '../chatLists';
import { changeCategory, chatStore, chatWithId, findChat } from '../chatStore';
import { registerChat } from '../drafts/registerChat';
import { createNoAnswerError } from '../messageApi';
import { createNewChat } from '../newChat';
import { newChatOf } from '../openedChat';
import type { Chat, ServerChat } from '../types';
import { changeField } from './changeField';
import { cutTitle } from './chatTitle';
import { removePromptIfDeleted } from './deletedPrompts';

/**
 * The client waits this long before it asks the service for a new chat's category, such as "science" or "travel". The
 * service needs this time to choose the category.
 */
const CATEGORY_WAIT_MS = 3000;

/**
 * Limits how long the client waits for the creation of a chat, and for each search after it, because the first question
 * waits, too. A chat that is created later is found when the user sends the question again.
 */
const RESPONSE_LIMIT_MS = 30_000;

const withTimeLimit = <Answer>(response: Promise<Answer>): Promise<Answer> =>
  Promise.race([response, sleep(RESPONSE_LIMIT_MS).then(() => Promise.reject(createNoAnswerError()))]);

/**
 * The creation of each new chat on the service, by chat key. Finished creations stay, because an action that began with
 * the new chat may ask for the result later.
 */
const creations = new Map<string, Promise<void>>();

/** Returns whether the service is still creating this chat. */
export const isBeingCreated = ({ id, key }: Chat): boolean => id === NEW_CHAT_ID && creations.has(key);

/**
 * Creates the chat on the service, unless it has an id already. Rejects if the chat can't be created. If a question is
 * sent, `title` must be the whole question, because the service finds out from it whether the user wants a picture or a
 * video. The service keeps only the beginning of `title`.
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
  // If the user has chosen another model while the chat was being created, changes the model on the service, too.
  const { model } = chat;
  if (model !== asked.chatModel) changeField(key, 'model', model, { chatModel: model }).catch(toastFailure);
}

/** Stored in session storage under `chat_in_creation`, so its fields must keep their names. */
interface CreationRequest extends NewChat {
  /** The highest chat id before the creation. Chats that were created since have higher ids. */
  newestId: number;
}

type Created = Pick<ServerChat, 'id' | 'category'> & { asked: CreationRequest };

/**
 * Creations whose response was lost and whose chat wasn't found on the service, by chat key. The chat may still appear
 * there.
 */
const lost = new Map<string, CreationRequest>();

/**
 * Creations in progress and those in `lost`, by chat key. They are also stored, so that they can be continued after a
 * reload.
 */
const underWay = new Map<string, CreationRequest>();
const keepUnderWay = (): void =>
  sessionStore.setItem(storageKeys.CHAT_IN_CREATION, JSON.stringify([...underWay.values()]));

/** The response to each creation in progress. */
const answers = new WeakMap<CreationRequest, Promise<ServerChat>>();

const isMadeFor = (
  { title, chatModel, newestId }: CreationRequest,
  chat: Pick<ServerChat, 'id' | 'title' | 'model'>,
): boolean => chat.id > newestId && chat.title === cutTitle(title) && chat.model === chatModel;

/**
 * Returns whether this page is still creating `chat`, although the chat list from the service already contains it. The
 * user can't send another question in this chat yet, because its first question hasn't been sent.
 */
export const isListedDuringCreation = (chat: Chat): boolean =>
  [...underWay].some(([key, asked]) => !lost.has(key) && isMadeFor(asked, chat));

/** Creations that were in progress when this browser tab was reloaded. Their questions are in the composer again. */
let left = [sessionStore.readJson(storageKeys.CHAT_IN_CREATION) ?? []].flat() as CreationRequest[];

/**
 * Returns the creation that a reload has interrupted, if it had the same question and model as the new chat. If there
 * is none, the user is doing something else, so all interrupted creations are forgotten.
 */
function takeUnfinishedCreation({ title, chatModel }: NewChat): CreationRequest | undefined {
  const earlier = left.find((asked) => asked.title === title && asked.chatModel === chatModel);
  left = earlier ? left.filter((asked) => asked !== earlier) : [];
  return earlier;
}

/** Creates a chat. If the response is lost, the chat is looked up on the service, so that there is no second one. */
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
  const answer = withTimeLimit(createChat(request));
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
  // Waits for the responses to all creations with the same title and model, because only then can their chats be told
  // apart.
  const [title, model] = [cutTitle(asked.title), asked.chatModel];
  const alike = [...underWay.values()].filter((other) => isMadeFor(other, { id: Infinity, title, model }));
  await Promise.allSettled(alike.map((other) => answers.get(other)));
  const request = { offset: 0, takeCount: CHATS_PER_PAGE, folderId: asked.folderId };
  const { chats } = await withTimeLimit(getChatPage(request));
  // Returns false if another request of this page has created the chat. Such a chat had a key before it got its id, so
  // the two are different. Every other chat has its id as the key.
  const isFree = ({ id }: ServerChat) => [undefined, String(id)].includes(chatWithId(id)?.key);
  const chat = chats.find((chat) => isMadeFor(asked, chat) && isFree(chat));
  return chat && { id: chat.id, category: chat.category, asked };
}

async function learnCategory(key: string): Promise<void> {
  await sleep(CATEGORY_WAIT_MS);
  const chat = findChat(key);
  const answer = chat && (await getChatCategory(chat.id).catch(() => undefined));
  if (answer?.category && answer.category !== findChat(key)?.category) changeCategory(key, answer.category);
}

/**
 * Creates a separate chat for one of several models that are shown side by side, and returns the chat's key. The chat
 * gets the prompt that the folder's new chat shows.
 */
export async function createChatForModel(model: string, title: string, folderId: number): Promise<string> {
  const { promptId, prompt } = newChatOf(folderId);
  const chat = { ...createNewChat(), model, folderId, promptId, prompt };
  try {
    await ensureChat(chat, title);
  } catch (failure) {
    // If the prompt was deleted, the user can now ask again, without the prompt.
    if (toHttpError(failure).statusCode === 404) await removePromptIfDeleted(promptId);
    throw failure;
  }
  return chat.key;
}

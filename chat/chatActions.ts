// What a user does to chats and folders. Each change shows at once and is taken back when the service refuses it.

import { appConfig } from '~/foundation/config/appConfig';
import {
  ALL_CATEGORIES,
  CHAT_FROM_EXTENSION,
  CHAT_FROM_SITE,
  NEW_CHAT_ID,
  ROOT_FOLDER_ID,
} from '~/foundation/config/appConstants';
import { randomUuid } from '~/foundation/format/randomUuid';
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts';
import { giveUpAnswer } from './answers';
import { openChat, readChatAddress } from './chatAddress';
import {
  createFolderRequest,
  deleteChatsRequest,
  deleteFolderRequest,
  editFolderRequest,
  getAssistantPage,
  getChatPage,
  shareChatRequest,
} from './chatApi';
import { saveChange } from './chatChanges';
import { ensureChat } from './chatCreation';
import { CHATS_PER_PAGE, folderListName, type ListName, listNameOf, nextOffset } from './chatLists';
import {
  addFolder,
  bringForward,
  type ChatPlace,
  changeFolderSettings,
  chatStore,
  currentChat,
  findChat,
  receivePage,
  removeChats,
  removeFolder,
  updateChat,
  updateFolder,
} from './chatStore';
import { normalizeFolder } from './normalize';
import type { Chat, ChatFilter, Folder, Prompt } from './types';

const UNDO_MS = 5000;

const chatById = (id: number): Chat | undefined => chatStore.getState().chats.get(id);

// One chat

export async function renameChat(id: number, title: string): Promise<void> {
  const chat = chatById(id);
  if (!chat || !title.trim()) return;
  updateChat(chat, { title, isSaving: true });
  try {
    await saveChange(id, { title });
    toasts.successToast(translate('common:data_updated'));
  } catch (failure) {
    updateChat(chat, (latest) => (latest.title === title ? { title: chat.title } : {}));
    toastFailure(failure);
  } finally {
    updateChat(chat, { isSaving: false });
  }
}

export async function pinChat(id: number, isPinned: boolean): Promise<void> {
  const chat = chatById(id);
  if (!chat) return;
  updateChat(chat, { isSaving: true });
  try {
    await saveChange(id, { isPinned });
    bringForward(chat, { isPinned });
  } catch (failure) {
    toastFailure(failure);
  } finally {
    updateChat(chat, { isSaving: false });
  }
}

/** Into a folder, or with 0 out of all of them. */
export async function moveChat(id: number, folderId: number): Promise<void> {
  const chat = chatById(id);
  if (!chat || chat.folderId === folderId) return;
  fileChat(chat, folderId);
  updateChat(chat, { isSaving: true });
  try {
    await saveChange(id, { folderId: folderId || null });
    const name = chatStore.getState().folders.find((folder) => folder.id === folderId)?.name;
    const folder = name ?? translate('common:general');
    toasts.successToast(translate('common:chat_successfully_moved', { folder }));
  } catch (failure) {
    if (chatById(id)?.folderId === folderId) fileChat(chat, chat.folderId);
    toastFailure(failure);
  } finally {
    updateChat(chat, { isSaving: false });
  }
}

/** The address of the open chat goes along with it. */
function fileChat(chat: Chat, folderId: number): void {
  bringForward(chat, { folderId });
  if (currentChat().id === chat.id) openChat({ chatId: chat.id, folderId }, { inPlace: true });
}

export async function changeModel(place: ChatPlace, model: string): Promise<void> {
  const earlier = findChat(place)?.model;
  if (earlier === undefined || earlier === model) return;
  updateChat(place, { model });
  try {
    await saveChange(place.id, { chatModel: model });
  } catch (failure) {
    updateChat(place, (latest) => (latest.model === model ? { model: earlier } : {}));
    toastFailure(failure);
  }
}

/** Gives the open chat a saved prompt, or takes it away. A new chat comes into being by it. */
export async function changePrompt(prompt: Prompt | null): Promise<void> {
  try {
    const chat = await ensureChat(currentChat(), prompt?.text ?? translate('chat:new_chat'));
    await saveChange(chat.id, { promtId: prompt?.id ?? null });
    updateChat(chat, { promptId: prompt?.id ?? null, prompt });
  } catch (failure) {
    toastFailure(failure);
  }
}

/** The address under which everyone can read the chat as it is now. */
export async function shareChat(id: number): Promise<string | undefined> {
  try {
    const { token } = await shareChatRequest(id);
    return `${appConfig.SHARE_BASE_URL || window.location.origin}/s/${encodeURIComponent(token)}`;
  } catch (failure) {
    toastFailure(failure);
    return undefined;
  }
}

// Deleting

/** Hides the chats at once and deletes them when the time for undoing has passed, whichever page is open then. */
export function deleteChats(ids: readonly number[]): void {
  const chatIds = ids.filter((id) => chatById(id)?.isBeingDeleted === false);
  if (chatIds.length === 0) return;
  const isCurrentHidden = chatIds.includes(currentChat().id);
  hideChats(chatIds, true);
  if (isCurrentHidden) openChat({ chatId: NEW_CHAT_ID }, { inPlace: true });

  // Assistants are asked about before, and not offered for undoing afterwards.
  if (readChatAddress().filter === 'assistant') {
    finishDeletion(chatIds);
    return;
  }
  const id = randomUuid();
  chatStore.setState(({ deletions }) => ({ deletions: [...deletions, { id, chatIds }] }));
  setTimeout(() => {
    if (takeDeletion(id)) finishDeletion(chatIds);
  }, UNDO_MS);
}

export function undoDeletion(id: string): void {
  const deletion = takeDeletion(id);
  if (deletion) hideChats(deletion.chatIds, false);
}

function takeDeletion(id: string) {
  const { deletions } = chatStore.getState();
  chatStore.setState({ deletions: deletions.filter((deletion) => deletion.id !== id) });
  return deletions.find((deletion) => deletion.id === id);
}

function hideChats(ids: readonly number[], isBeingDeleted: boolean): void {
  for (const id of ids) updateChat({ id, folderId: ROOT_FOLDER_ID }, { isBeingDeleted });
}

async function finishDeletion(ids: readonly number[]): Promise<void> {
  try {
    await deleteChatsRequest(ids);
    ids.forEach(giveUpAnswer);
    removeChats(ids);
  } catch (failure) {
    hideChats(ids, false);
    toastFailure(failure);
  }
}

// The list

const SOURCES: Partial<Record<ListName, 1 | 2>> = { site: CHAT_FROM_SITE, extension: CHAT_FROM_EXTENSION };
const pagesUnderWay = new Set<ListName>();

async function loadPage(name: ListName, offset: number): Promise<void> {
  if (pagesUnderWay.has(name)) return;
  const [kind, value] = name.split(':');
  const request = {
    offset,
    takeCount: CHATS_PER_PAGE,
    from: SOURCES[name],
    folderId: kind === 'folder' ? Number(value) : undefined,
    category: kind === 'category' ? value : undefined,
  };
  const countLoads = (change: number) =>
    chatStore.setState(({ loadsRunning }) => ({ loadsRunning: loadsRunning + change }));
  pagesUnderWay.add(name);
  countLoads(1);
  try {
    const page = await (kind === 'assistant' ? getAssistantPage(request) : getChatPage(request));
    receivePage(name, page.chats, page.hasMoreChats);
  } catch (failure) {
    toastFailure(failure);
  } finally {
    pagesUnderWay.delete(name);
    countLoads(-1);
  }
}

const shownListName = (): ListName => listNameOf(readChatAddress().filter, chatStore.getState().category);

/** The next page of a folder, or of the list outside of folders. */
export function loadMoreChats(folderId?: number): Promise<void> {
  const name = folderId ? folderListName(folderId) : shownListName();
  return loadPage(name, nextOffset(chatStore.getState().lists[name]));
}

/** Loads the beginning of the list that is shown, if it was never shown before. */
export async function showList(): Promise<void> {
  if (!chatStore.getState().lists[shownListName()]) await loadMoreChats();
}

/** Shows the chats of one subject, or with "all" every chat. */
export function chooseCategory(category: string): Promise<void> {
  chatStore.setState({ category });
  return showList();
}

/** Under the assistants' filter one of them is opened, elsewhere the new chat. */
export async function chooseFilter(filter: ChatFilter): Promise<void> {
  if (filter === 'all') chatStore.setState({ category: ALL_CATEGORIES });
  const openFirst = (inPlace: boolean) => {
    const chats = [...chatStore.getState().chats.values()];
    const assistant = filter === 'assistant' && chats.find((chat) => chat.assistant && !chat.isBeingDeleted);
    openChat({ filter, chatId: assistant ? assistant.id : NEW_CHAT_ID }, { inPlace });
  };
  openFirst(false);
  await showList();
  const { chatId, filter: shown } = readChatAddress();
  if (filter === 'assistant' && shown === filter && chatId === NEW_CHAT_ID) openFirst(true);
}

// Folders

type FolderFields = Pick<Folder, 'name' | 'model'> & Partial<Pick<Folder, 'promptId' | 'prompt'>>;

const settingsOf = ({ name, model, promptId = null }: FolderFields) => ({ name, model, promtId: promptId });

/** Resolves with whether the folder was made, so that a form keeps what a refusal left undone. */
export async function createFolder(fields: FolderFields): Promise<boolean> {
  if (chatStore.getState().folders.some(({ name }) => name === fields.name)) {
    toasts.errorToast(translate('chat:folder_with_this_name_exists'));
    return false;
  }
  try {
    const { name, prompt } = fields;
    const { id, model, promtId } = await createFolderRequest(settingsOf(fields));
    addFolder(normalizeFolder({ id, name, model, promtId, promt: prompt }));
    return true;
  } catch (failure) {
    toastFailure(failure);
    return false;
  }
}

export async function editFolder(id: number, fields: FolderFields): Promise<boolean> {
  try {
    await editFolderRequest(id, settingsOf(fields));
    changeFolderSettings(id, fields);
    return true;
  } catch (failure) {
    toastFailure(failure);
    return false;
  }
}

/** The folder's chats go with it. */
export async function deleteFolder(id: number): Promise<void> {
  updateFolder(id, { isSaving: true });
  try {
    await deleteFolderRequest(id);
    removeFolder(id);
  } catch (failure) {
    updateFolder(id, { isSaving: false });
    toastFailure(failure);
  }
}

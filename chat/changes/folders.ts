// Creates, edits and deletes folders. Deleting a folder also deletes its chats.

import { mergeIntoDraft, takeAttachments } from '~/attachments/attachments';
import { sleep } from '~/foundation/format/sleep';
import { toHttpError } from '~/foundation/http/httpError';
import { recoverLostResponse } from '~/foundation/http/lostResponse';
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { clearComposer, readDraft } from '~/messages/composer/composerDraft';
import {
  createFolderRequest,
  deleteFolderRequest,
  editFolderRequest,
  getChatPage,
  getFirstChats,
  getFolders,
} from '../chatApi';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from '../chatIds';
import { CHATS_PER_PAGE, folderListName, UNLOADED_LIST } from '../chatLists';
import { chatStore, removeChats, updateChat, withNewChat } from '../chatStore';
import { findUnloadedChatsWithDrafts } from '../drafts/draftEntries';
import { dropDrafts } from '../drafts/dropDrafts';
import { createNewChat } from '../newChat';
import { normalizeChat, normalizeFolder } from '../normalize';
import { newChatOf } from '../openedChat';
import type { Chat, Folder } from '../types';

type FolderSettings = Pick<Folder, 'name' | 'model'> & Partial<Pick<Folder, 'promptId' | 'prompt'>>;

const updateFolder = (id: number, changes: Partial<Folder>): void =>
  chatStore.setState(({ folders }) => ({
    folders: folders.map((folder) => (folder.id === id ? { ...folder, ...changes } : folder)),
  }));

/** Creates a folder. Returns false if that fails, so that the form stays open with the user's input. */
export async function createFolder(settings: FolderSettings): Promise<boolean> {
  if (chatStore.getState().folders.some(({ name }) => name === settings.name)) {
    toasts.errorToast(translate('chat:folder_with_this_name_exists'));
    return false;
  }
  try {
    const { name, prompt } = settings;
    const known = new Set(chatStore.getState().folders.map(({ id }) => id));
    const request = createFolderRequest({ name, model: settings.model, promtId: settings.promptId ?? undefined });
    const { id, model, promtId } = await recoverLostResponse(request, async () =>
      (await getFolders()).find((folder) => folder.name === name && !known.has(folder.id)),
    );
    addFolder(normalizeFolder({ id, name, model, promtId, promt: prompt }));
    return true;
  } catch (failure) {
    toastFailure(failure);
    return false;
  }
}

function addFolder(folder: Folder): void {
  chatStore.setState((state) => {
    // A refresh of the list may have added the folder before the response to its creation arrived.
    if (state.folders.some(({ id }) => id === folder.id)) return state;
    return {
      ...withNewChat(state, createNewChat(folder)),
      folders: [folder, ...state.folders],
      lists: { ...state.lists, [folderListName(folder.id)]: { ...UNLOADED_LIST, hasMore: false } },
    };
  });
}

/**
 * Saves the settings of a folder, and applies them to its empty new chat. If the folder has no model, this chat keeps
 * its own. Returns false if the settings can't be saved.
 */
export async function editFolder(id: number, settings: FolderSettings): Promise<boolean> {
  const { name, model, promptId = null, prompt = null } = settings;
  try {
    await editFolderRequest(id, { name, model, promtId: promptId });
  } catch (failure) {
    toastFailure(failure);
    return false;
  }
  updateFolder(id, settings);
  updateChat(chatStore.getState().newChats.get(id) ?? '', { ...(model && { model }), promptId, prompt });
  return true;
}

/** Asks the service whether a folder is empty, because another browser tab may have added chats. */
export async function checkFolderEmpty(folderId: number): Promise<boolean> {
  const page = await getChatPage({ offset: 0, takeCount: CHATS_PER_PAGE, folderId }).catch(() => undefined);
  return page?.chats.length === 0;
}

/** Returns the chats in a folder, including its empty new chat. */
const chatsIn = (id: number): Chat[] =>
  [...chatStore.getState().chats.values()].filter(({ folderId }) => folderId === id);

/** The deletion of a folder waits no longer than this for chats that aren't loaded. */
const DRAFT_SEARCH_MS = 2000;

/**
 * Returns those chats of a folder that have a draft in this browser, but aren't loaded. If the service doesn't return
 * such a chat in time, its draft stays.
 */
async function fetchUnloadedChatsWithDrafts(folderId: number): Promise<Chat[]> {
  const search = new AbortController();
  void sleep(DRAFT_SEARCH_MS).then(() => search.abort());
  const served = await Promise.all(
    findUnloadedChatsWithDrafts().map(async (chatId) => {
      const chats = await getFirstChats(chatId, search.signal).catch(() => []);
      return chats.filter(({ id }) => id === chatId).map(normalizeChat);
    }),
  );
  return served.flat().filter((chat) => chat.folderId === folderId);
}

/** Deletes a folder and its chats on the service, and then on the page. */
export async function deleteFolder(id: number): Promise<void> {
  updateFolder(id, { isSaving: true });
  try {
    const isGone = async () => !(await getFolders()).some((folder) => folder.id === id) || undefined;
    const unloaded = await fetchUnloadedChatsWithDrafts(id);
    const begun = [...chatsIn(id).filter((chat) => chat.id !== NEW_CHAT_ID), ...unloaded];
    const deletion = recoverLostResponse(deleteFolderRequest(id), isGone).catch((failure) => {
      // The folder was already deleted in another browser tab or on another device.
      if (toHttpError(failure).statusCode !== 404) throw failure;
    });
    await dropDrafts(begun, deletion, () => newChatOf(ROOT_FOLDER_ID).key);
    removeFolder(id);
  } catch (failure) {
    updateFolder(id, { isSaving: false });
    toastFailure(failure);
  }
}

/**
 * Removes a folder and its chats from the page, because the service has deleted them. The unsent draft of the folder's
 * new chat moves to the new chat outside of folders.
 */
export function removeFolder(id: number): void {
  const { key } = newChatOf(id);
  const draft = { text: readDraft(key), attachments: takeAttachments(key) };
  clearComposer(key);
  mergeIntoDraft(newChatOf(ROOT_FOLDER_ID).key, draft);
  removeChats(chatsIn(id).map(({ key }) => key));
  chatStore.setState(({ folders }) => ({ folders: folders.filter((folder) => folder.id !== id) }));
}

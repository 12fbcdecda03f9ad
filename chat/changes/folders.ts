// What a user does to folders. Their chats go with them.

import { mergeIntoDraft, takeAttachments } from '~/attachments/attachments';
import { toHttpError } from '~/foundation/http/httpError';
import { recoverLostResponse } from '~/foundation/http/lostResponse';
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { clearComposer, readDraft } from '~/messages/composer/composerDraft';
import { createFolderRequest, deleteFolderRequest, editFolderRequest, getChatPage, getFolders } from '../chatApi';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from '../chatIds';
import { chatStore, removeChats, updateChat, withNewChat } from '../chatStore';
import { dropDrafts } from '../drafts/dropDrafts';
import { CHATS_PER_PAGE, folderListName, UNLOADED_LIST } from '../list/chatLists';
import { createNewChat } from '../newChat';
import { normalizeFolder } from '../normalize';
import { newChatOf } from '../openedChat';
import type { Chat, Folder } from '../types';

type FolderSettings = Pick<Folder, 'name' | 'model'> & Partial<Pick<Folder, 'promptId' | 'prompt'>>;

const toRequest = ({ name, model, promptId = null }: FolderSettings) => ({ name, model, promtId: promptId });

const updateFolder = (id: number, changes: Partial<Folder>): void =>
  chatStore.setState(({ folders }) => ({
    folders: folders.map((folder) => (folder.id === id ? { ...folder, ...changes } : folder)),
  }));

/** Resolves with whether the folder was made, so that a form keeps what a refusal left undone. */
export async function createFolder(settings: FolderSettings): Promise<boolean> {
  if (chatStore.getState().folders.some(({ name }) => name === settings.name)) {
    toasts.errorToast(translate('chat:folder_with_this_name_exists'));
    return false;
  }
  try {
    const { name, prompt } = settings;
    const known = new Set(chatStore.getState().folders.map(({ id }) => id));
    const { id, model, promtId } = await recoverLostResponse(createFolderRequest(toRequest(settings)), async () =>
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
    // The list may have brought it before the answer that tells its id.
    if (state.folders.some(({ id }) => id === folder.id)) return state;
    return {
      ...withNewChat(state, createNewChat(folder)),
      folders: [folder, ...state.folders],
      lists: { ...state.lists, [folderListName(folder.id)]: { ...UNLOADED_LIST, hasMore: false } },
    };
  });
}

/** The folder's next chat begins with the new settings. */
export async function editFolder(id: number, settings: FolderSettings): Promise<boolean> {
  try {
    await editFolderRequest(id, toRequest(settings));
  } catch (failure) {
    toastFailure(failure);
    return false;
  }
  updateFolder(id, settings);
  const { folders, newChats } = chatStore.getState();
  const { model, promptId, prompt } = createNewChat(folders.find((folder) => folder.id === id));
  updateChat(newChats.get(id) ?? '', { model, promptId, prompt });
  return true;
}

/** Another window may have filed chats there since this one has looked. */
export async function isFolderEmpty(folderId: number): Promise<boolean> {
  const page = await getChatPage({ offset: 0, takeCount: CHATS_PER_PAGE, folderId }).catch(() => undefined);
  return page?.chats.length === 0;
}

/** Its next chat among them. */
const chatsIn = (id: number): Chat[] =>
  [...chatStore.getState().chats.values()].filter(({ folderId }) => folderId === id);

export async function deleteFolder(id: number): Promise<void> {
  updateFolder(id, { isSaving: true });
  try {
    const isGone = async () => !(await getFolders()).some((folder) => folder.id === id) || undefined;
    const begun = chatsIn(id).filter((chat) => chat.id !== NEW_CHAT_ID);
    const deletion = recoverLostResponse(deleteFolderRequest(id), isGone).catch((failure) => {
      // Another window or device was quicker.
      if (toHttpError(failure).statusCode !== 404) throw failure;
    });
    await dropDrafts(begun, deletion);
    removeFolder(id);
  } catch (failure) {
    updateFolder(id, { isSaving: false });
    toastFailure(failure);
  }
}

export function removeFolder(id: number): void {
  // What was typed and attached there and never sent goes on in the ordinary new chat.
  const { key } = newChatOf(id);
  const draft = { text: readDraft(key), attachments: takeAttachments(key) };
  clearComposer(key);
  mergeIntoDraft(newChatOf(ROOT_FOLDER_ID).key, draft);
  removeChats(chatsIn(id).map(({ key }) => key));
  chatStore.setState(({ folders }) => ({ folders: folders.filter((folder) => folder.id !== id) }));
}

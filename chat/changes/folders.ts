// What a user does to folders. Their chats go with them.
import { orFind } from '~/foundation/http/lookFor';
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { clearComposer, fillComposer, readDraft } from '~/messages/composer/composerDraft';
import { createFolderRequest, deleteFolderRequest, editFolderRequest, getChatPage, getFolders } from '../chatApi';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from '../chatIds';
import { chatStore, removeChats, updateChat } from '../chatStore';
import { dropDrafts } from '../drafts/dropDrafts';
import { folderListName } from '../list/chatLists';
import { createNewChat } from '../newChat';
import { normalizeFolder } from '../normalize';
import type { Folder } from '../types';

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
    const { id, model, promtId } = await orFind(createFolderRequest(toRequest(settings)), async () =>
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
  chatStore.setState(({ folders, newChats, lists }) => ({
    folders: [folder, ...folders],
    newChats: new Map(newChats).set(folder.id, createNewChat(folder)),
    lists: { ...lists, [folderListName(folder.id)]: { ids: [], hasMore: false, earlyIds: [] } },
  }));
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
  const folder = chatStore.getState().folders.find((candidate) => candidate.id === id);
  const { model, promptId, prompt } = createNewChat(folder);
  updateChat({ id: NEW_CHAT_ID, folderId: id }, { model, promptId, prompt });
  return true;
}

/** Another window may have filed chats there since this one has looked. */
export async function isFolderEmpty(folderId: number): Promise<boolean> {
  const page = await getChatPage({ offset: 0, takeCount: 1, folderId }).catch(() => undefined);
  return page?.chats.length === 0;
}

const chatIdsIn = (id: number): number[] =>
  [...chatStore.getState().chats.values()].filter(({ folderId }) => folderId === id).map((chat) => chat.id);

export async function deleteFolder(id: number): Promise<void> {
  updateFolder(id, { isSaving: true });
  try {
    const isGone = async () => !(await getFolders()).some((folder) => folder.id === id) || undefined;
    await dropDrafts(chatIdsIn(id), orFind(deleteFolderRequest(id), isGone));
    removeFolder(id);
  } catch (failure) {
    updateFolder(id, { isSaving: false });
    toastFailure(failure);
  }
}

function removeFolder(id: number): void {
  removeChats(chatIdsIn(id));
  // What was typed there and never sent goes on in the ordinary new chat.
  const { newChats: entries } = chatStore.getState();
  const [own, other] = [entries.get(id), entries.get(ROOT_FOLDER_ID)];
  if (own && other) {
    fillComposer(readDraft(own.key), other.key);
    clearComposer(own.key);
  }
  chatStore.setState(({ folders, newChats }) => ({
    folders: folders.filter((folder) => folder.id !== id),
    newChats: new Map([...newChats].filter(([folderId]) => folderId !== id)),
  }));
}

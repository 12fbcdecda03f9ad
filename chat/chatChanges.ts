// What a user changes about a chat. Each change shows at once and is taken back when the service refuses it.
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts';
import { ensureChat } from './chatCreation';
import { bringForward, chatStore, findChat, updateChat } from './chatStore';
import { saveChange } from './saveChange';
import type { Chat, ChatPlace, Prompt } from './types';

const chatById = (id: number): Chat | undefined => chatStore.getState().chats.get(id);

/**
 * `chat` is the state from before the change, so it still holds the old title when the request
 * fails.
 */
export async function renameChat(id: number, title: string): Promise<void> {
  const chat = chatById(id);
  // A blank title is ignored, but other titles are saved untrimmed.
  if (!chat || !title.trim()) return;
  updateChat(chat, { title, isSaving: true });
  try {
    await saveChange(id, { title });
    toasts.successToast(translate('common:data_updated'));
  } catch (failure) {
    // Restores the old title only if this call's title still shows. If A becomes B and then C
    // while B is being saved, a failure of B leaves C alone.
    updateChat(chat, (latest) => (latest.title === title ? { title: chat.title } : {}));
    toastFailure(failure);
  } finally {
    updateChat(chat, { isSaving: false });
  }
}

/**
 * Unlike a new title, the pin shows only after the service has accepted it, so a failure has
 * nothing to take back.
 */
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
  bringForward(chat, { folderId });
  updateChat(chat, { isSaving: true });
  try {
    // The page uses 0 for "no folder", but the request sends null.
    await saveChange(id, { folderId: folderId || null });
    // Looked up after the request, so the toast shows the folder's current name. Without a
    // matching folder, it says "general".
    const name = chatStore.getState().folders.find((folder) => folder.id === folderId)?.name;
    const folder = name ?? translate('common:general');
    toasts.successToast(translate('common:chat_successfully_moved', { folder }));
  } catch (failure) {
    // Moves the chat back only if it is still in this call's folder. After moves from 3 to 5 to 7,
    // a failure of the first leaves it in 7.
    if (chatById(id)?.folderId === folderId) bringForward(chat, { folderId: chat.folderId });
    toastFailure(failure);
  } finally {
    updateChat(chat, { isSaving: false });
  }
}

export async function changeModel(place: ChatPlace, model: string): Promise<void> {
  const earlier = findChat(place)?.model;
  // `undefined` also covers a chat that isn't found.
  if (earlier === undefined || earlier === model) return;
  updateChat(place, { model });
  try {
    await saveChange(place.id, { chatModel: model });
  } catch (failure) {
    updateChat(place, (latest) => (latest.model === model ? { model: earlier } : {}));
    toastFailure(failure);
  }
}

/** Gives a chat a saved prompt, or takes it away. A new chat comes into being by it. */
export async function changePrompt(place: ChatPlace, prompt: Prompt | null): Promise<void> {
  const entry = findChat(place);
  if (!entry) return;
  try {
    const chat = await ensureChat(entry, prompt?.text ?? translate('chat:new_chat'));
    // Uses the id from `ensureChat`, because a new chat has none before. The request's field is
    // spelled `promtId`.
    await saveChange(chat.id, { promtId: prompt?.id ?? null });
    updateChat(chat, { promptId: prompt?.id ?? null, prompt });
  } catch (failure) {
    toastFailure(failure);
  }
}

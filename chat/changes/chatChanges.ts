// What a user changes about a chat. Each change shows at once and is taken back when the service refuses it.
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import type { Prompt } from '~/prompts/types';
import { ROOT_FOLDER_ID } from '../chatIds';
import { bringForward, chatStore, findChat, updateChat } from '../chatStore';
import type { Chat, ChatPlace } from '../types';
import { changeField } from './changeField';
import { ensureChat, isBeingCreated } from './chatCreation';
import { saveChange } from './saveChange';

const chatById = (id: number): Chat | undefined => chatStore.getState().chats.get(id);

/** Shows that the chat is being changed, and why it wasn't. */
async function save(chat: Chat, change: () => Promise<void>): Promise<void> {
  updateChat(chat, { isSaving: true });
  try {
    await change();
  } catch (failure) {
    toastFailure(failure);
  } finally {
    updateChat(chat, { isSaving: false });
  }
}

export async function renameChat(id: number, title: string): Promise<void> {
  const chat = chatById(id);
  if (!chat || !title.trim()) return;
  await save(chat, async () => {
    await changeField({ id, folderId: ROOT_FOLDER_ID }, 'title', title, { title });
    toasts.successToast(translate('common:data_updated'));
  });
}

export async function pinChat(id: number, isPinned: boolean): Promise<void> {
  const chat = chatById(id);
  if (!chat) return;
  await save(chat, async () => {
    await saveChange(id, { isPinned });
    bringForward(chat, { isPinned }, isPinned);
  });
}

/** Into a folder, or with 0 out of all of them. */
export async function moveChat(id: number, folderId: number): Promise<void> {
  const chat = chatById(id);
  if (!chat || chat.folderId === folderId) return;
  bringForward(chat, { folderId }, false);
  await save(chat, async () => {
    try {
      await saveChange(id, { folderId: folderId || null });
    } catch (failure) {
      if (chatById(id)?.folderId === folderId) bringForward(chat, { folderId: chat.folderId }, false);
      throw failure;
    }
    const name = chatStore.getState().folders.find((folder) => folder.id === folderId)?.name;
    const folder = name ?? translate('common:general');
    toasts.successToast(translate('common:chat_successfully_moved', { folder }));
  });
}

export async function changeModel({ id, folderId }: ChatPlace, model: string): Promise<void> {
  const chat = findChat({ id, folderId });
  if (!chat || chat.model === model) return;
  if (isBeingCreated(chat)) {
    // The service hears of it as soon as the chat has its id.
    updateChat(chat, { model });
    return;
  }
  try {
    await changeField({ id, folderId: id ? ROOT_FOLDER_ID : folderId }, 'model', model, { chatModel: model });
  } catch (failure) {
    toastFailure(failure);
  }
}

/** Gives a chat a saved prompt, or takes it away. A new chat comes into being by it. */
export async function changePrompt(place: ChatPlace, prompt: Prompt | null): Promise<void> {
  const entry = findChat(place);
  if (!entry) return;
  const promptId = prompt?.id ?? null;
  updateChat(place, { promptId, prompt });
  let chat = entry;
  try {
    chat = await ensureChat(entry, prompt?.text ?? translate('chat:new_chat'));
    await saveChange(chat.id, { promtId: promptId });
  } catch (failure) {
    const { promptId: earlierId, prompt: earlier } = entry;
    updateChat(chat, (latest) => (latest.promptId === promptId ? { promptId: earlierId, prompt: earlier } : {}));
    toastFailure(failure);
  }
}

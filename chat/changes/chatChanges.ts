// What a user changes about a chat. Each change shows at once and is taken back when the service refuses it.
import { ROOT_FOLDER_ID } from '~/foundation/config/appConstants';
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts';
import type { Prompt } from '~/prompts/types';
import type { ChatChanges } from '../chatApi';
import { bringForward, chatStore, findChat, updateChat } from '../chatStore';
import type { Chat, ChatPlace } from '../types';
import { ensureChat } from './chatCreation';
import { saveChange } from './saveChange';

const chatById = (id: number): Chat | undefined => chatStore.getState().chats.get(id);

type TextField = 'title' | 'model';

/** What the service holds of a field while changes of it are on their way. */
const held = new Map<string, { value: string; changesUnderWay: number }>();

/** Shows a new value at once. Refused, it gives way to what the service holds, unless another has been chosen since. */
async function changeText(place: ChatPlace, field: TextField, value: string, changes: ChatChanges): Promise<void> {
  const name = `${field} ${place.id} ${place.folderId}`;
  const stored = held.get(name) ?? { value: findChat(place)?.[field] ?? value, changesUnderWay: 0 };
  held.set(name, stored);
  stored.changesUnderWay += 1;
  updateChat(place, { [field]: value });
  try {
    await saveChange(place.id, changes);
    stored.value = value;
  } catch (failure) {
    updateChat(place, (latest) => (latest[field] === value ? { [field]: stored.value } : {}));
    throw failure;
  } finally {
    stored.changesUnderWay -= 1;
    if (stored.changesUnderWay === 0) held.delete(name);
  }
}

export async function renameChat(id: number, title: string): Promise<void> {
  const chat = chatById(id);
  if (!chat || !title.trim()) return;
  updateChat(chat, { isSaving: true });
  try {
    await changeText({ id, folderId: ROOT_FOLDER_ID }, 'title', title, { title });
    toasts.successToast(translate('common:data_updated'));
  } catch (failure) {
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
  bringForward(chat, { folderId });
  updateChat(chat, { isSaving: true });
  try {
    await saveChange(id, { folderId: folderId || null });
    const name = chatStore.getState().folders.find((folder) => folder.id === folderId)?.name;
    const folder = name ?? translate('common:general');
    toasts.successToast(translate('common:chat_successfully_moved', { folder }));
  } catch (failure) {
    if (chatById(id)?.folderId === folderId) bringForward(chat, { folderId: chat.folderId });
    toastFailure(failure);
  } finally {
    updateChat(chat, { isSaving: false });
  }
}

export async function changeModel({ id, folderId }: ChatPlace, model: string): Promise<void> {
  if (findChat({ id, folderId })?.model === model) return;
  try {
    await changeText({ id, folderId: id ? ROOT_FOLDER_ID : folderId }, 'model', model, { chatModel: model });
  } catch (failure) {
    toastFailure(failure);
  }
}

/** Gives a chat a saved prompt, or takes it away. A new chat comes into being by it. */
export async function changePrompt(place: ChatPlace, prompt: Prompt | null): Promise<void> {
  const entry = findChat(place);
  if (!entry) return;
  try {
    const chat = await ensureChat(entry, prompt?.text ?? translate('chat:new_chat'));
    await saveChange(chat.id, { promtId: prompt?.id ?? null });
    updateChat(chat, { promptId: prompt?.id ?? null, prompt });
  } catch (failure) {
    toastFailure(failure);
  }
}

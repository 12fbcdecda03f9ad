// Changes that the user makes to a chat. The page pins or unpins a chat only after the service has saved that. All
// other changes show at once, and are undone if they can't be saved.
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import type { Prompt } from '~/prompts/types';
import { NEW_CHAT_ID } from '../chatIds';
import { chatStore, findChat, moveChatToTop, updateChat } from '../chatStore';
import { changeField } from './changeField';
import { ensureChat, isBeingCreated } from './chatCreation';
import { saveChange } from './saveChange';

/** Runs `change`, and shows meanwhile that the chat is being saved. Shows a toast if `change` fails. */
async function save(key: string, change: () => Promise<void>): Promise<void> {
  updateChat(key, { isSaving: true });
  try {
    await change();
  } catch (failure) {
    toastFailure(failure);
  } finally {
    updateChat(key, { isSaving: false });
  }
}

/** Gives a chat the title that the user has typed. */
export async function renameChat(key: string, title: string): Promise<void> {
  if (!findChat(key) || !title.trim()) return;
  await save(key, async () => {
    await changeField(key, 'title', title, { title });
    toasts.successToast(translate('common:data_updated'));
  });
}

/** Pins a chat to the top of the chat list, or removes the pin. */
export async function pinChat(key: string, isPinned: boolean): Promise<void> {
  await save(key, async () => {
    await saveChange(key, { isPinned });
    moveChatToTop(key, { isPinned }, isPinned);
  });
}

/** Moves a chat into a folder, or with 0 out of its folder. */
export async function moveChat(key: string, folderId: number): Promise<void> {
  const chat = findChat(key);
  if (!chat || chat.folderId === folderId) return;
  moveChatToTop(key, { folderId }, false);
  await save(key, async () => {
    try {
      await saveChange(key, { folderId: folderId || null });
    } catch (failure) {
      if (findChat(key)?.folderId === folderId) moveChatToTop(key, { folderId: chat.folderId }, false);
      throw failure;
    }
    const name = chatStore.getState().folders.find((folder) => folder.id === folderId)?.name;
    const folder = name ?? translate('common:general');
    toasts.successToast(translate('common:chat_successfully_moved', { folder }));
  });
}

/** Changes the model that answers in a chat. */
export async function changeModel(key: string, model: string): Promise<void> {
  const chat = findChat(key);
  if (!chat || chat.model === model) return;
  if (chat.id === NEW_CHAT_ID) updateChat(key, { pickedModel: model });
  if (isBeingCreated(chat)) {
    // The chat is still being created on the service. The new model is sent there as soon as the chat has its id.
    updateChat(key, { model });
    return;
  }
  try {
    await changeField(key, 'model', model, { chatModel: model });
  } catch (failure) {
    toastFailure(failure);
  }
}

/**
 * Assigns a saved prompt to a chat, or removes it with null. If the service doesn't know the chat yet, the chat is
 * created there first.
 */
export async function changePrompt(key: string, prompt: Prompt | null): Promise<void> {
  const chat = findChat(key);
  const promptId = prompt?.id ?? null;
  // A new chat has already lost a prompt that the user has deleted, so there is nothing to save.
  if (!chat || (chat.id === NEW_CHAT_ID && chat.promptId === promptId)) return;
  // The chat is created without this prompt. Otherwise, if the service then refused the prompt, its answers would follow
  // a prompt that the page doesn't show. The prompt isn't the title either, because the service refuses a title that
  // reads like an order for a picture or film.
  const creation = ensureChat(chat, translate('chat:new_chat'));
  updateChat(key, { promptId, prompt });
  try {
    await creation;
    await saveChange(key, { promtId: promptId });
  } catch (failure) {
    const { promptId: earlierId, prompt: earlier } = chat;
    updateChat(key, (latest) => (latest.promptId === promptId ? { promptId: earlierId, prompt: earlier } : {}));
    toastFailure(failure);
  }
}

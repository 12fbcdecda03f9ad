// One question to several models: each answers in a chat of its own, and the chats stand side by side as panes.
import { create } from 'zustand';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts';
import { fillComposer } from '~/messages/composerDraft';
import { createChatWith, cutTitle } from './chatCreation';
import { IDLE } from './normalize';
import { type SendOptions, submit } from './submit';
import type { Chat } from './types';

export interface ModelPane {
  chatId: number;
  /** Such a chat goes with its pane unless something is asked in it. */
  wasAddedEmpty: boolean;
}

interface ModelPanes {
  panes: ModelPane[];
  /** The chats for the first question are being made. */
  isBeginning: boolean;
}

export const modelPaneStore = create<ModelPanes>(() => ({ panes: [], isBeginning: false }));

/** The field for the first question has no chat yet. */
export const FIRST_QUESTION_KEY = 'first question to several models';

/** The same for every pane: nobody wants to be asked six times whether a link is to be read. */
export const sendOptionsOf = (model: string): SendOptions => ({ skipLinks: true, model });

async function openPane(model: string, title: string, folderId: number, wasAddedEmpty: boolean) {
  try {
    const chat = await createChatWith(model, title, folderId);
    modelPaneStore.setState(({ panes }) => ({ panes: [...panes, { chatId: chat.id, wasAddedEmpty }] }));
    return chat;
  } catch (failure) {
    toastFailure(failure);
    return undefined;
  }
}

/** Begins anew, with one pane for each model that the service lets answer. */
export async function askModels(text: string, models: readonly string[], folderId: number): Promise<void> {
  if (!text.trim() || modelPaneStore.getState().isBeginning) return;
  modelPaneStore.setState({ panes: [], isBeginning: true });
  const ask = (chat: Chat) => submit(chat, { ...sendOptionsOf(chat.model), text, attachments: IDLE.lastAttachments });
  const chats = await Promise.all(
    models.map(async (model) => {
      const chat = await openPane(model, cutTitle(text), folderId, false);
      if (chat) ask(chat);
      return chat;
    }),
  );
  modelPaneStore.setState({ isBeginning: false });
  if (!chats.some(Boolean)) fillComposer(text, FIRST_QUESTION_KEY);
}

export const addPane = async (model: string, folderId: number): Promise<void> => {
  await openPane(model, translate('chat:new_chat'), folderId, true);
};

/** The chat itself stays. */
export const removePane = (chatId: number): void =>
  modelPaneStore.setState(({ panes }) => ({ panes: panes.filter((pane) => pane.chatId !== chatId) }));

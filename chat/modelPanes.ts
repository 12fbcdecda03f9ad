// One question to several models: each answers in a chat of its own, and the chats stand side by side as panes.

import { create } from 'zustand';
import { translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import { toastFailure } from '~/foundation/ui/toasts';
import { fillComposer } from '~/messages/composerDraft';
import { fetchAnswer } from './answers';
import { saveChange } from './chatChanges';
import { createChatWith, cutTitle } from './chatCreation';
import { addMessage, chatStore, currentChat, isBusy, updateChat } from './chatStore';
import { createMessage, IDLE } from './normalize';
import type { Chat } from './types';

export interface ModelPane {
  chatId: number;
  model: string;
  /** Added empty, and nothing was asked in it yet. */
  isUnused: boolean;
}

export const modelPaneStore = create<{ panes: ModelPane[] }>(() => ({ panes: [] }));

async function openPane(model: string, title: string, isUnused: boolean): Promise<Chat | undefined> {
  try {
    const chat = await createChatWith(model, title, currentChat().folderId);
    modelPaneStore.setState(({ panes }) => ({ panes: [...panes, { chatId: chat.id, model, isUnused }] }));
    return chat;
  } catch (failure) {
    toastFailure(failure);
    return undefined;
  }
}

async function ask(chat: Chat, text: string): Promise<void> {
  const question = createMessage({ text, isAssistant: false, chatModel: chat.model });
  addMessage(chat, question);
  updateChat(chat, { send: { ...IDLE, isAwaitingAnswer: true, lastText: text } });
  await fetchAnswer(chat, question, {
    text,
    chatId: chat.id,
    withPotentialQuestions: userStore.getState().user?.settings?.isPotentialQuestionsActive ?? false,
    model: chat.model,
  });
}

/** Begins anew, with one pane for each model that the service lets answer. */
export async function sendToModels(text: string, models: readonly string[]): Promise<void> {
  if (!text.trim()) return;
  modelPaneStore.setState({ panes: [] });
  const draftKey = currentChat().key;
  const answers = models.map(async (model) => {
    const chat = await openPane(model, cutTitle(text), false);
    if (chat) await ask(chat, text);
    return chat;
  });
  const chats = await Promise.all(answers);
  if (!chats.some(Boolean)) fillComposer(text, draftKey);
}

export async function sendToPane(chatId: number, text: string): Promise<void> {
  const chat = chatStore.getState().chats.get(chatId);
  if (!chat || !text.trim()) return;
  if (isBusy(chat)) {
    fillComposer(text, chat.key);
    return;
  }
  const pane = modelPaneStore.getState().panes.find((candidate) => candidate.chatId === chatId);
  if (pane?.isUnused) {
    const title = cutTitle(text);
    updateChat(chat, { title });
    modelPaneStore.setState(({ panes }) => ({
      panes: panes.map((other) => (other === pane ? { ...pane, isUnused: false } : other)),
    }));
    // An old title on the service costs nothing but itself.
    saveChange(chatId, { title }).catch(() => {});
  }
  await ask(chat, text);
}

export const addPane = async (model: string): Promise<void> => {
  await openPane(model, translate('chat:new_chat'), true);
};

/** The chat itself stays. */
export const removePane = (chatId: number): void =>
  modelPaneStore.setState(({ panes }) => ({ panes: panes.filter((pane) => pane.chatId !== chatId) }));

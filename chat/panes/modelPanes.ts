// Sends one question to several models. Each model answers in its own chat, and the chats stand side by side as panes.
import { shallowEqual } from '@mantine/hooks';
import { useRef } from 'react';
import { create } from 'zustand';
import { NO_ATTACHMENTS } from '~/attachments/attachments';
import { randomUuid } from '~/foundation/format/randomUuid';
import { type HttpError, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { clearComposer, prependToDraft, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { createChatForModel } from '../changes/chatCreation';
import { cutTitle } from '../changes/chatTitle';
import { deleteChatsRequest } from '../chatApi';
import { MULTI_MODEL_QUESTION_KEY } from '../chatKeys';
import { chatStore, findChat, removeChats, updateChat } from '../chatStore';
import { readEntries } from '../drafts/draftEntries';
import { keepOwnDraftWithOptions } from '../drafts/keepDrafts';
import { getMessages } from '../messageApi';
import { currentChat, newChatOf } from '../openedChat';
import { forgetQuestion, keepQuestion } from '../questions/questionsUnderWay';
import { toReadableFailure } from '../sending/mediaRequest';
import { type QuestionOptions, submitQuestion } from '../sending/submitQuestion';
import type { Chat } from '../types';

/** Limits how many models can answer side by side. */
export const MAX_TEXT_MODELS = 6;

interface ModelPane {
  chatKey: string;
  /** The user has added this pane with an empty chat. Closing the pane deletes the chat if it is still unused. */
  wasAddedEmpty: boolean;
}

interface ModelPanes {
  /** The dialog for several models is open. */
  isOpen: boolean;
  /** The dialog was open before a reload, and has opened again with its draft. */
  isRestored?: boolean;
  /**
   * The models that get the first question. The browser stores them with the draft, in the draft's field `extra`, so
   * `models` must keep its name.
   */
  models: readonly string[];
  /** The models of the first question whose chats are still being created. */
  pendingModels: readonly string[];
  panes: readonly ModelPane[];
  /** The chats for the first question are being created. */
  isBeginning: boolean;
  /**
   * Set if no chat could be created because the session has ended. The first question is then back in its field, and a
   * link to the sign-in stands above the field.
   */
  sessionRefusal?: HttpError;
  /** How many panes wait for the creation of their chats. */
  pendingPaneCount: number;
}

/** Holds the state of the dialog in which several models answer side by side. */
export const modelPaneStore = create<ModelPanes>(() => ({
  isOpen: false,
  models: [],
  pendingModels: [],
  panes: [],
  isBeginning: false,
  pendingPaneCount: 0,
}));

/**
 * After a reload, opens the dialog for several models again if it contained an unsent question, with that question and
 * its models. Stores the question and the models from now on.
 */
export const keepMultiModelDraft = (): void =>
  keepOwnDraftWithOptions(MULTI_MODEL_QUESTION_KEY, {
    read: () => {
      const { models, pendingModels } = modelPaneStore.getState();
      if (pendingModels.length > 0) return { models: pendingModels };
      return models.length > 0 && readDraft(MULTI_MODEL_QUESTION_KEY) ? { models } : undefined;
    },
    restore: (extra) => {
      // If the dialog is already open, it has the models that the user has chosen last. The stored models must not
      // replace them.
      if (modelPaneStore.getState().isOpen) return;
      modelPaneStore.setState({ isOpen: true, isRestored: true, ...(extra as Pick<ModelPanes, 'models'>) });
    },
    subscribe: modelPaneStore.subscribe,
  });

/** Returns the key of the chat below the dialog, or of a new chat if that one has been deleted meanwhile. */
const keyBelow = (chatKey: string): string => (findChat(chatKey) ?? newChatOf(currentChat().folderId)).key;

/** The draft that was last moved from the dialog into a chat's composer, and the composer's whole text after that. */
let draftMovedToChat = { key: '', text: '', composerText: '' };

/**
 * Moves the dialog's draft back from the chat's composer when the dialog opens again, unless the user has changed the
 * composer's text since the dialog closed.
 */
export function takeBackMultiModelDraft(chatKey: string): void {
  const { key, text, composerText } = draftMovedToChat;
  if (!text || key !== chatKey || readDraft(key) !== composerText) return;
  writeDraft(key, composerText.slice(text.length + 1));
  prependToDraft(text, MULTI_MODEL_QUESTION_KEY);
}

/**
 * Moves the dialog's draft into the chat's composer. Called when the dialog has closed, because the user no longer sees
 * the dialog's field.
 */
export function moveMultiModelDraftToChat(chatKey: string): void {
  const key = keyBelow(chatKey);
  const text = readDraft(MULTI_MODEL_QUESTION_KEY);
  prependToDraft(text, key);
  draftMovedToChat = { key, text, composerText: readDraft(key) };
  clearComposer(MULTI_MODEL_QUESTION_KEY);
}

/**
 * Returns the options for sending a question to a pane. The service doesn't read the web pages that the question links
 * to. Otherwise each of up to six panes would ask the user for permission to read them.
 */
export const sendOptionsOf = (model: string): QuestionOptions => ({ skipLinks: true, model });

/** Returns the chat keys of the visible panes. Chats whose deletion can still be undone are left out. */
export function useShownPanes(): string[] {
  const panes = modelPaneStore((state) => state.panes);
  const shown = useRef<string[]>([]);
  return chatStore(({ chats }) => {
    const keys = panes.map(({ chatKey }) => chatKey).filter((key) => chats.get(key)?.isBeingDeleted === false);
    // Returns the same list while the panes stay the same, although the chats change with each word of an answer.
    if (!shallowEqual(shown.current, keys)) shown.current = keys;
    return shown.current;
  });
}

/**
 * Returns how many panes the user can still add. A pane whose chat was deleted keeps its place as long as the user can
 * undo the deletion.
 */
export function useAddablePaneCount(): number {
  const { panes, pendingPaneCount } = modelPaneStore();
  return chatStore(
    ({ chats }) => MAX_TEXT_MODELS - pendingPaneCount - panes.filter(({ chatKey }) => chats.has(chatKey)).length,
  );
}

/** Replaced each time the dialog closes. If the dialog closes while a chat is being created, that chat gets no pane. */
let currentOpening = {};

const toastReadableFailure = (failure: unknown) => toastFailure(toReadableFailure(toHttpError(failure)));

async function openPane(model: string, title: string, folderId: number, wasAddedEmpty: boolean) {
  const begun = currentOpening;
  const count = (change: number) =>
    modelPaneStore.setState(({ pendingPaneCount }) => ({ pendingPaneCount: pendingPaneCount + change }));
  count(1);
  try {
    const chatKey = await createChatForModel(model, title, folderId);
    const pane = { chatKey, wasAddedEmpty };
    if (begun === currentOpening) modelPaneStore.setState(({ panes }) => ({ panes: [...panes, pane] }));
    else discardUnused([pane]);
    return chatKey;
  } finally {
    count(-1);
  }
}

/** Sends a question to several models, and shows a pane for each model whose chat the service creates. */
export async function askModels(text: string, models: readonly string[], folderId: number): Promise<void> {
  if (!text.trim() || modelPaneStore.getState().isBeginning) return;
  modelPaneStore.setState({ panes: [], isBeginning: true, pendingModels: models, sessionRefusal: undefined });
  const id = randomUuid();
  keepQuestion(MULTI_MODEL_QUESTION_KEY, id, { id, state: 'preparing', text });
  const begun = currentOpening;
  const { key: chatKey } = currentChat();
  const outcomes = await Promise.allSettled(
    models.map(async (model) => {
      try {
        const chatKey = await openPane(model, cutTitle(text), folderId, false);
        void submitQuestion(chatKey, { ...sendOptionsOf(model), text, attachments: NO_ATTACHMENTS });
      } catch (failure) {
        if (toHttpError(failure).statusCode !== 401) toastReadableFailure(failure);
        throw failure;
      } finally {
        modelPaneStore.setState(({ pendingModels }) => ({
          pendingModels: pendingModels.filter((other) => other !== model),
        }));
      }
    }),
  );
  const failures = outcomes.flatMap((outcome) => (outcome.status === 'rejected' ? [toHttpError(outcome.reason)] : []));
  const isRefusedByAll = failures.length === models.length;
  const sessionRefusals = failures.filter(({ statusCode }) => statusCode === 401);
  const sessionRefusal = isRefusedByAll ? sessionRefusals[0] : undefined;
  if (begun === currentOpening) modelPaneStore.setState({ isBeginning: false, sessionRefusal });
  // If all models are refused because the session has ended, the dialog offers the sign-in instead of toasts.
  if (begun !== currentOpening || !sessionRefusal) sessionRefusals.forEach(toastReadableFailure);
  if (isRefusedByAll && (begun === currentOpening || modelPaneStore.getState().isOpen))
    prependToDraft(text, MULTI_MODEL_QUESTION_KEY);
  else if (isRefusedByAll) prependToDraft(text, keyBelow(chatKey));
  forgetQuestion(MULTI_MODEL_QUESTION_KEY, id);
}

/** Adds a pane with an empty chat for another model. */
export const addPane = async (model: string, folderId: number): Promise<void> => {
  await openPane(model, translate('chat:new_chat'), folderId, true).catch(toastReadableFailure);
};

function discardUnused(panes: readonly ModelPane[]): void {
  panes
    .filter(({ wasAddedEmpty }) => wasAddedEmpty)
    .flatMap(({ chatKey }) => findChat(chatKey) ?? [])
    .filter(({ key, messages, isBeingDeleted }) => messages.length === 0 && !isBeingDeleted && !readDraft(key))
    .forEach(deleteIfEmpty);
}

/**
 * Deletes a chat if it is empty on the service, too, because the user may have asked a question there in another browser
 * tab. If the service can't tell, the chat stays. It also stays if another browser tab has stored something for it: a
 * draft, or a question that the service may not have stored yet, such as one about photos.
 */
async function deleteIfEmpty({ id, key }: Chat): Promise<void> {
  updateChat(key, { isBeingDeleted: true });
  const stored = await getMessages(id).catch(() => undefined);
  if (stored?.length !== 0 || readEntries().some(({ name }) => name === String(id))) {
    updateChat(key, { isBeingDeleted: false });
    return;
  }
  removeChats([key]);
  // If this fails, an empty chat stays on the service, which does no harm.
  deleteChatsRequest([id]).catch(() => {});
}

/** Closes a pane. Also deletes its chat if the user added the pane with an empty chat that is still unused. */
export function closePane(chatKey: string): void {
  const { panes } = modelPaneStore.getState();
  modelPaneStore.setState({ panes: panes.filter((pane) => pane.chatKey !== chatKey) });
  discardUnused(panes.filter((pane) => pane.chatKey === chatKey));
}

/**
 * Closes all panes and the dialog that contains them. Also deletes the chats that the user added there but never used.
 * The chat with `openedKey` stays, because the page shows it now.
 */
export function closeAllPanes(openedKey?: string): void {
  const { panes } = modelPaneStore.getState();
  currentOpening = {};
  modelPaneStore.setState({ isOpen: false, panes: [], isBeginning: false, sessionRefusal: undefined });
  discardUnused(panes.filter(({ chatKey }) => chatKey !== openedKey));
}

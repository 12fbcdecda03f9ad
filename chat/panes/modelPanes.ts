// One question to several models: each answers in a chat of its own, and the chats stand side by side as panes.
import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { NO_ATTACHMENTS } from '~/attachments/attachments';
import { randomUuid } from '~/foundation/format/randomUuid';
import { type HttpError, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { clearComposer, prependToDraft, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { createChatForModel } from '../changes/chatCreation';
import { cutTitle } from '../changes/chatTitle';
import { deleteChatsRequest } from '../chatApi';
import { ROOT_FOLDER_ID } from '../chatIds';
import { MULTI_MODEL_QUESTION_KEY } from '../chatKeys';
import { chatStore, findChat, removeChats } from '../chatStore';
import { keepOwnDraftWithOptions } from '../drafts/keepDrafts';
import { currentChat, newChatOf } from '../openedChat';
import { forgetQuestion, keepQuestion } from '../questions/questionsUnderWay';
import { toReadableFailure } from '../sending/mediaRequest';
import { type SendOptions, submitQuestion } from '../sending/submit';

export const MAX_TEXT_MODELS = 6;

interface ModelPane {
  chatKey: string;
  /** Such a chat goes with its pane unless something was asked in it. */
  wasAddedEmpty: boolean;
}

interface ModelPanes {
  /** The window over the page. */
  isOpen: boolean;
  /** An earlier page has left it, with its words. */
  isRestored?: boolean;
  /** Who gets the first question. */
  models: readonly string[];
  /** Those of them whose chats are being made. */
  pendingModels: readonly string[];
  panes: readonly ModelPane[];
  /** The chats for the first question are being made. */
  isBeginning: boolean;
  /** The session has ended: the first question waits in its field, below the way in. */
  sessionRefusal?: HttpError;
  /** Panes whose chats are being made. */
  pendingPaneCount: number;
}

export const modelPaneStore = create<ModelPanes>(() => ({
  isOpen: false,
  models: [],
  pendingModels: [],
  panes: [],
  isBeginning: false,
  pendingPaneCount: 0,
}));

/** With its words come back the models that they were for, in the open window. */
export const keepMultiModelDraft = (): void =>
  keepOwnDraftWithOptions(MULTI_MODEL_QUESTION_KEY, {
    read: () => {
      const { models, pendingModels } = modelPaneStore.getState();
      if (pendingModels.length > 0) return { models: pendingModels };
      return models.length > 0 && readDraft(MULTI_MODEL_QUESTION_KEY) ? { models } : undefined;
    },
    restore: (extra) => {
      // Whoever has opened the window himself has just chosen.
      if (modelPaneStore.getState().isOpen) return;
      modelPaneStore.setState({ isOpen: true, isRestored: true, ...(extra as Pick<ModelPanes, 'models'>) });
    },
    subscribe: modelPaneStore.subscribe,
  });

/** The key of the chat below the window. It is another one if that chat has been deleted meanwhile. */
const keyBelow = (chatKey: string): string => (findChat(chatKey) ?? newChatOf(ROOT_FOLDER_ID)).key;

/** The words that the window's last closing has put into a chat's field, and the whole field after that. */
let returned = { key: '', text: '', field: '' };

/** Called when the window opens. Words that its last closing has put into the chat's field return, unless that field has changed. */
export function resumeFirstQuestion(chatKey: string): void {
  const { key, text, field } = returned;
  if (!text || key !== chatKey || readDraft(key) !== field) return;
  writeDraft(key, field.slice(text.length + 1));
  prependToDraft(text, MULTI_MODEL_QUESTION_KEY);
}

/** Called when the window has closed, because nobody sees its field any more. */
export function moveMultiModelDraftToChat(chatKey: string): void {
  const key = keyBelow(chatKey);
  const text = readDraft(MULTI_MODEL_QUESTION_KEY);
  prependToDraft(text, key);
  returned = { key, text, field: readDraft(key) };
  clearComposer(MULTI_MODEL_QUESTION_KEY);
}

/** The same for every pane: nobody wants to be asked six times whether a link is to be read. */
export const sendOptionsOf = (model: string): SendOptions => ({ skipLinks: true, model });

/** Chats of panes, without those whose deletion can still be undone. */
export function useShownPanes(): string[] {
  const panes = modelPaneStore((state) => state.panes);
  return chatStore(
    useShallow(({ chats }) =>
      panes.map(({ chatKey }) => chatKey).filter((key) => chats.get(key)?.isBeingDeleted === false),
    ),
  );
}

/** An undone deletion brings its pane back, so until then nobody takes its place. */
export function useFreePaneCount(): number {
  const { panes, pendingPaneCount } = modelPaneStore();
  return chatStore(
    ({ chats }) => MAX_TEXT_MODELS - pendingPaneCount - panes.filter(({ chatKey }) => chats.has(chatKey)).length,
  );
}

/** A chat may be ready only after the window has closed. */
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

/** Begins anew, with one pane for each model that the service lets answer. */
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
      } finally {
        modelPaneStore.setState(({ pendingModels }) => ({
          pendingModels: pendingModels.filter((other) => other !== model),
        }));
      }
    }),
  );
  const failures = outcomes.flatMap((outcome) => (outcome.status === 'rejected' ? [outcome.reason] : []));
  const isRefusedByAll = failures.length === models.length;
  const sessionRefusal = failures.map(toHttpError).find(({ statusCode }) => isRefusedByAll && statusCode === 401);
  if (begun === currentOpening) modelPaneStore.setState({ isBeginning: false, sessionRefusal });
  if (begun !== currentOpening || !sessionRefusal) failures.forEach(toastReadableFailure);
  if (isRefusedByAll && (begun === currentOpening || modelPaneStore.getState().isOpen))
    prependToDraft(text, MULTI_MODEL_QUESTION_KEY);
  else if (isRefusedByAll) prependToDraft(text, keyBelow(chatKey));
  forgetQuestion(MULTI_MODEL_QUESTION_KEY, id);
}

export const addPane = async (model: string, folderId: number): Promise<void> => {
  await openPane(model, translate('chat:new_chat'), folderId, true).catch(toastReadableFailure);
};

function discardUnused(panes: readonly ModelPane[]): void {
  const unused = panes
    .filter(({ wasAddedEmpty }) => wasAddedEmpty)
    .flatMap(({ chatKey }) => findChat(chatKey) ?? [])
    .filter(({ key, messages, isBeingDeleted }) => messages.length === 0 && !isBeingDeleted && !readDraft(key));
  if (unused.length === 0) return;
  removeChats(unused.map(({ key }) => key));
  // An empty chat that stays on the service is no loss worth a word.
  deleteChatsRequest(unused.map(({ id }) => id)).catch(() => {});
}

/** Used chats stay in the list. */
export function closePane(chatKey: string): void {
  const { panes } = modelPaneStore.getState();
  modelPaneStore.setState({ panes: panes.filter((pane) => pane.chatKey !== chatKey) });
  discardUnused(panes.filter((pane) => pane.chatKey === chatKey));
}

/** The chat that goes on in the page's own window stays, used or not. */
export function closeAllPanes(openedKey?: string): void {
  const { panes } = modelPaneStore.getState();
  currentOpening = {};
  modelPaneStore.setState({ isOpen: false, panes: [], isBeginning: false, sessionRefusal: undefined });
  discardUnused(panes.filter(({ chatKey }) => chatKey !== openedKey));
}

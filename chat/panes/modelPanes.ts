// One question to several models: each answers in a chat of its own, and the chats stand side by side as panes.
import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { NO_ATTACHMENTS } from '~/attachments/attachments';
import { randomUuid } from '~/foundation/format/randomUuid';
import { type HttpError, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { clearComposer, fillComposer, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { createChatWith } from '../changes/chatCreation';
import { cutTitle } from '../changes/chatTitle';
import { deleteChatsRequest } from '../chatApi';
import { ROOT_FOLDER_ID } from '../chatIds';
import { FIRST_QUESTION_KEY } from '../chatKeys';
import { chatStore, findChat, removeChats } from '../chatStore';
import { keepOwnExtra } from '../drafts/keepDrafts';
import { currentChat, newChatOf } from '../openedChat';
import { forgetQuestion, keepQuestion } from '../questions/questionsUnderWay';
import { refusalInWords } from '../sending/mediaRequest';
import { type SendOptions, submit } from '../sending/submit';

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
  isBack?: boolean;
  /** Who gets the first question. */
  models: readonly string[];
  /** Those of them whose chats are being made. */
  awaited: readonly string[];
  panes: readonly ModelPane[];
  /** The chats for the first question are being made. */
  isBeginning: boolean;
  /** The session has ended: the first question waits in its field, below the way in. */
  sessionRefusal?: HttpError;
  /** Panes whose chats are being made. */
  coming: number;
}

export const modelPaneStore = create<ModelPanes>(() => ({
  isOpen: false,
  models: [],
  awaited: [],
  panes: [],
  isBeginning: false,
  coming: 0,
}));

/** With its words come back the models that they were for, in the open window. */
export const keepFirstQuestion = (): void =>
  keepOwnExtra(FIRST_QUESTION_KEY, {
    read: () => {
      const { models, awaited } = modelPaneStore.getState();
      if (awaited.length > 0) return { models: awaited };
      return models.length > 0 && readDraft(FIRST_QUESTION_KEY) ? { models } : undefined;
    },
    giveBack: (extra) => {
      // Whoever has opened the window himself has just chosen.
      if (modelPaneStore.getState().isOpen) return;
      modelPaneStore.setState({ isOpen: true, isBack: true, ...(extra as Pick<ModelPanes, 'models'>) });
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
  fillComposer(text, FIRST_QUESTION_KEY);
}

/** Called when the window has closed, because nobody sees its field any more. */
export function returnFirstQuestion(chatKey: string): void {
  const key = keyBelow(chatKey);
  const text = readDraft(FIRST_QUESTION_KEY);
  fillComposer(text, key);
  returned = { key, text, field: readDraft(key) };
  clearComposer(FIRST_QUESTION_KEY);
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
export function useFreePlaces(): number {
  const { panes, coming } = modelPaneStore();
  return chatStore(({ chats }) => MAX_TEXT_MODELS - coming - panes.filter(({ chatKey }) => chats.has(chatKey)).length);
}

/** A chat may be ready only after the window has closed. */
let visit = {};

const tell = (failure: unknown) => toastFailure(refusalInWords(toHttpError(failure)));

async function openPane(model: string, title: string, folderId: number, wasAddedEmpty: boolean) {
  const begun = visit;
  const count = (change: number) => modelPaneStore.setState(({ coming }) => ({ coming: coming + change }));
  count(1);
  try {
    const chatKey = await createChatWith(model, title, folderId);
    const pane = { chatKey, wasAddedEmpty };
    if (begun === visit) modelPaneStore.setState(({ panes }) => ({ panes: [...panes, pane] }));
    else discardUnused([pane]);
    return chatKey;
  } finally {
    count(-1);
  }
}

/** Begins anew, with one pane for each model that the service lets answer. */
export async function askModels(text: string, models: readonly string[], folderId: number): Promise<void> {
  if (!text.trim() || modelPaneStore.getState().isBeginning) return;
  modelPaneStore.setState({ panes: [], isBeginning: true, awaited: models, sessionRefusal: undefined });
  const id = randomUuid();
  keepQuestion(FIRST_QUESTION_KEY, id, { id, state: 'preparing', text });
  const begun = visit;
  const { key: chatKey } = currentChat();
  const outcomes = await Promise.allSettled(
    models.map(async (model) => {
      try {
        const chatKey = await openPane(model, cutTitle(text), folderId, false);
        void submit(chatKey, { ...sendOptionsOf(model), text, attachments: NO_ATTACHMENTS });
      } finally {
        modelPaneStore.setState(({ awaited }) => ({ awaited: awaited.filter((other) => other !== model) }));
      }
    }),
  );
  const failures = outcomes.flatMap((outcome) => (outcome.status === 'rejected' ? [outcome.reason] : []));
  const isRefusedByAll = failures.length === models.length;
  const sessionRefusal = failures.map(toHttpError).find(({ statusCode }) => isRefusedByAll && statusCode === 401);
  if (begun === visit) modelPaneStore.setState({ isBeginning: false, sessionRefusal });
  if (begun !== visit || !sessionRefusal) failures.forEach(tell);
  if (isRefusedByAll && (begun === visit || modelPaneStore.getState().isOpen)) fillComposer(text, FIRST_QUESTION_KEY);
  else if (isRefusedByAll) fillComposer(text, keyBelow(chatKey));
  forgetQuestion(FIRST_QUESTION_KEY, id);
}

export const addPane = async (model: string, folderId: number): Promise<void> => {
  await openPane(model, translate('chat:new_chat'), folderId, true).catch(tell);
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
  visit = {};
  modelPaneStore.setState({ isOpen: false, panes: [], isBeginning: false, sessionRefusal: undefined });
  discardUnused(panes.filter(({ chatKey }) => chatKey !== openedKey));
}

// One question to several models: each answers in a chat of its own, and the chats stand side by side as panes.
import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { toHttpError } from '~/foundation/http/httpError';
import { failureText } from '~/foundation/shell/failureText';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { fillComposer, readDraft } from '~/messages/composer/composerDraft';
import { NO_ATTACHMENTS } from '../attachments/attachments';
import { createChatWith, cutTitle } from '../changes/chatCreation';
import { deleteChatsRequest } from '../chatApi';
import { ROOT_FOLDER_ID } from '../chatIds';
import { FIRST_QUESTION_KEY } from '../chatKeys';
import { chatStore, findChat, removeChats } from '../chatStore';
import { refusalInWords } from '../sending/mediaRequest';
import { type SendOptions, submit } from '../sending/submit';
import type { Chat } from '../types';

export const MAX_TEXT_MODELS = 6;

interface ModelPane {
  chatId: number;
  /** Such a chat goes with its pane unless something was asked in it. */
  wasAddedEmpty: boolean;
}

interface ModelPanes {
  panes: readonly ModelPane[];
  /** The chats for the first question are being made. */
  isBeginning: boolean;
  /** Panes whose chats are being made. */
  coming: number;
}

export const modelPaneStore = create<ModelPanes>(() => ({ panes: [], isBeginning: false, coming: 0 }));

/** The same for every pane: nobody wants to be asked six times whether a link is to be read. */
export const sendOptionsOf = (model: string): SendOptions => ({ skipLinks: true, model });

/** Chats of panes, without those whose deletion can still be undone. */
export function useShownPanes(): number[] {
  const panes = modelPaneStore((state) => state.panes);
  return chatStore(
    useShallow(({ chats }) =>
      panes.map(({ chatId }) => chatId).filter((id) => chats.get(id)?.isBeingDeleted === false),
    ),
  );
}

/** An undone deletion brings its pane back, so until then nobody takes its place. */
export function useFreePlaces(): number {
  const { panes, coming } = modelPaneStore();
  return chatStore(({ chats }) => MAX_TEXT_MODELS - coming - panes.filter(({ chatId }) => chats.has(chatId)).length);
}

/** A chat may be ready only after the window has closed. */
let visit = {};

/** Several models refuse for the same reason: it is told once. */
function tellOnce(failures: readonly unknown[]): void {
  const reasons = failures.map((failure) => failureText(refusalInWords(toHttpError(failure))));
  for (const reason of new Set(reasons)) toasts.errorToast(reason);
}

async function openPane(model: string, title: string, folderId: number, wasAddedEmpty: boolean): Promise<Chat> {
  const begun = visit;
  const count = (change: number) => modelPaneStore.setState(({ coming }) => ({ coming: coming + change }));
  count(1);
  try {
    const chat = await createChatWith(model, title, folderId);
    const pane = { chatId: chat.id, wasAddedEmpty };
    if (begun === visit) modelPaneStore.setState(({ panes }) => ({ panes: [...panes, pane] }));
    else discardUnused([pane]);
    return chat;
  } finally {
    count(-1);
  }
}

/** Begins anew, with one pane for each model that the service lets answer. */
export async function askModels(text: string, models: readonly string[], folderId: number): Promise<void> {
  if (!text.trim() || modelPaneStore.getState().isBeginning) return;
  modelPaneStore.setState({ panes: [], isBeginning: true });
  const begun = visit;
  const ask = (chat: Chat) => submit(chat, { ...sendOptionsOf(chat.model), text, attachments: NO_ATTACHMENTS });
  const outcomes = await Promise.allSettled(
    models.map(async (model) => void ask(await openPane(model, cutTitle(text), folderId, false))),
  );
  if (begun === visit) modelPaneStore.setState({ isBeginning: false });
  const failures = outcomes.flatMap((outcome) => (outcome.status === 'rejected' ? [outcome.reason] : []));
  tellOnce(failures);
  if (failures.length === models.length) fillComposer(text, FIRST_QUESTION_KEY);
}

export const addPane = async (model: string, folderId: number): Promise<void> => {
  await openPane(model, translate('chat:new_chat'), folderId, true).catch((failure) => tellOnce([failure]));
};

function discardUnused(panes: readonly ModelPane[]): void {
  const isUnused = ({ chatId, wasAddedEmpty }: ModelPane) => {
    const chat = findChat({ id: chatId, folderId: ROOT_FOLDER_ID });
    return wasAddedEmpty && chat?.messages.length === 0 && !chat.isBeingDeleted && !readDraft(chat.key);
  };
  const ids = panes.filter(isUnused).map(({ chatId }) => chatId);
  if (ids.length === 0) return;
  removeChats(ids);
  // An empty chat that stays on the service is no loss worth a word.
  deleteChatsRequest(ids).catch(() => {});
}

/** Used chats stay in the list. */
export function closePane(chatId: number): void {
  const { panes } = modelPaneStore.getState();
  modelPaneStore.setState({ panes: panes.filter((pane) => pane.chatId !== chatId) });
  discardUnused(panes.filter((pane) => pane.chatId === chatId));
}

/** The chat that goes on in the page's own window stays, used or not. */
export function closeAllPanes(openedChatId?: number): void {
  const { panes } = modelPaneStore.getState();
  visit = {};
  modelPaneStore.setState({ panes: [], isBeginning: false });
  discardUnused(panes.filter(({ chatId }) => chatId !== openedChatId));
}

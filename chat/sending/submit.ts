// What happens to a message from the press of a button until its answer begins. Every text that is sent goes this way,
// whichever window it comes from. Whatever goes wrong, it ends up where it can be sent again.
import { type HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { fillComposer } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { type Attachments, describePictures, returnAttachments, returnToComposer } from '../attachments/attachments';
import { keepAttachments } from '../attachments/keptAttachments';
import { settleModel } from '../changes/changeField';
import { cutTitle, ensureChat } from '../changes/chatCreation';
import { saveChange, waitForChanges } from '../changes/saveChange';
import { ROOT_FOLDER_ID } from '../chatIds';
import { addMessage, chatStore, findChat, removeChats, removeMessage, updateChat, updateSend } from '../chatStore';
import { forgetQuestion, keepQuestion, settleQuestion, takeWords } from '../drafts/questionsUnderWay';
import { withoutDeletion } from '../editing/messageMarks';
import { defaultModel, IDLE } from '../newChat';
import { createMessage, createQuestion } from '../newMessage';
import { newChatOf } from '../openedChat';
import type { Chat, ChatPlace, SendMessageBody } from '../types';
import { fetchAnswer, findLostAnswer, receiveAnswer } from './answers';
import { markLeaving, markRefused, STORED_WITH_ANSWER } from './leftQuestions';
import { chooseLinks } from './linkQuestion';
import { loadMessages } from './loadMessages';
import { type HandOver, refusalInWords } from './mediaRequest';
import { isChatGone } from './messageApi';

export interface SendOptions {
  /** Links aren't asked about. */
  skipLinks?: boolean;
  /** Named where several models are asked the same. */
  model?: string;
  /** Without one a refusal stays where the message is. */
  handOver?: HandOver;
}

interface Draft extends SendOptions {
  text: string;
  attachments: Attachments;
}

/** Resolves when the answer is complete. */
export async function submit(place: ChatPlace, draft: Draft): Promise<void> {
  const { text, attachments } = draft;
  const entry = findChat(place);
  if (!entry) return;
  const model = entry.model || defaultModel();
  const question = createQuestion(draft, model);
  const { id } = question;
  keepQuestion(entry.key, { id, text, attached: keepAttachments(attachments) });
  updateChat(place, ({ messages }) => ({ messages: withoutDeletion(messages) }));
  addMessage(place, question);
  updateChat(place, { model, send: { ...IDLE, isAwaitingAnswer: true, asked: { id, text, attachments } } });
  const [unsaved] = await Promise.all([settleModel(place), loadMessages(place.id), waitForChanges(place.id)]);

  const chat = await findOrCreateChat(entry, question, draft);
  if (!chat) return;
  const failure = unsaved ?? (await sendQuestion(chat, question, draft, entry.id === 0));
  if (failure) await showFailure(chat, question, draft, failure);
}

/** Resolves with the reason why no answer came. */
async function sendQuestion(chat: Chat, question: ChatMessage, draft: Draft, isNew: boolean) {
  const ask = await prepareQuestion(chat, question, draft, isNew);
  // While the user was asked about links, he may have chosen another model or deleted the chat.
  const unsaved = await settleModel(chat);
  const latest = findChat(chat);
  if (unsaved || !latest) return unsaved;
  markLeaving(latest, { ...draft, id: question.id });
  return ask();
}

/** Links are asked about before anything leaves. */
async function prepareQuestion(chat: Chat, question: ChatMessage, draft: Draft, isNew: boolean) {
  if (draft.attachments.pictures.length > 0) return () => askAboutPictures(chat, question, draft, isNew);
  const body = await writeBody(chat, draft);
  return () => fetchAnswer(chat, question, body);
}

async function showFailure(chat: Chat, question: ChatMessage, draft: Draft, failure: HttpError): Promise<void> {
  // A chat that the user has deleted needs no answer.
  if (!findChat(chat)) return;
  updateSend(chat, { isAwaitingAnswer: false });
  if (isHandedOver(chat, draft, failure)) {
    removeMessage(chat, question.id);
    forgetQuestion(chat.key, question.id);
  } else if (failure.statusCode === 404 && (await isChatGone(chat.id))) {
    giveToNewChat(chat, draft);
    toastFailure(failure);
  } else {
    if (isRefusal(failure)) markRefused(chat, question.id);
    updateSend(chat, { error: refusalInWords(failure) });
    // What is left may have changed since the page began.
    if (failure.statusCode === 403) void refetchUser();
  }
}

/** What a neighbour can't take stays in the composer. */
function isHandedOver(chat: Chat, draft: Draft, failure: HttpError): boolean {
  const left = draft.handOver?.(chat, failure, draft);
  if (left) returnAttachments(chat.key, left);
  return left !== undefined;
}

/** Another window has deleted the chat that this one still shows. */
function giveToNewChat({ id, key }: Chat, { attachments }: Draft): void {
  const { key: newKey } = newChatOf(ROOT_FOLDER_ID, chatStore.getState());
  fillComposer(takeWords(key), newKey);
  returnAttachments(newKey, attachments);
  removeChats([id]);
}

function titleOf({ text, attachments: { document } }: Draft): string {
  return document?.text || text.trim() || translate('chat:new_chat');
}

async function findOrCreateChat(entry: Chat, question: ChatMessage, draft: Draft): Promise<Chat | undefined> {
  try {
    // Deleted meanwhile, a chat needs no answer.
    const chat = entry.id === 0 ? await ensureChat(entry, titleOf(draft)) : findChat(entry);
    if (!chat) return undefined;
    // What was chosen while the chat was being made counts for its first answer.
    if (entry.id === 0) await waitForChanges(chat.id);
    const latest = findChat(chat);
    const isFirst = latest?.hasLoadedMessages && latest.messages.length === 1;
    if (isFirst && !latest.assistant && !hasOwnTitle(latest)) nameChat(latest, titleOf(draft));
    return latest;
  } catch (cause) {
    const failure = toHttpError(cause);
    removeMessage(entry, question.id);
    updateSend(entry, { isAwaitingAnswer: false });
    const isGone = isHandedOver(entry, draft, failure);
    if (!isGone) returnToComposer(entry.key, draft);
    forgetQuestion(entry.key, question.id);
    if (isGone) return undefined;
    // The service in trouble is worth another try; a refusal stays on screen with the ways out of it.
    if (failure.statusCode >= 500 || !isRefusal(failure)) toasts.errorToast(translate('common:unknown_error_repeat'));
    else updateSend(entry, { error: refusalInWords(failure) });
    return undefined;
  }
}

/** Made before its first message, a chat is called "New chat" or after its prompt. Any other title was given by the user. */
const hasOwnTitle = ({ title, givenTitle, prompt }: Chat): boolean =>
  !['', givenTitle, translate('chat:new_chat'), cutTitle(prompt?.text ?? '')].includes(title);

function nameChat(chat: Chat, text: string): void {
  const title = cutTitle(text);
  if (title === chat.title) return;
  updateChat(chat, { title, givenTitle: title });
  // The chat goes on under its old name elsewhere when this fails; nothing is lost by it.
  saveChange(chat.id, { title }).catch(() => {});
}

async function writeBody(chat: Chat, { text, attachments, skipLinks, model }: Draft): Promise<SendMessageBody> {
  const fileId = attachments.document?.fileId;
  if (chat.assistant) return { text, chatId: chat.id, fileId, assistantId: chat.assistant.id };
  return {
    text: [text, attachments.document?.text].filter(Boolean).join(' '),
    chatId: chat.id,
    withPotentialQuestions: userStore.getState().user?.settings?.isPotentialQuestionsActive ?? false,
    fileId,
    promtId: chat.promptId ?? undefined,
    linksToParse: skipLinks ? undefined : await chooseLinks(chat, text),
    model,
  };
}

async function askAboutPictures(
  chat: Chat,
  question: ChatMessage,
  { text, attachments }: Draft,
  isNew: boolean,
): Promise<HttpError | undefined> {
  if (isNew) updateChat(chat, { title: translate('chat:recognize_photo') });
  let failure: HttpError | undefined;
  try {
    const answer = await describePictures(chat.id, attachments.pictures, text);
    if (!answer) throw new Error(translate('common:unknown_error_repeat'));
    settleQuestion(chat.key, question.id);
    receiveAnswer(chat, createMessage({ text: answer, isAssistant: true, chatModel: chat.model }));
  } catch (cause) {
    failure = toHttpError(cause);
    if (!isRefusal(failure) && (await findLostAnswer(chat, question.id, STORED_WITH_ANSWER))) failure = undefined;
  }
  if (isNew && !failure) nameChat(chat, findChat(chat)?.messages.at(-1)?.text ?? '');
  updateSend(chat, { isAwaitingAnswer: false });
  return failure;
}

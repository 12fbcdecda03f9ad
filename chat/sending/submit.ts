// What happens to a message from the press of a button until its answer begins. Every text that is sent goes this way,
// whichever window it comes from. Whatever goes wrong, it ends up where it can be sent again.

import { type Attachments, returnToComposer } from '~/attachments/attachments';
import { type HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { editKeyOf } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { settleModel } from '../changes/changeField';
import { ensureChat } from '../changes/chatCreation';
import { hasOwnTitle, nameChat } from '../changes/chatTitle';
import { waitForChanges } from '../changes/saveChange';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from '../chatIds';
import { addMessage, bringForward, findChat, removeMessage, updateChat } from '../chatStore';
import { hasRoomForDraft } from '../drafts/wholeDraft';
import { withoutDeletion } from '../editing/messageMarks';
import { giveToNewChat, giveToNextChat } from '../goneChats';
import { defaultModel } from '../newChat';
import { createQuestion } from '../newMessage';
import { newChatOf } from '../openedChat';
import { beginAnother } from '../openNewChat';
import { answerTo, beginQuestion, moveQuestion, sendOff, takeBack } from '../questions/moveQuestion';
import { isHeldBack } from '../questions/questionsUnderWay';
import type { Chat, SendMessageBody } from '../types';
import { fetchAnswer, fetchSight } from './answers';
import { askForNotices } from './backgroundNotice';
import { chooseLinks } from './linkQuestion';
import { type HandOver, refusalInWords } from './mediaRequest';
import { isChatGone } from './messageApi';
import { closeUnlessAnswered } from './openQuestions';
import { mayBeNoticed } from './receiveAnswer';
import { loadMessages } from './storedMessages';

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
export async function submit(key: string, draft: Draft): Promise<void> {
  const { text, attachments } = draft;
  const entry = findChat(key);
  if (!entry) return;
  const isNew = entry.id === NEW_CHAT_ID;
  const model = entry.model || defaultModel();
  const question = createQuestion(draft, model);
  beginQuestion(key, { id: question.id, text, attachments });
  updateChat(key, ({ messages }) => ({ model, messages: withoutDeletion(messages) }));
  addMessage(key, question);
  if (!isNew) bringForward(key);
  if (mayBeNoticed(findChat(key) ?? entry, attachments.pictures.length > 0)) askForNotices();
  const [unsaved] = await Promise.all([settleModel(key), loadMessages(key), waitForChanges(key)]);

  const chat = await findOrCreateChat(entry, question, draft);
  if (!chat) return;
  const failure = unsaved ?? (await sendQuestion(chat, question, draft, isNew));
  if (failure) await showFailure(chat, question, draft, failure);
}

/** Resolves with the reason why no answer came. */
async function sendQuestion(chat: Chat, question: ChatMessage, draft: Draft, isNew: boolean) {
  const { pictures } = draft.attachments;
  // Links are asked about before anything leaves.
  const body = pictures.length === 0 && (await writeBody(chat, draft));
  // While the user was asked about links, he may have chosen another model or deleted the chat.
  const unsaved = await settleModel(chat.key);
  const present = findChat(chat.key);
  if (unsaved || !present) return unsaved;
  sendOff(present, question.id);
  if (body) return fetchAnswer(present, question, body);

  if (isNew) updateChat(chat.key, { title: translate('chat:recognize_photo') });
  const refusal = await fetchSight(chat, question, pictures, draft.text);
  const answer = answerTo(chat.key, question.id);
  if (isNew && answer) nameChat(chat, answer.text);
  return refusal;
}

async function showFailure(chat: Chat, question: ChatMessage, draft: Draft, failure: HttpError): Promise<void> {
  const { id, key } = chat;
  // A chat that the user has deleted needs no answer.
  if (!findChat(key)) return;
  if (await tryHandOver(key, question, draft, failure)) return;
  if (failure.statusCode === 404 && (await isChatGone(id))) {
    await giveToNextChat(chat);
    toastFailure(failure);
  } else {
    await closeUnlessAnswered(key, question.id, failure);
    const { send, messages = [] } = findChat(key) ?? {};
    // Whoever has asked on can't repeat it where it stands. Half an answer would stand there alone.
    const isLeft = send?.asked?.id !== question.id && isHeldBack(key, question.id) && !answerTo(key, question.id);
    // It may have been asked again in the same words, and goes or stays with an edit further up.
    const isInUse = messages.some((other) =>
      other.id === question.id ? other.isMarkedToDelete : other.text === question.text,
    );
    if (isLeft && !isInUse && hasRoomForDraft(editKeyOf(question))) takeBack(key, { ...draft, id: question.id });
    // What is left may have changed since the page began.
    if (failure.statusCode === 403) void refetchUser();
  }
}

/** What a neighbour can't take stays in the composer. */
async function tryHandOver(key: string, { id }: ChatMessage, draft: Draft, failure: HttpError): Promise<boolean> {
  const left = await draft.handOver?.(key, failure, draft);
  if (!left) return false;
  takeBack(key, { id, text: '', attachments: left });
  return true;
}

function titleOf({ text, attachments: { document } }: Draft): string {
  return document?.text || text.trim() || translate('chat:new_chat');
}

async function findOrCreateChat(entry: Chat, question: ChatMessage, draft: Draft): Promise<Chat | undefined> {
  const { key } = entry;
  try {
    await ensureChat(entry, titleOf(draft));
    // What was chosen while the chat was being made counts for its first answer.
    await waitForChanges(key);
    // Deleted meanwhile, a chat needs no answer.
    const chat = findChat(key);
    const isFirst = chat?.hasLoadedMessages && chat.messages.length === 1;
    if (isFirst && !chat.assistant && !hasOwnTitle(chat)) nameChat(chat, titleOf(draft));
    return chat;
  } catch (cause) {
    const failure = toHttpError(cause);
    if (await tryHandOver(key, question, draft, failure)) return undefined;
    removeMessage(key, question.id);
    // It goes with its folder when that is deleted meanwhile, and can't be opened any more once the next has been begun.
    const { key: nextKey } = newChatOf(entry.folderId);
    const isThere = nextKey === key;
    // Another window or device has deleted it: nobody can begin a chat there any more.
    const isFolderGone = isThere && failure.statusCode === 404 && entry.folderId !== ROOT_FOLDER_ID;
    if (isFolderGone) {
      giveToNewChat(entry);
      beginAnother(entry.folderId);
    } else if (isThere) returnToComposer(key, draft);
    else giveToNewChat(entry, nextKey);
    // The service in trouble is worth another try; a refusal stays on screen with the ways out of it.
    const isTrouble = failure.statusCode >= 500 || !isRefusal(failure) || !isThere;
    moveQuestion(key, question.id, 'settled', isTrouble || isFolderGone ? null : refusalInWords(failure));
    if (isFolderGone) toastFailure(failure);
    else if (isTrouble) toasts.errorToast(translate('common:unknown_error_repeat'));
    return undefined;
  }
}

async function writeBody(chat: Chat, { text, attachments, skipLinks, model }: Draft): Promise<SendMessageBody> {
  const fileId = attachments.document?.fileId;
  if (chat.assistant) return { text, chatId: chat.id, fileId, assistantId: chat.assistant.id };
  return {
    text: [text, attachments.document?.text].filter(Boolean).join(' '),
    chatId: chat.id,
    withPotentialQuestions: userStore.getState().user?.settings?.isPotentialQuestionsActive ?? undefined,
    fileId,
    promtId: chat.promptId ?? undefined,
    linksToParse: skipLinks ? undefined : await chooseLinks(chat, text),
    model,
  };
}

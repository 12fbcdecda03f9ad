// Sends questions: creates the chat if necessary, sends the question, waits for the answer and handles failures. Every
// text that is sent to a chat goes through `submitQuestion`. If a step fails, the text ends up where the user can send
// it again.

import { clearRefusal, mergeIntoDraft } from '~/attachments/attachments';
import { getAnswersCount } from '~/foundation/api/userApi';
import { sleep } from '~/foundation/format/sleep';
import { type HttpError, isRefusal, isTransient, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { editDraftKeyOf } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { ensureModelSaved } from '../changes/changeField';
import { ensureChat } from '../changes/chatCreation';
import { hasUserTitle, setAutomaticTitle } from '../changes/chatTitle';
import { removePromptIfDeleted } from '../changes/deletedPrompts';
import { waitForChanges } from '../changes/saveChange';
import { NEW_CHAT_ID, ROOT_FOLDER_ID } from '../chatIds';
import { addMessage, findChat, moveChatToTop, removeMessage, updateChat } from '../chatStore';
import { hasRoomForDraft } from '../drafts/wholeDraft';
import { createNoAnswerError, isChatGone } from '../messageApi';
import { withoutDeletionMarks } from '../messageMarks';
import { defaultModel } from '../newChat';
import { createQuestion, withDocumentText } from '../newMessage';
import { newChatOf } from '../openedChat';
import { replaceNewChat } from '../openNewChat';
import { MAX_CHECK_MS } from '../questions/questionStates';
import { belongsInComposer } from '../questions/questionsUnderWay';
import type { Chat, QuestionWithAttachments, SendMessageBody } from '../types';
import { fetchAnswer, fetchPhotoAnswer } from './answers';
import { STATE_CHECK_INTERVAL_MS } from './answerTimeout';
import { requestNotificationPermission } from './backgroundNotice';
import { removeChatAndMoveDraft, replaceGoneChat } from './goneChats';
import { askToReadLinks } from './linkQuestion';
import { type HandOver, toReadableFailure } from './mediaRequest';
import { closeUnlessAnswered } from './openQuestions';
import { isNotificationExpected } from './receiveAnswer';
import {
  beginQuestion,
  findAnswer,
  markQuestionSent,
  returnQuestionToComposer,
  setQuestionState,
} from './setQuestionState';
import { loadMessages } from './storedMessages';

/** Options for sending a question in a chat. */
export interface QuestionOptions {
  /** If true, the service reads no linked pages, and the user isn't asked about them. */
  skipLinks?: boolean;
  /** The model that must answer. Only set in panes, where several models answer side by side. */
  model?: string;
  /**
   * The service refuses a chat question that asks for a picture or film. Then this function moves the question to the
   * page's tab for pictures or films. Without this function, the chat shows an error.
   */
  handOver?: HandOver;
}

type Draft = QuestionOptions & Omit<QuestionWithAttachments, 'id'>;

/**
 * Sends a question. Resolves when the answer is complete, or when a failure has been handled. After a lost connection,
 * this can take until the user asks the next question, because the failed one may then return to the composer.
 */
export async function submitQuestion(key: string, draft: Draft): Promise<void> {
  const { text, attachments, halfAnswer } = draft;
  const entry = findChat(key);
  if (!entry) return;
  const isNew = entry.id === NEW_CHAT_ID;
  const model = entry.model || defaultModel();
  const question = createQuestion(draft, model);
  clearRefusal(key);
  beginQuestion(key, { id: question.id, text, attachments, halfAnswer });
  updateChat(key, ({ messages }) => ({ model, messages: withoutDeletionMarks(messages) }));
  addMessage(key, question);
  if (!isNew) moveChatToTop(key);
  const hasPhotos = attachments.pictures.length > 0;
  if (isNotificationExpected(findChat(key) ?? entry, question.id, hasPhotos)) requestNotificationPermission();
  const [unsaved, isUnreachable] = await Promise.all([
    ensureModelSaved(key),
    checkServiceUnreachable(key),
    waitForChanges(key),
  ]);

  const chat = await findOrCreateChat(entry, question, draft);
  if (!chat) return;
  const failure = unsaved ?? (isUnreachable ? createNoAnswerError() : await sendQuestion(chat, question, draft, isNew));
  if (failure) await showFailure(chat, question, draft, failure);
}

/**
 * Loads the chat's earlier messages if the page lacks them. Resolves with true if the service can't be reached. Then the
 * question must not be sent: if its request failed, too, an old question with the same text could later be taken for
 * this one.
 */
async function checkServiceUnreachable(key: string): Promise<boolean> {
  const failure = await loadMessages(key);
  // Neither `navigator.onLine` nor this failure is reliable: the messages of a long chat may fail to load although the
  // service can answer. So a small request decides.
  if (failure ? !isTransient(failure) : navigator.onLine !== false) return false;
  const check = getAnswersCount().then(() => undefined, toHttpError);
  const cause = await Promise.race([check, sleep(MAX_CHECK_MS).then(createNoAnswerError)]);
  return cause !== undefined && isTransient(cause);
}

/**
 * Asks the user whether the service should read linked pages, sends the question and waits for its answer. Resolves
 * with the failure if no complete answer came, unless the user has deleted the chat.
 */
async function sendQuestion(chat: Chat, question: ChatMessage, draft: Draft, isNew: boolean) {
  const { pictures } = draft.attachments;
  // `writeBody` may ask the user about links. That must happen before anything is sent.
  const body = pictures.length === 0 && (await writeBody(chat, draft));
  // While `writeBody` waited for the user, they may have chosen another model or deleted the chat.
  const unsaved = await ensureModelSaved(chat.key);
  const present = findChat(chat.key);
  if (unsaved || !present) return unsaved;
  markQuestionSent(present, question.id);
  if (body) return fetchAnswer(present, question, body);

  // This title stays until the answer arrives. See `nameAfterPhotoAnswer`.
  if (isNew) updateChat(chat.key, { title: translate('chat:recognize_photo') });
  return fetchPhotoAnswer(chat, question, pictures, draft.text);
}

async function showFailure(chat: Chat, question: ChatMessage, draft: Draft, failure: HttpError): Promise<void> {
  const { id, key } = chat;
  // The user has deleted the chat, so there is no place for an error.
  if (!findChat(key)) return;
  if (await tryHandOver(key, question, draft, failure)) return;
  if (failure.statusCode === 404 && (await isChatGone(id))) {
    await replaceGoneChat(chat);
    toastFailure(failure);
  } else {
    await closeUnlessAnswered(key, question.id, failure);
    // If the service hasn't taken the repeated question, the incomplete answer returns, because it is all that the user
    // has. It is now only on this page.
    if (draft.halfAnswer?.text && belongsInComposer(key, question.id))
      addMessage(key, { ...draft.halfAnswer, messageId: undefined, after: undefined }, question.id);
    // The plan or the number of answers that are left may have changed since the page loaded.
    if (failure.statusCode === 403) void refetchUser();
    // Without a connection, the user may ask several questions. They all stay in the chat until the connection and the
    // chat's earlier messages are back. Only then do those return to the composer that the user can't repeat. The latest
    // question can be repeated, so it stays until the user asks another one.
    const isLatest = () => findChat(key)?.send.question?.id === question.id;
    const isWaiting = () => navigator.onLine === false || findChat(key)?.hasLoadedMessages === false || isLatest();
    while (!failure.isAnswered && belongsInComposer(key, question.id) && isWaiting())
      await sleep(STATE_CHECK_INTERVAL_MS);
    const { messages = [] } = findChat(key) ?? {};
    // The user can repeat only the latest question of a chat. So if they have asked another question since, the failed
    // question returns to the composer. A question with an incomplete answer stays in the chat, because the answer must
    // not stand there alone.
    const canLeaveChat = !isLatest() && belongsInComposer(key, question.id) && !findAnswer(key, question.id);
    // If the user has sent the same text again since, if the chat contains it unsent, or if the user is about to delete
    // the question, for example by editing an earlier one, they don't need it in the composer. Then the question stays
    // in the chat.
    const place = messages.findIndex(({ id }) => id === question.id);
    const isInUse = messages.some((other, index) =>
      index === place
        ? other.isMarkedToDelete
        : other.text === question.text && (index > place || belongsInComposer(key, other.id)),
    );
    if (canLeaveChat && !isInUse && hasRoomForDraft(editDraftKeyOf(question)))
      returnQuestionToComposer(key, { ...draft, id: question.id });
  }
}

/**
 * Hands a refused question over to the tab for pictures or films, and returns whether a tab has taken it. Attachments
 * that the tab can't take return to the composer.
 */
async function tryHandOver(key: string, { id }: ChatMessage, draft: Draft, failure: HttpError): Promise<boolean> {
  const left = await draft.handOver?.(key, failure, draft);
  if (!left) return false;
  returnQuestionToComposer(key, { id, text: '', attachments: left });
  return true;
}

function titleOf({ text, attachments: { document } }: Draft): string {
  return document?.text || (text.trim() ? text : translate('chat:new_chat'));
}

async function findOrCreateChat(entry: Chat, question: ChatMessage, draft: Draft): Promise<Chat | undefined> {
  const { key } = entry;
  try {
    await ensureChat(entry, titleOf(draft));
    // Settings that were changed while the service created the chat must be saved before the question is sent, because
    // they must hold for the first answer.
    await waitForChanges(key);
    // Undefined if the user has deleted the chat meanwhile. Then nothing is sent.
    const chat = findChat(key);
    const isFirst = chat?.hasLoadedMessages && chat.messages.length === 1;
    const givesTitle = isFirst && !chat.assistant && draft.attachments.pictures.length === 0;
    if (givesTitle && !hasUserTitle(chat)) setAutomaticTitle(chat, titleOf(draft));
    return chat;
  } catch (cause) {
    const failure = toHttpError(cause);
    if (await tryHandOver(key, question, draft, failure)) return undefined;
    const isNotFound = failure.statusCode === 404;
    // If the prompt was deleted, the user can now send the question again, without the prompt.
    const isPromptGone = isNotFound && (await removePromptIfDeleted(entry.promptId));
    removeMessage(key, question.id);
    // The chat couldn't be created. The user can't open it any more if they have begun another new chat, or if its
    // folder was deleted. Then the question moves to the composer of that other new chat, or of the new chat outside of
    // folders.
    const { key: nextKey } = newChatOf(entry.folderId);
    const isThere = nextKey === key;
    // In a folder, the status 404 means that another browser tab or device has deleted the folder or its prompt. If the
    // folder is gone, no chat can be created there any more.
    const isFolderGone = isThere && isNotFound && !isPromptGone && entry.folderId !== ROOT_FOLDER_ID;
    if (isFolderGone) {
      removeChatAndMoveDraft(entry);
      replaceNewChat(entry.folderId);
    } else if (isThere) mergeIntoDraft(key, draft);
    else removeChatAndMoveDraft(entry, nextKey);
    // After a fault of the service or a lost response, the user can simply try again, so a toast is enough. If the
    // service has refused the question, the error stays in the chat, because it offers ways out, such as another plan.
    const isTrouble = failure.statusCode >= 500 || !isRefusal(failure) || !isThere;
    setQuestionState(key, question.id, 'settled', isTrouble || isFolderGone ? null : toReadableFailure(failure));
    if (isFolderGone) toastFailure(failure);
    else if (isTrouble) toasts.errorToast(translate('common:unknown_error_repeat'));
    return undefined;
  }
}

async function writeBody(chat: Chat, { text, attachments, skipLinks, model }: Draft): Promise<SendMessageBody> {
  const fileId = attachments.document?.fileId;
  if (chat.assistant) return { text, chatId: chat.id, fileId, assistantId: chat.assistant.id };
  return {
    text: withDocumentText(text, attachments.document),
    chatId: chat.id,
    withPotentialQuestions: userStore.getState().user?.settings?.isPotentialQuestionsActive ?? undefined,
    fileId,
    promtId: chat.promptId ?? undefined,
    linksToParse: skipLinks ? undefined : await askToReadLinks(chat, text),
    model,
  };
}

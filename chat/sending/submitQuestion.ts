// Sends questions: creates the chat if necessary, sends the question and waits for the answer. Every text that is sent
// to a chat goes through `submitQuestion`. If a step fails, `failedQuestion.ts` decides what becomes of the question.

import { clearRefusal } from '~/attachments/attachments';
import { getAnswersCount } from '~/foundation/api/userApi';
import { sleep } from '~/foundation/format/sleep';
import { isTransient, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { userStore } from '~/foundation/shell/user';
import type { ChatMessage } from '~/messages/types';
import { ensureModelSaved } from '../changes/changeField';
import { ensureChat } from '../changes/chatCreation';
import { hasUserTitle, setAutomaticTitle } from '../changes/chatTitle';
import { waitForChanges } from '../changes/saveChange';
import { NEW_CHAT_ID } from '../chatIds';
import { addMessage, findChat, moveChatToTop, updateChat } from '../chatStore';
import { createNoAnswerError } from '../messageApi';
import { withoutDeletionMarks } from '../messageMarks';
import { defaultModel } from '../newChat';
import { createQuestion, withDocumentText } from '../newMessage';
import { MAX_CHECK_MS } from '../questions/questionStates';
import type { Chat, QuestionWithAttachments, SendMessageBody } from '../types';
import { fetchAnswer, fetchPhotoAnswer } from './answers';
import { requestNotificationPermission } from './backgroundNotice';
import { handleFailedCreation, showFailure } from './failedQuestion';
import { askToReadLinks } from './linkQuestion';
import type { HandOver } from './mediaRequest';
import { isNotificationExpected } from './receiveAnswer';
import { beginQuestion, markQuestionSent } from './setQuestionState';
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
    checkServiceUnreachable(key, hasPhotos),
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
async function checkServiceUnreachable(key: string, hasPhotos: boolean): Promise<boolean> {
  const load = loadMessages(key);
  // On a bad line, a single request can hang for minutes. Only photos wait for it: the service stores them together with
  // their answer, so until then, the chat's last photos could be taken for them.
  const failure = await (hasPhotos ? load : Promise.race([load, sleep(MAX_CHECK_MS).then(createNoAnswerError)]));
  // Neither `navigator.onLine` nor this failure is reliable: the messages of a long chat may fail to load although the
  // service can answer. So a small request decides.
  if (failure ? !isTransient(failure) : navigator.onLine !== false) return false;
  const check = getAnswersCount().then(() => undefined, toHttpError);
  // The messages may still arrive first.
  const arrival = failure ? load.then((lateFailure) => lateFailure && check) : check;
  const cause = await Promise.race([check, arrival, sleep(MAX_CHECK_MS).then(createNoAnswerError)]);
  // Shows the question, although the earlier messages may still be loading.
  updateChat(key, { isLoadingMessages: false });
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
    await handleFailedCreation(entry, question, draft, toHttpError(cause));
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

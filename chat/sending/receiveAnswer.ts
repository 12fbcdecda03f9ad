// Handles an answer that has arrived, by a response or by polling: model, notification, unread mark and service id.
import { sleep } from '~/foundation/format/sleep';
import { translate } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import type { ChatMessage } from '~/messages/types';
import { NEW_CHAT_ID } from '../chatIds';
import { addMessage, chatStore, countChats, findChat, moveChatToTop, updateChat, updateMessage } from '../chatStore';
import { createMessage } from '../newMessage';
import { hasStreamedAnswers } from '../questions/answerKinds';
import { findOpenQuestion, findQuestion, forgetAnsweredQuestion } from '../questions/questionsUnderWay';
import { matchStoredMessages } from '../questions/sameMessage';
import type { Chat, ChatAnswer } from '../types';
import { notifyAnswerInBackground } from './backgroundNotice';
import { findAnswer, setQuestionState } from './setQuestionState';
import { fetchAndMergeMessages } from './storedMessages';

/**
 * The service stores an answer only shortly after the answer's end. So the client waits this long before it fetches the
 * answer's id.
 */
const ANSWER_STORED_MS = 500;
/**
 * The pause before the client fetches the id once more, if the first response didn't contain it. After this pause, the
 * service has surely stored the answer.
 */
const SURELY_STORED_MS = 2500;
/**
 * Users get notifications about answers only if, when they sent the question, the chat had more messages than this, or
 * the chat list more entries.
 */
const BEGINNER_COUNT = 2;

/** Returns false for new users, so that notifications don't disturb them. */
function isNotificationUseful({ id, messages }: Chat, questionId: string): boolean {
  const countBefore = messages.findIndex((message) => message.id === questionId);
  // The new chat was an entry of the list, too. If the user has asked this question there, it is an ordinary chat now.
  const wasNewChat = countBefore === 0 && id !== NEW_CHAT_ID;
  const entryCount = countChats(chatStore.getState()) + (wasNewChat ? 0 : 1);
  return countBefore > BEGINNER_COUNT || entryCount > BEGINNER_COUNT;
}

/**
 * Returns whether a notification will tell the user about the answer. Streamed answers come without one. Answers about
 * photos are never streamed.
 */
export const isNotificationExpected = (chat: Chat, questionId: string, hasPhotos: boolean): boolean =>
  isNotificationUseful(chat, questionId) && (hasPhotos || !hasStreamedAnswers(chat));

/**
 * Changes the chat to the model that answers, if the service has chosen another one than `askedModel`. If the user has
 * chosen a model meanwhile, that one stays.
 */
export const takeOverModel = (key: string, askedModel?: string, model?: string): void =>
  updateChat(key, (chat) => (model && chat.model === askedModel ? { model } : {}));

/** Adds an answer to its chat, and changes the chat to the answer's model. See `takeOverModel`. */
export function addAnswer(key: string, questionId: string, answer: ChatMessage, askedModel?: string): void {
  addMessage(key, answer, questionId);
  takeOverModel(key, askedModel, answer.chatModel);
  moveChatToTop(key);
}

/**
 * Adds a complete answer below its question. If the page has already loaded the same answer with the chat's stored
 * messages, perhaps below another question, the chat still shows it only once.
 */
export function receiveAnswer(key: string, questionId: string, received: ChatAnswer): void {
  if (!findOpenQuestion(key, questionId)) return;
  const { answer: text, chatModel, potentialQuestions: buttons } = received;
  const question = findChat(key)?.messages.find(({ id }) => id === questionId);
  const answer = createMessage({ text, isAssistant: true, chatModel, buttons, heard: text });
  addAnswer(key, questionId, answer, question?.chatModel);
  updateChat(key, ({ messages }) => ({ messages: matchStoredMessages(messages) }));
  markAnsweredAndNotify(key, questionId);
}

/**
 * Marks a question as answered. Notifies the user if they look at another window or browser tab, but not a new user.
 * `setQuestionState` announces the answer for screen readers.
 */
export function markAnsweredAndNotify(key: string, questionId: string): void {
  const chat = findChat(key);
  const answer = findAnswer(key, questionId);
  if (!chat || !answer) return;
  moveChatToTop(key);
  setQuestionState(key, questionId, 'answered');
  if (isNotificationUseful(chat, questionId)) {
    notifyAnswerInBackground(translate('chat:notification_message'), answer.text);
  }
  finishAnswer(key, questionId);
}

/** Marks the chat as unread and fetches the answer's service id. Called when the answer no longer grows. */
export function finishAnswer(key: string, questionId: string): void {
  // If the chat is on screen, its component removes the mark before the browser paints it.
  updateChat(key, { hasUnreadMessage: true });
  if (findChat(key)?.assistant) refetchUser();
  void learnAnswerId(key, questionId);
}

async function learnAnswerId(key: string, questionId: string): Promise<void> {
  const isWhole = () => findQuestion(key, questionId)?.state === 'answered';
  for (const wait of [ANSWER_STORED_MS, SURELY_STORED_MS]) {
    await sleep(wait);
    // The client recognises the stored answer by its text, which is in `heard`. But the service may have stored a
    // different text. So `heard` is removed for the second attempt, which recognises the answer by the question above
    // it.
    const received = findAnswer(key, questionId);
    if (received && wait === SURELY_STORED_MS && isWhole()) updateMessage(key, received.id, { heard: undefined });
    // A failure does no harm: the answer can be read without its id, and the next action on the chat fetches the id.
    await fetchAndMergeMessages(key).catch(() => {});
    const answer = findAnswer(key, questionId);
    if (!answer || answer.messageId !== undefined) break;
  }
  if (isWhole()) forgetAnsweredQuestion(key, questionId, findAnswer(key, questionId)?.messageId);
}

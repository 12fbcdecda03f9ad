// What an answer brings with it, whichever way it was found.
import { sleep } from '~/foundation/format/sleep';
import { translate } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import type { ChatMessage } from '~/messages/types';
import { addMessage, chatStore, countChats, findChat, moveChatToTop, updateChat, updateMessage } from '../chatStore';
import { createMessage } from '../newMessage';
import { hasStreamedAnswers } from '../questions/answerKinds';
import { findOpenQuestion, findQuestion, forgetAnsweredQuestion } from '../questions/questionsUnderWay';
import { matchStoredMessages } from '../questions/sameMessage';
import { findAnswer, setQuestionState } from '../questions/setQuestionState';
import type { Chat, ChatAnswer } from '../types';
import { notifyAnswerInBackground } from './backgroundNotice';
import { fetchAndMergeMessages } from './storedMessages';

/** The service stores an answer shortly after its last word. */
const ANSWER_STORED_MS = 500;
const SURELY_STORED_MS = 2500;
/** From here on a user has enough to look at to miss an answer. */
const FEW = 2;

/** Whoever has only begun isn't disturbed. */
const isNotificationUseful = (messageCount: number): boolean =>
  messageCount > FEW || countChats(chatStore.getState()) > FEW;

/** A streamed answer comes without a notice; what is said about photos isn't streamed. */
export const isNotificationExpected = (chat: Chat, hasPhotos: boolean): boolean =>
  isNotificationUseful(chat.messages.length) && (hasPhotos || !hasStreamedAnswers(chat));

/** The service may have let another model answer; the user may have chosen another, too, and then his choice holds. */
export function addAnswer(key: string, questionId: string, answer: ChatMessage, askedModel?: string): void {
  addMessage(key, answer, questionId);
  const isAsAsked = findChat(key)?.model === askedModel;
  moveChatToTop(key, isAsAsked && answer.chatModel ? { model: answer.chatModel } : {});
}

/** Puts a whole answer where it belongs. What the service has stored of it may stand here already, below another question. */
export function receiveAnswer(key: string, questionId: string, received: ChatAnswer): void {
  if (!findOpenQuestion(key, questionId)) return;
  const { answer: text, chatModel, potentialQuestions: buttons } = received;
  const question = findChat(key)?.messages.find(({ id }) => id === questionId);
  const answer = createMessage({ text, isAssistant: true, chatModel, buttons, heard: text });
  addAnswer(key, questionId, answer, question?.chatModel);
  updateChat(key, ({ messages }) => ({ messages: matchStoredMessages(messages) }));
  markAnsweredAndNotify(key, questionId);
}

/** Tells a user who looks elsewhere. A screen reader hears it from `moveQuestion`. */
export function markAnsweredAndNotify(key: string, questionId: string): void {
  const chat = findChat(key);
  const answer = findAnswer(key, questionId);
  if (!chat || !answer) return;
  moveChatToTop(key);
  setQuestionState(key, questionId, 'answered');
  if (isNotificationUseful(chat.messages.length - 1)) {
    notifyAnswerInBackground(translate('chat:notification_message'), answer.text);
  }
  finishAnswer(key, questionId);
}

/** What remains to be done once no more of an answer comes. */
export function finishAnswer(key: string, questionId: string): void {
  // The window that shows the chat takes the mark away before anyone sees it.
  updateChat(key, { hasUnreadMessage: true });
  if (findChat(key)?.assistant) refetchUser();
  void learnAnswerId(key, questionId);
}

async function learnAnswerId(key: string, questionId: string): Promise<void> {
  const isWhole = () => findQuestion(key, questionId)?.state === 'answered';
  for (const wait of [ANSWER_STORED_MS, SURELY_STORED_MS]) {
    await sleep(wait);
    // By then the service has it, in whatever words.
    const received = findAnswer(key, questionId);
    if (received && wait === SURELY_STORED_MS && isWhole()) updateMessage(key, received.id, { heard: undefined });
    // Without its id an answer can still be read, and the next action on the chat asks for it again.
    await fetchAndMergeMessages(key).catch(() => {});
    const answer = findAnswer(key, questionId);
    if (!answer || answer.messageId !== undefined) break;
  }
  if (isWhole()) forgetAnsweredQuestion(key, questionId, findAnswer(key, questionId)?.messageId);
}

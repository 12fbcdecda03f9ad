// A question that is on its way has no id at the service yet. Should its page go before the answer comes, the next one
// knows it by its words, and by how many questions in the same words there were before.
import { HttpError } from '~/foundation/http/httpError';
import type { ChatMessage } from '~/messages/types';
import { NO_ATTACHMENTS, returnToComposer } from '../attachments/attachments';
import { findAttachments } from '../attachments/keptAttachments';
import { addMessage, chatStore, findChat, removeMessage, updateSend } from '../chatStore';
import {
  forgetQuestion,
  keepQuestion,
  type QuestionUnderWay,
  questionsUnderWay,
  takeReturned,
  underWayStore,
} from '../drafts/questionsUnderWay';
import { IDLE } from '../newChat';
import { createQuestion } from '../newMessage';
import type { Asked, Chat } from '../types';
import { findLostAnswer, looksFor } from './answers';
import { loadMessages } from './loadMessages';
import { bare } from './messageIds';

/** The text of a document may follow the question's own. */
function questionsLike(messages: readonly ChatMessage[], { text, attachments }: Omit<Asked, 'id'>): ChatMessage[] {
  const forms = [text, text + (attachments.document?.text ?? '')].map(bare);
  return messages.filter((message) => !message.isAssistant && forms.includes(bare(message.text)));
}

/** From here on the service may have it. */
export function markLeaving({ key, messages }: Chat, asked: Asked): void {
  const underWay = questionsUnderWay(key);
  const question = underWay.find(({ id }) => id === asked.id);
  if (!question) return;
  const isOnItsWay = (message: ChatMessage) => underWay.some(({ id }) => id === message.id);
  const alike = questionsLike(messages, asked).filter((message) => !isOnItsWay(message)).length;
  keepQuestion(key, { ...question, alike, sentAt: Date.now() });
}

/** The service doesn't have it, nor will it. */
export function markRefused({ key }: Chat, questionId: string): void {
  const question = questionsUnderWay(key).find(({ id }) => id === questionId);
  if (question) keepQuestion(key, { ...question, alike: undefined });
}

/** For a chat that is opened. */
export async function loadConversation(key: string): Promise<void> {
  await loadMessages(key);
  const chat = findChat(key);
  if (chat) void settleLeft(chat);
}

// Those of a window that is gone may come when the messages are there already.
underWayStore.subscribe((questions) => {
  for (const chat of chatStore.getState().chats.values()) if (questions[chat.key]) void settleLeft(chat);
});

/** What an earlier page sent has arrived, and its answer is waited for, or it goes back into the composer. */
async function settleLeft(chat: Chat): Promise<void> {
  if (!chat.hasLoadedMessages) return;
  // Each goes above the ones before.
  for (const question of takeReturned(chat.key).reverse()) await settle(chat, question);
}

async function settle(chat: Chat, question: QuestionUnderWay): Promise<void> {
  const { key } = chat;
  const { id, text, attached, alike, sentAt = Date.now() } = question;
  const asked = { text, attachments: (attached && (await findAttachments(attached))) ?? NO_ATTACHMENTS };
  if (alike === undefined) {
    // First there, then no longer here: at no moment is it nowhere.
    returnToComposer(key, asked);
    return forgetQuestion(key, id);
  }
  forgetQuestion(key, id);

  const messages = findChat(key)?.messages ?? [];
  const arrived = questionsLike(messages, asked)[alike];
  if (arrived && arrived !== messages.at(-1)) return;
  const message = arrived ?? createQuestion(asked, chat.model);
  if (!arrived) addMessage(key, message);
  keepQuestion(key, { ...question, id: message.id });
  // The device's clock may have been set back meanwhile.
  void awaitAnswer(chat, message, asked, Math.min(sentAt, Date.now()));
}

/** The service keeps a question about a photo together with its answer: until that comes nothing is seen of it. */
export const STORED_WITH_ANSWER = { unknownMs: Number.POSITIVE_INFINITY };
/** Any other may have left a moment before its page did. */
const STORED_SOON = { unknownMs: 10_000 };

/** It may be paid for, so nobody is to ask again before it is clear that nothing comes of it. */
async function awaitAnswer(chat: Chat, { id }: ChatMessage, asked: Omit<Asked, 'id'>, since: number): Promise<void> {
  const { key } = chat;
  updateSend(key, { ...IDLE, isAwaitingAnswer: true, asked: { ...asked, id } });
  const patience = asked.attachments.pictures.length > 0 ? STORED_WITH_ANSWER : STORED_SOON;
  const isAnswered = await findLostAnswer(chat, id, { times: looksFor(chat), since, ...patience });
  const isStored = findChat(key)?.messages.some((message) => message.id === id && message.messageId !== undefined);
  if (isAnswered || isStored) {
    updateSend(key, { isAwaitingAnswer: false, error: isAnswered ? null : new HttpError(500, undefined, false) });
  } else {
    removeMessage(key, id);
    updateSend(key, IDLE);
    returnToComposer(key, asked);
  }
  forgetQuestion(key, id);
}

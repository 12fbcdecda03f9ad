// What an earlier page has asked, and doesn't wait for any more.
import { HttpError } from '~/foundation/http/httpError';
import type { ChatMessage } from '~/messages/types';
import { NO_ATTACHMENTS, returnToComposer } from '../attachments/attachments';
import { findAttachments } from '../attachments/keptAttachments';
import { addMessage, chatStore, findChat, removeMessage } from '../chatStore';
import { forgetQuestion, type QuestionUnderWay, takeReturned, underWayStore } from '../drafts/questionsUnderWay';
import { createQuestion } from '../newMessage';
import type { Asked, Chat } from '../types';
import { looksFor } from './answers';
import { loadMessages } from './loadMessages';
import { findLostAnswer } from './lostAnswers';
import { beginQuestion, moveQuestion, questionsLike } from './questionStates';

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
  beginQuestion(key, { ...asked, id: message.id }, { alike, sentAt });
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
  const patience = asked.attachments.pictures.length > 0 ? STORED_WITH_ANSWER : STORED_SOON;
  if (await findLostAnswer(key, id, { times: looksFor(chat), since, ...patience })) return;
  if (findChat(key)?.messages.some((message) => message.id === id && message.messageId !== undefined)) {
    moveQuestion(key, id, 'failed', new HttpError(500, undefined, false));
  } else {
    removeMessage(key, id);
    returnToComposer(key, asked);
    moveQuestion(key, id, 'settled');
  }
}

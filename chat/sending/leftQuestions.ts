// A question that is on its way has no id at the service yet. Should its page go before the answer comes, the next one
// knows it by its words, and by how many questions in the same words there were before.
import type { ChatMessage } from '~/messages/types';
import { type Attachments, NO_ATTACHMENTS, returnToComposer } from '../attachments/attachments';
import { findAttachments } from '../attachments/keptAttachments';
import { addMessage, chatStore, removeMessage, updateSend } from '../chatStore';
import { bringBack } from '../drafts/keepDrafts';
import { forgetQuestion, keepQuestion, type QuestionUnderWay, questionsUnderWay } from '../drafts/questionsUnderWay';
import { IDLE } from '../newChat';
import { createQuestion } from '../newMessage';
import type { Chat } from '../types';
import { awaitAnswer, findLostAnswer } from './answers';
import { loadMessages } from './loadMessages';
import { bare } from './messageIds';

/** The text of a document may follow the question's own. */
function questionsLike(messages: readonly ChatMessage[], { text, attached }: QuestionUnderWay): ChatMessage[] {
  const forms = [text, text + (attached?.document?.text ?? '')].map(bare);
  return messages.filter((message) => !message.isAssistant && forms.includes(bare(message.text)));
}

/** From here on the service may have it. */
export function markLeaving({ key, messages }: Chat, questionId: string): void {
  const underWay = questionsUnderWay(key);
  const question = underWay.find(({ id }) => id === questionId);
  if (!question) return;
  const isOnItsWay = (message: ChatMessage) => underWay.some(({ id }) => id === message.id);
  const alike = questionsLike(messages, question).filter((message) => !isOnItsWay(message)).length;
  keepQuestion(key, { ...question, alike });
}

/** For a chat that is opened. */
export async function loadConversation(chatId: number): Promise<void> {
  await loadMessages(chatId);
  const chat = chatStore.getState().chats.get(chatId);
  if (!chat?.hasLoadedMessages) return;
  await bringBack(chat.key);
  const left = questionsUnderWay(chat.key).filter(({ isLeft }) => isLeft);
  for (const question of left) keepQuestion(chat.key, { ...question, isLeft: undefined });
  // Each goes above the ones before.
  for (const question of left.reverse()) await settle(chat, question);
}

/** What an earlier page sent has arrived, and its answer is waited for, or it goes back into the composer. */
async function settle(chat: Chat, question: QuestionUnderWay): Promise<void> {
  const { key } = chat;
  const { id, text, attached, alike } = question;
  const attachments = (attached && (await findAttachments(attached))) ?? NO_ATTACHMENTS;
  const messages = chatStore.getState().chats.get(chat.id)?.messages ?? [];
  const arrived = questionsLike(messages, question);
  const message = arrived.at(-1);
  forgetQuestion(key, id);
  if (alike !== undefined && message && arrived.length > alike) {
    if (message !== messages.at(-1)) return;
    keepQuestion(key, { ...question, id: message.id });
    void awaitAnswer(chat, message, { text, attachments });
  } else if (alike !== undefined && attachments.pictures.length > 0) {
    void awaitPhotoAnswer(chat, question, attachments);
  } else {
    returnToComposer(key, { text, attachments });
  }
}

/** The service keeps a question about a photo together with its answer: until that comes nothing is seen of it. */
async function awaitPhotoAnswer(chat: Chat, question: QuestionUnderWay, attachments: Attachments): Promise<void> {
  const { key, model } = chat;
  const { text } = question;
  const message = createQuestion({ text, attachments }, model);
  const { id } = message;
  keepQuestion(key, { ...question, id });
  addMessage(chat, message);
  updateSend(chat, { ...IDLE, isAwaitingAnswer: true, asked: { id, text, attachments } });
  if (!(await findLostAnswer(chat, message, { isStoredLate: true }))) {
    removeMessage(chat, id);
    forgetQuestion(key, id);
    returnToComposer(key, { text, attachments });
  }
  updateSend(chat, IDLE);
}

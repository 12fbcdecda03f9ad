// A question that is on its way has no id at the service yet. Should its page go before the answer comes, the next one
// knows it by its words, and by how many questions in the same words there were before.
import { fillComposer, forgetSent, keepSent, type SentText, sentTexts } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { chatStore } from '../chatStore';
import type { Chat } from '../types';
import { awaitAnswer } from './answers';
import { loadMessages } from './loadMessages';

const questionsLike = (messages: readonly ChatMessage[], text: string): ChatMessage[] =>
  messages.filter((message) => !message.isAssistant && message.text.startsWith(text.trim()));

/** From here on the service may have it. */
export function keepLeaving({ key, messages }: Chat, { id, text }: Pick<SentText, 'id' | 'text'>): void {
  const isOnItsWay = (message: ChatMessage) => sentTexts(key).some(({ id }) => id === message.id);
  const alike = questionsLike(messages, text).filter((message) => !isOnItsWay(message)).length;
  keepSent(key, { id, text, alike });
}

/** For a chat that is opened. */
export async function loadConversation(chatId: number): Promise<void> {
  await loadMessages(chatId);
  const chat = chatStore.getState().chats.get(chatId);
  if (chat?.hasLoadedMessages) settleSent(chat);
}

/** What an earlier page sent has arrived, and its answer is waited for, or it goes back into the composer. */
function settleSent(chat: Chat): void {
  const { key, messages } = chat;
  // Each goes above the ones before.
  for (const { id, text, alike } of sentTexts(key)
    .filter(({ isLeft }) => isLeft)
    .reverse()) {
    forgetSent(key, id);
    const questions = questionsLike(messages, text);
    const question = questions.at(-1);
    if (alike === undefined || questions.length <= alike) fillComposer(text, key);
    else if (question && question === messages.at(-1)) {
      keepSent(key, { id: question.id, text, alike });
      void awaitAnswer(chat, question);
    }
  }
}

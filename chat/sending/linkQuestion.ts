// Whether the pages behind a message's links are to be read is for the user to say, once for each message.
import { userStore } from '~/foundation/shell/user';
import { addMessage, removeMessage, updateSend } from '../chatStore';
import { createMessage } from '../newMessage';
import type { Chat } from '../types';
import { findLinks, uniqueLinks } from './linkFinder';
import { linkQuestionText } from './linkQuestionText';

const ANSWER_LIMIT_MS = 30_000;

const openQuestions = new Map<number, (consent: boolean) => void>();

/** No answer within the limit counts as no. */
function waitForAnswer(chatId: number): Promise<boolean> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => answer(false), ANSWER_LIMIT_MS);
    function answer(consent: boolean): void {
      clearTimeout(timer);
      openQuestions.delete(chatId);
      resolve(consent);
    }
    openQuestions.set(chatId, answer);
  });
}

export const answerLinkQuestion = (chatId: number, consent: boolean): void => openQuestions.get(chatId)?.(consent);

/** The links of a text whose pages the user wants read. */
export async function chooseLinks(chat: Chat, text: string): Promise<string[]> {
  const links = uniqueLinks(findLinks(text));
  const isOff = userStore.getState().user?.settings?.isParsedLinks === false;
  if (isOff || links.length === 0) return [];

  const question = createMessage({
    text: linkQuestionText(links),
    isAssistant: true,
    isLocal: true,
    chatModel: chat.model,
  });
  addMessage(chat, question);
  updateSend(chat, { linksInQuestion: links });
  const consent = await waitForAnswer(chat.id);
  removeMessage(chat, question.id);
  updateSend(chat, { linksInQuestion: [] });
  return consent ? links : [];
}

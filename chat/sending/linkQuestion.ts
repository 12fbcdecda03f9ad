// Whether the pages behind a message's links are to be read is for the user to say, once for each message.
import { userStore } from '~/foundation/shell/user';
import { addMessage, removeMessage, updateSend } from '../chatStore';
import { createMessage } from '../newMessage';
import type { Chat } from '../types';
import { findLinks, uniqueLinks } from './linkFinder';
import { linkQuestionText } from './linkQuestionText';
import { sayAnswer } from './sayAnswer';

const ANSWER_LIMIT_MS = 30_000;

const openQuestions = new Map<string, (consent: boolean) => void>();

/** No answer within the limit counts as no. */
function waitForAnswer(key: string): Promise<boolean> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => answer(false), ANSWER_LIMIT_MS);
    function answer(consent: boolean): void {
      clearTimeout(timer);
      openQuestions.delete(key);
      resolve(consent);
    }
    openQuestions.set(key, answer);
  });
}

export const answerLinkQuestion = (key: string, consent: boolean): void => openQuestions.get(key)?.(consent);

/** The links of a text whose pages the user wants read. */
export async function chooseLinks({ key, model }: Chat, text: string): Promise<string[]> {
  const links = uniqueLinks(findLinks(text));
  const isOff = userStore.getState().user?.settings?.isParsedLinks === false;
  if (isOff || links.length === 0) return [];

  const question = createMessage({
    text: linkQuestionText(links),
    isAssistant: true,
    isLocal: true,
    chatModel: model,
  });
  addMessage(key, question);
  updateSend(key, { linksInQuestion: links });
  sayAnswer(key, question);
  const consent = await waitForAnswer(key);
  removeMessage(key, question.id);
  updateSend(key, { linksInQuestion: [] });
  return consent ? links : [];
}

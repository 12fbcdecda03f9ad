// Whether the pages behind a message's links are to be read is for the user to say, once for each message.
import { sleep } from '~/foundation/format/sleep';
import { userStore } from '~/foundation/shell/user';
import { addMessage, removeMessage, updateSend } from '../chatStore';
import { createMessage } from '../newMessage';
import { sayAnswer } from '../questions/sayAnswer';
import type { Chat } from '../types';
import { findLinks, uniqueLinks } from './linkFinder';
import { linkQuestionText } from './linkQuestionText';

const ANSWER_LIMIT_MS = 30_000;

/** By chat, where the answer goes. */
const answers = new Map<string, (consent: boolean) => void>();

export const answerLinkQuestion = (key: string, consent: boolean): void => answers.get(key)?.(consent);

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
  const answer = new Promise<boolean>((resolve) => answers.set(key, resolve));
  // No answer within the limit counts as no.
  const consent = await Promise.race([answer, sleep(ANSWER_LIMIT_MS)]);
  removeMessage(key, question.id);
  updateSend(key, { linksInQuestion: [] });
  return consent ? links : [];
}

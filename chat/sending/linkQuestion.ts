// Whether the pages behind a message's links are to be read is for the user to say, once for each message.
import { sleep } from '~/foundation/format/sleep';
import { userStore } from '~/foundation/shell/user';
import { addMessage, removeMessage, updateSendState } from '../chatStore';
import { createMessage } from '../newMessage';
import { announceIfOnScreen } from '../questions/announceIfOnScreen';
import type { Chat } from '../types';
import { findLinks, uniqueLinks } from './linkFinder';
import { linkQuestionText } from './linkQuestionText';

const ANSWER_LIMIT_MS = 30_000;

/** By chat, where the answer goes. */
const answers = new Map<string, (consent: boolean) => void>();

export const answerLinkQuestion = (key: string, consent: boolean): void => answers.get(key)?.(consent);

/** The links of a text whose pages the user wants read. */
export async function askToReadLinks({ key, model }: Chat, text: string): Promise<string[]> {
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
  updateSendState(key, { linksToConfirm: links });
  announceIfOnScreen(key, question);
  const answer = new Promise<boolean>((resolve) => answers.set(key, resolve));
  // No answer within the limit counts as no.
  const consent = await Promise.race([answer, sleep(ANSWER_LIMIT_MS)]);
  removeMessage(key, question.id);
  updateSendState(key, { linksToConfirm: [] });
  return consent ? links : [];
}

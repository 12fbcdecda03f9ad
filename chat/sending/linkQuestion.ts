// Before a message with links is sent, asks the user whether the service should read the linked pages.
import { sleep } from '~/foundation/format/sleep';
import { userStore } from '~/foundation/shell/user';
import { findLinks, uniqueLinks } from '~/messages/answer/linkFinder';
import { addMessage, removeMessage, updateSendState } from '../chatStore';
import { createMessage } from '../newMessage';
import { announceIfOnScreen } from '../questions/announceIfOnScreen';
import type { Chat } from '../types';
import { linkQuestionText } from './linkQuestionText';

const ANSWER_LIMIT_MS = 30_000;

/** The functions that receive the user's reply, by the chat's key. */
const replyHandlers = new Map<string, (consent: boolean) => void>();

/** Passes on the user's reply to the question whether the service should read the linked pages. */
export const answerLinkQuestion = (key: string, consent: boolean): void => replyHandlers.get(key)?.(consent);

/** Asks the user about the links in a text. Resolves with the links whose pages the service should read. */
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
  const answer = new Promise<boolean>((resolve) => replyHandlers.set(key, resolve));
  // No reply within the limit counts as no.
  const consent = await Promise.race([answer, sleep(ANSWER_LIMIT_MS)]);
  removeMessage(key, question.id);
  updateSendState(key, { linksToConfirm: [] });
  return consent ? links : [];
}

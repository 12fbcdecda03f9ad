// Sends a visitor's questions. The service doesn't store the free chat, so each request contains all earlier messages.
import { linkQuestionText } from '~/chat/sending/linkQuestionText';
import { randomUuid } from '~/foundation/format/randomUuid';
import { toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { findLinks, uniqueLinks } from '~/messages/answer/linkFinder';
import { announceAnswer } from '~/messages/message/announceAnswer';
import type { ChatMessage } from '~/messages/types';
import { addFreeChatMessage, currentVisit, freeChatStore } from './freeChatStore';
import { hasSignedInMeanwhile, openSignUpGate } from './signUpGate';
import { askFreeQuestion, type FreeChatTurn } from './visitorApi';

/**
 * The id of the model that the free chat shows as the author of its answers. Requests don't contain it, because the
 * service chooses the model itself.
 */
export const FREE_CHAT_MODEL = 'gpt-4.1-nano';

const createMessage = (text: string, isAssistant: boolean): ChatMessage => ({
  id: randomUuid(),
  text,
  isAssistant,
  label: translate(isAssistant ? 'chat:bot_name' : 'free_chat:anonymous_name'),
  chatModel: FREE_CHAT_MODEL,
});

function addAndAnnounceAnswer(answer: ChatMessage): void {
  addFreeChatMessage(answer);
  announceAnswer(answer);
}

/**
 * Sends a question, unless it is empty. A question with links isn't sent yet, because the visitor must first decide
 * whether the model reads them. Resolves with false if nothing was sent.
 */
export async function sendFreeMessage(text: string): Promise<boolean> {
  if (!text.trim()) return false;
  const links = findLinks(text);
  addFreeChatMessage(createMessage(text, false));
  if (links.length === 0) {
    await requestAnswer([]);
    return true;
  }
  addAndAnnounceAnswer({ ...createMessage(linkQuestionText(uniqueLinks(links)), true), isLocal: true });
  freeChatStore.setState({ questionWithLinks: { text, links }, error: null });
  return false;
}

/** Sends the waiting question, after the visitor has decided whether the model reads the linked pages. */
export async function answerLinkQuestion(consent: boolean): Promise<void> {
  const { questionWithLinks } = freeChatStore.getState();
  if (!questionWithLinks) return;
  addFreeChatMessage(createMessage(questionWithLinks.text, false));
  await requestAnswer(consent ? questionWithLinks.links : []);
}

/** Sends the last question again. Called after it got no answer. */
export const repeatFreeQuestion = (): Promise<void> => requestAnswer(lastLinks);

let lastLinks: string[] = [];

async function requestAnswer(linksToParse: string[]): Promise<void> {
  const visit = currentVisit();
  lastLinks = linksToParse;
  freeChatStore.setState({ questionWithLinks: null, isAwaitingAnswer: true, error: null });
  try {
    const answer = await askFreeQuestion(turnsOf(freeChatStore.getState().messages, linksToParse));
    if (visit !== currentVisit()) return;
    freeChatStore.setState(({ answerCount }) => ({ isAwaitingAnswer: false, answerCount: answerCount + 1 }));
    addAndAnnounceAnswer(createMessage(answer, true));
  } catch (failure) {
    if (visit !== currentVisit()) return;
    freeChatStore.setState({ isAwaitingAnswer: false, error: toHttpError(failure) });
    // A user who has signed in meanwhile isn't asked to sign up: the error message links to their own chat.
    if (!hasSignedInMeanwhile()) openSignUpGate();
  }
}

function turnsOf(messages: ChatMessage[], linksToParse: string[]): FreeChatTurn[] {
  return messages.map(({ text, isAssistant }, place) => ({
    role: isAssistant ? 'assistant' : 'user',
    content: text,
    ...(place === messages.length - 1 && { linksToParse }),
  }));
}

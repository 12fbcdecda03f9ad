// A visitor's questions. The service keeps nothing of this chat, so each one goes with all that was said before.
import { findLinks, uniqueLinks } from '~/chat/sending/linkFinder';
import { linkQuestionText } from '~/chat/sending/linkQuestionText';
import { randomUuid } from '~/foundation/format/randomUuid';
import { toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { fillComposer } from '~/messages/composer/composerDraft';
import { announceAnswer } from '~/messages/message/announceAnswer';
import type { ChatMessage } from '~/messages/types';
import { addMessage, currentVisit, freeChatStore } from './freeChatStore';
import { hasAccount, openSignUpGate } from './signUpGate';
import { askFreeQuestion, type Turn } from './visitorApi';
import { FREE_CHAT_DRAFT, readQuestion } from './visitorWords';

export const FREE_CHAT_MODEL = 'gpt-4.1-nano';

const createMessage = (text: string, isAssistant: boolean): ChatMessage => ({
  id: randomUuid(),
  text,
  isAssistant,
  label: translate(isAssistant ? 'chat:bot_name' : 'free_chat:anonymous_name'),
  chatModel: FREE_CHAT_MODEL,
});

function receive(answer: ChatMessage): void {
  addMessage(answer);
  announceAnswer(answer);
}

/** Whoever has an account by now asks there. The last question goes along, unless that has it already. */
function isForAccount(text = ''): boolean {
  if (!hasAccount()) return false;
  if (text !== readQuestion()) fillComposer(text, FREE_CHAT_DRAFT);
  openSignUpGate();
  return true;
}

/** Resolves with whether the service was asked: a text with links waits for a word about them. */
export async function sendFreeMessage(text: string): Promise<boolean> {
  if (!text.trim() || isForAccount(text)) return false;
  const links = findLinks(text);
  addMessage(createMessage(text, false));
  if (links.length === 0) {
    await requestAnswer([]);
    return true;
  }
  receive({ ...createMessage(linkQuestionText(uniqueLinks(links)), true), isLocal: true });
  freeChatStore.setState({ textInQuestion: { text, links }, error: null });
  return false;
}

export async function answerLinkQuestion(consent: boolean): Promise<void> {
  const { textInQuestion } = freeChatStore.getState();
  if (!textInQuestion || isForAccount(textInQuestion.text)) return;
  addMessage(createMessage(textInQuestion.text, false));
  await requestAnswer(consent ? textInQuestion.links : []);
}

/** Asks again what was asked last and not answered. */
export async function repeatFreeQuestion(): Promise<void> {
  if (!isForAccount(freeChatStore.getState().messages.at(-1)?.text)) await requestAnswer(lastLinks);
}

let lastLinks: string[] = [];

async function requestAnswer(linksToParse: string[]): Promise<void> {
  const visit = currentVisit();
  lastLinks = linksToParse;
  freeChatStore.setState({ textInQuestion: null, isAwaitingAnswer: true, error: null });
  try {
    const answer = await askFreeQuestion(turnsOf(freeChatStore.getState().messages, linksToParse));
    if (visit !== currentVisit()) return;
    freeChatStore.setState(({ answerCount }) => ({ isAwaitingAnswer: false, answerCount: answerCount + 1 }));
    receive(createMessage(answer, true));
  } catch (failure) {
    if (visit !== currentVisit()) return;
    freeChatStore.setState({ isAwaitingAnswer: false, error: toHttpError(failure) });
    openSignUpGate();
  }
}

function turnsOf(messages: ChatMessage[], linksToParse: string[]): Turn[] {
  return messages.map(({ text, isAssistant }, place) => ({
    role: isAssistant ? 'assistant' : 'user',
    content: text,
    ...(place === messages.length - 1 && { linksToParse }),
  }));
}

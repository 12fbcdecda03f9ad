// What was asked, answered and deleted in a chat on another device, or in another window.
import { sleep } from '~/foundation/format/sleep';
import { toHttpError } from '~/foundation/http/httpError';
import { serviceAheadMs } from '~/foundation/http/serviceClock';
import { NEW_CHAT_ID } from '../chatIds';
import { findChat, isBusy, updateChat } from '../chatStore';
import { isOld, lookTwice, renew } from '../comingBack';
import { passOnEdits } from '../drafts/keepDrafts';
import { noteGone } from '../goneChats';
import { currentChat } from '../openedChat';
import { moveQuestion } from '../questions/moveQuestion';
import { meaningOf } from '../questions/questionStates';
import { questionsUnderWay, underWayStore } from '../questions/questionsUnderWay';
import { isTheirs } from '../questions/sameMessage';
import type { Chat, ServerMessage } from '../types';
import { getMessages } from './messageApi';
import { joinStored, showStored } from './storedMessages';

/** For the answer to what was asked elsewhere: each pause is twice the last one. */
const FIRST_PAUSE_MS = 10_000;
const LONGEST_PAUSE_MS = 60_000;
const AWAITED_FOR_MS = 10 * 60_000;
/** As many as fit into that time, also where nobody knows when it was asked. */
const MOST_LOOKS = 12;

/** By the service's id of the question. */
const looks = new Map<number, number>();

/** A question that was asked elsewhere, and whose answer may still come: also below what was asked and answered since. */
function awaitedId(key: string): number | undefined {
  const { messages = [] } = findChat(key) ?? {};
  const bare = messages.filter((message, place) => {
    const isAnswered = message.isAssistant || messages[place + 1]?.isAssistant;
    const age = Date.now() + (serviceAheadMs() ?? 0) - new Date(message.createdAt ?? '').getTime();
    return isTheirs(message) && !isAnswered && !(age > AWAITED_FOR_MS);
  });
  const [first] = bare;
  const since = first ? messages.slice(messages.indexOf(first)) : [];
  const late = since.filter(({ isAssistant }, place) => isAssistant && since[place - 1]?.isAssistant);
  const id = bare[late.length]?.messageId;
  return id !== undefined && (looks.get(id) ?? 0) < MOST_LOOKS ? id : undefined;
}

const waits = new Set<string>();

/** For as long as the chat is open. */
export async function awaitAnswer(key: string): Promise<void> {
  if (waits.has(key)) return;
  waits.add(key);
  for (;;) {
    const id = awaitedId(key);
    if (id === undefined || currentChat().key !== key) break;
    const count = looks.get(id) ?? 0;
    looks.set(id, count + 1);
    await sleep(Math.min(FIRST_PAUSE_MS * 2 ** count, LONGEST_PAUSE_MS));
    const chat = findChat(key);
    if (chat && !document.hidden && !isAtWork(chat)) await showStored(key).catch(() => {});
  }
  waits.delete(key);
}

// The answer to what is asked here may bring along what was asked elsewhere just before.
underWayStore.subscribe(() => void awaitAnswer(currentChat().key));

/** What its user does there comes first: the next one who comes back sees the rest. */
const isAtWork = ({ key, messages, ...chat }: Chat): boolean =>
  isBusy(chat) ||
  chat.isDeletingMessages ||
  questionsUnderWay(key).some(({ state }) => meaningOf(state).place === 'open' || state === 'left') ||
  messages.some(({ isEditing, isMarkedToDelete }) => isEditing || isMarkedToDelete);

/** For whoever comes back to a chat. */
export async function renewConversation(key: string): Promise<void> {
  const chat = findChat(key);
  if (!chat?.hasLoadedMessages || chat.id === NEW_CHAT_ID || isAtWork(chat)) return;
  if (isOld(key)) await renew(key, () => askForConversation(key));
  else if (awaitedId(key) !== undefined) await showStored(key).catch(() => {});
  void awaitAnswer(key);
}

async function askForConversation(key: string): Promise<void> {
  const before = findChat(key);
  if (!before) return;
  try {
    const isKnown = before.messages.some(({ messageId }) => messageId !== undefined);
    const stored = await lookTwice(
      () => getMessages(before.id),
      ({ length }) => length === 0 && isKnown,
    );
    const present = findChat(key);
    if (!present || present.id !== before.id || isAtWork(present)) return;
    removeDeleted(before, stored);
    joinStored(before, stored);
    void passOnEdits(before.id, key);
  } catch (failure) {
    if (toHttpError(failure).statusCode !== 404) throw failure;
    noteGone(key);
  }
}

/** Only what was known when the service was asked. It may leave out what is older than its first message. */
function removeDeleted({ key, messages }: Chat, stored: readonly ServerMessage[]): void {
  const [first = 0] = stored.map(({ id }) => id);
  const there = new Set(stored.map(({ id }) => id));
  const deleted = new Set(
    messages.flatMap(({ messageId = -1 }) => (messageId >= first && !there.has(messageId) ? messageId : [])),
  );
  if (deleted.size === 0) return;
  const isDeleted = ({ messageId = -1 }) => deleted.has(messageId);
  // Whatever went wrong with a question goes with it.
  const asked = [findChat(key)?.send.asked?.id, ...questionsUnderWay(key).map(({ id }) => id)];
  for (const { id } of messages.filter(isDeleted)) if (asked.includes(id)) moveQuestion(key, id, 'settled');
  updateChat(key, ({ messages }) => ({ messages: messages.filter((message) => !isDeleted(message)) }));
}

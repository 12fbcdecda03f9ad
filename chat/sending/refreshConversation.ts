// What was asked, answered and deleted in a chat on another device, or in another window.
import { sleep } from '~/foundation/format/sleep';
import { toHttpError } from '~/foundation/http/httpError';
import { serviceAheadMs } from '~/foundation/http/serviceClock';
import { NEW_CHAT_ID } from '../chatIds';
import { findChat, isBusy, updateChat } from '../chatStore';
import { moveOrphanedEdits } from '../drafts/keepDrafts';
import { noteChatGone } from '../goneChats';
import { currentChat } from '../openedChat';
import { propertiesOfState } from '../questions/questionStates';
import { questionsUnderWay, questionsUnderWayStore } from '../questions/questionsUnderWay';
import { isUnmatchedStoredMessage } from '../questions/sameMessage';
import { setQuestionState } from '../questions/setQuestionState';
import { fetchTwiceIfDoubtful, isRefreshDue, refreshIfDue } from '../refresh';
import type { Chat, ServerMessage } from '../types';
import { getMessages } from './messageApi';
import { fetchAndMergeMessages, mergeStoredIntoChat } from './storedMessages';

/** For the answer to what was asked elsewhere: each pause is twice the last one. */
const FIRST_PAUSE_MS = 10_000;
const LONGEST_PAUSE_MS = 60_000;
const AWAITED_FOR_MS = 10 * 60_000;
/** As many as fit into that time, also where nobody knows when it was asked. */
const MOST_LOOKS = 12;

/** By the service's id of the question. */
const looks = new Map<number, number>();

/** A question that was asked elsewhere, and whose answer may still come: also below what was asked and answered since. */
function findRemoteQuestionId(key: string): number | undefined {
  const { messages = [] } = findChat(key) ?? {};
  const bare = messages.filter((message, place) => {
    const isAnswered = message.isAssistant || messages[place + 1]?.isAssistant;
    const age = Date.now() + (serviceAheadMs() ?? 0) - new Date(message.createdAt ?? '').getTime();
    return isUnmatchedStoredMessage(message) && !isAnswered && !(age > AWAITED_FOR_MS);
  });
  const [first] = bare;
  const since = first ? messages.slice(messages.indexOf(first)) : [];
  const late = since.filter(({ isAssistant }, place) => isAssistant && since[place - 1]?.isAssistant);
  const id = bare[late.length]?.messageId;
  return id !== undefined && (looks.get(id) ?? 0) < MOST_LOOKS ? id : undefined;
}

const waits = new Set<string>();

/** For as long as the chat is open. */
export async function pollForRemoteAnswer(key: string): Promise<void> {
  if (waits.has(key)) return;
  waits.add(key);
  for (;;) {
    const id = findRemoteQuestionId(key);
    if (id === undefined || currentChat().key !== key) break;
    const count = looks.get(id) ?? 0;
    looks.set(id, count + 1);
    await sleep(Math.min(FIRST_PAUSE_MS * 2 ** count, LONGEST_PAUSE_MS));
    const chat = findChat(key);
    if (chat && !document.hidden && !hasWorkInProgress(chat)) await fetchAndMergeMessages(key).catch(() => {});
  }
  waits.delete(key);
}

// The answer to what is asked here may bring along what was asked elsewhere just before.
questionsUnderWayStore.subscribe(() => void pollForRemoteAnswer(currentChat().key));

/** What its user does there comes first: the next one who comes back sees the rest. */
const hasWorkInProgress = ({ key, messages, ...chat }: Chat): boolean =>
  isBusy(chat) ||
  chat.isDeletingMessages ||
  questionsUnderWay(key).some(({ state }) => propertiesOfState(state).place === 'open' || state === 'left') ||
  messages.some(({ isEditing, isMarkedToDelete }) => isEditing || isMarkedToDelete);

/** For whoever comes back to a chat. */
export async function refreshConversation(key: string): Promise<void> {
  const chat = findChat(key);
  if (!chat?.hasLoadedMessages || chat.id === NEW_CHAT_ID || hasWorkInProgress(chat)) return;
  if (isRefreshDue(key)) await refreshIfDue(key, () => reloadConversation(key));
  else if (findRemoteQuestionId(key) !== undefined) await fetchAndMergeMessages(key).catch(() => {});
  void pollForRemoteAnswer(key);
}

async function reloadConversation(key: string): Promise<void> {
  const before = findChat(key);
  if (!before) return;
  try {
    const isKnown = before.messages.some(({ messageId }) => messageId !== undefined);
    const stored = await fetchTwiceIfDoubtful(
      () => getMessages(before.id),
      ({ length }) => length === 0 && isKnown,
    );
    const present = findChat(key);
    if (!present || present.id !== before.id || hasWorkInProgress(present)) return;
    removeDeleted(before, stored);
    mergeStoredIntoChat(before, stored);
    void moveOrphanedEdits(before.id, key);
  } catch (failure) {
    if (toHttpError(failure).statusCode !== 404) throw failure;
    noteChatGone(key);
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
  const asked = [findChat(key)?.send.question?.id, ...questionsUnderWay(key).map(({ id }) => id)];
  for (const { id } of messages.filter(isDeleted)) if (asked.includes(id)) setQuestionState(key, id, 'settled');
  updateChat(key, ({ messages }) => ({ messages: messages.filter((message) => !isDeleted(message)) }));
}

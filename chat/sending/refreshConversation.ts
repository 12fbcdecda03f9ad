// Updates a chat with what was asked, answered and deleted on another device or in another browser tab.
import { sleep } from '~/foundation/format/sleep';
import { toHttpError } from '~/foundation/http/httpError';
import { serviceAheadMs } from '~/foundation/http/serviceClock';
import { NEW_CHAT_ID } from '../chatIds';
import { findChat, isBusy, updateChat } from '../chatStore';
import { moveOrphanedEdits } from '../drafts/keepDrafts';
import { getMessages } from '../messageApi';
import { currentChat } from '../openedChat';
import { propertiesOfState } from '../questions/questionStates';
import { questionsUnderWay, questionsUnderWayStore } from '../questions/questionsUnderWay';
import { isUnmatchedStoredMessage } from '../questions/sameMessage';
import { fetchTwiceIfDoubtful, isRefreshDue, refreshIfDue } from '../refresh';
import type { Chat, ServerMessage } from '../types';
import { noteChatGone } from './goneChats';
import { setQuestionState } from './setQuestionState';
import { fetchAndMergeMessages, mergeStoredIntoChat } from './storedMessages';

/**
 * The pause before the first poll for an answer that another device or browser tab has asked for. Each further pause is
 * twice as long as the one before, up to `LONGEST_PAUSE_MS`.
 */
const FIRST_PAUSE_MS = 10_000;
const LONGEST_PAUSE_MS = 60_000;
const AWAITED_FOR_MS = 10 * 60_000;
/**
 * Limits the number of polls for each answer. With the pauses above, they take about as long as `AWAITED_FOR_MS`. For
 * questions without `createdAt`, this is the only limit.
 */
const MAX_POLLS = 12;

/** The number of polls for each question, by the question's service id. */
const pollCounts = new Map<number, number>();

/**
 * Returns the service id of a question that another device or browser tab has asked, and whose answer may still come.
 * Later questions in the chat may already have their answers.
 */
function findRemoteQuestionId(key: string): number | undefined {
  const { messages = [] } = findChat(key) ?? {};
  const unansweredQuestions = messages.filter((message, place) => {
    const isAnswered = message.isAssistant || messages[place + 1]?.isAssistant;
    const age = Date.now() + (serviceAheadMs() ?? 0) - new Date(message.createdAt ?? '').getTime();
    return isUnmatchedStoredMessage(message) && !isAnswered && !(age > AWAITED_FOR_MS);
  });
  const [first] = unansweredQuestions;
  const since = first ? messages.slice(messages.indexOf(first)) : [];
  // If two answers follow one another, the second one came late and belongs to an earlier question.
  const late = since.filter(({ isAssistant }, place) => isAssistant && since[place - 1]?.isAssistant);
  const id = unansweredQuestions[late.length]?.messageId;
  return id !== undefined && (pollCounts.get(id) ?? 0) < MAX_POLLS ? id : undefined;
}

const waits = new Set<string>();

/**
 * Polls for the answer to a question of another device or browser tab, for a limited time and only while its chat is
 * open.
 */
export async function pollForRemoteAnswer(key: string): Promise<void> {
  if (waits.has(key)) return;
  waits.add(key);
  for (;;) {
    const id = findRemoteQuestionId(key);
    if (id === undefined || currentChat().key !== key) break;
    const count = pollCounts.get(id) ?? 0;
    pollCounts.set(id, count + 1);
    await sleep(Math.min(FIRST_PAUSE_MS * 2 ** count, LONGEST_PAUSE_MS));
    const chat = findChat(key);
    if (chat && !document.hidden && !hasWorkInProgress(chat)) await fetchAndMergeMessages(key).catch(() => {});
  }
  waits.delete(key);
}

// When the client loads the answer to a question of this page, it may also find a question that another device has
// asked just before. The answer to that question needs polls, too.
questionsUnderWayStore.subscribe(() => void pollForRemoteAnswer(currentChat().key));

/**
 * Returns whether the chat must not be refreshed now, because an answer is expected there, or because the user is
 * editing or deleting messages.
 */
const hasWorkInProgress = ({ key, messages, ...chat }: Chat): boolean =>
  isBusy(chat) ||
  chat.isDeletingMessages ||
  questionsUnderWay(key).some(({ state }) => propertiesOfState(state).place === 'open' || state === 'left') ||
  messages.some(({ isEditing, isMarkedToDelete }) => isEditing || isMarkedToDelete);

/** Loads a chat's messages again if they may be stale. Called when the user returns to the chat or to the page. */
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

/**
 * Removes the messages that were deleted on another device or in another browser tab: the page knew them before the
 * request, and the response lacks them. Messages older than the first one in the response stay, because the service may
 * leave them out.
 */
function removeDeleted({ key, messages }: Chat, stored: readonly ServerMessage[]): void {
  const [first = 0] = stored.map(({ id }) => id);
  const there = new Set(stored.map(({ id }) => id));
  const deleted = new Set(
    messages.flatMap(({ messageId = -1 }) => (messageId >= first && !there.has(messageId) ? messageId : [])),
  );
  if (deleted.size === 0) return;
  const isDeleted = ({ messageId = -1 }) => deleted.has(messageId);
  // If a question was deleted, its error and its state are removed, too.
  const asked = [findChat(key)?.send.question?.id, ...questionsUnderWay(key).map(({ id }) => id)];
  for (const { id } of messages.filter(isDeleted)) if (asked.includes(id)) setQuestionState(key, id, 'settled');
  updateChat(key, ({ messages }) => ({ messages: messages.filter((message) => !isDeleted(message)) }));
}

// The two roads on which an answer comes into its chat: written before the user's eyes, or whole when it is ready.
import { sleep } from '~/foundation/format/sleep';
import type { ByteReader } from '~/foundation/http/httpClient';
import { HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { lookFor } from '~/foundation/http/lookFor';
import { translate } from '~/foundation/shell/language';
import { refetchUser, userStore } from '~/foundation/shell/user';
import type { ChatMessage } from '~/messages/types';
import { addMessage, bringForward, chatStore, findChat, updateChat, updateSend } from '../chatStore';
import { settleQuestion } from '../drafts/questionsUnderWay';
import { createMessage } from '../newMessage';
import type { Chat, ChatPlace, SendMessageBody } from '../types';
import { EMPTY_ANSWER, type GrowingAnswer, growAnswer, hasContent, readAnswerEvents } from './answerStream';
import { notifyAnswerInBackground } from './backgroundNotice';
import { createFrameWriter } from './frameWriter';
import { getMessages, requestAnswer, streamMessage } from './messageApi';
import { joinStored, learnMessageIds } from './messageIds';

/** The service stores an answer shortly after its last word. */
const ID_WAITS_MS = [500, 2500];
/** After an error the whole text may still follow, but not for long. */
const RESULT_AFTER_ERROR_MS = 2000;
/** From here on a user has enough to look at to miss an answer. */
const FEW = 2;

const WHOLE_ANSWER_MODELS = new Set(['o3-pro', 'gpt-5-pro']);
/** In looks of five seconds each: the slowest answers take the service twenty minutes. */
const SLOW_LOOKS = 240;

const isSlow = ({ assistant, model }: Pick<Chat, 'assistant' | 'model'>): boolean =>
  assistant !== null || WHOLE_ANSWER_MODELS.has(model);

/** For an answer whose question has left with an earlier page. */
export const looksFor = (chat: Chat): number | undefined => (isSlow(chat) ? SLOW_LOOKS : undefined);

const isStreamed = (chat: Chat): boolean =>
  (userStore.getState().user?.settings?.isStreamingActive ?? false) && !isSlow(chat);

const requests = new Map<number, AbortController>();

/** For a chat that is gone: nobody will read its answer. */
export const giveUpAnswer = (chatId: number): void => requests.get(chatId)?.abort();

/** Brings the answer to a question into its chat. Never rejects: resolves with the reason why no answer came. */
export async function fetchAnswer(
  chat: Chat,
  question: ChatMessage,
  body: SendMessageBody,
): Promise<HttpError | undefined> {
  const request = new AbortController();
  const isWritten = isStreamed(chat);
  requests.set(chat.id, request);
  try {
    if (isWritten) await showStream(chat, await streamMessage(body, request.signal));
    else await showWholeAnswer(chat, body, request.signal);
    // Until now a reload would have cost the rest.
    settleQuestion(chat.key, question.id);
    return undefined;
  } catch (cause) {
    const failure = toHttpError(cause);
    const isLost = !isRefusal(failure) && !request.signal.aborted;
    return isLost && (await findLostAnswer(chat, question.id, { times: isWritten ? 1 : undefined }))
      ? undefined
      : failure;
  } finally {
    requests.delete(chat.id);
    updateSend(chat, { isAwaitingAnswer: false, isStreamRunning: false });
  }
}

interface Patience {
  times?: number;
  /** So long it may take until the service has the question at all. */
  unknownMs?: number;
  /** From when the wait counts. */
  since?: number;
}

/**
 * Asking again would be paid for again. The service may have the answer, or be about to: one that it was to write before
 * the user's eyes ended with the connection, any other is waited for.
 */
export async function findLostAnswer(
  chat: Chat,
  questionId: string,
  { times, unknownMs = 0, since = Date.now() }: Patience = {},
): Promise<boolean> {
  const find = async () => {
    const state = await lookAtQuestion(chat, questionId);
    return state === 'answered' || (state === 'unknown' && Date.now() - since >= unknownMs) ? state : undefined;
  };
  return (await lookFor(find, { times, since })) === 'answered';
}

/** Shows what the service has stored since. "unknown": it doesn't have the question. */
async function lookAtQuestion(place: ChatPlace, questionId: string): Promise<'unknown' | 'unanswered' | 'answered'> {
  const stored = await getMessages(place.id);
  updateChat(place, ({ messages }) => ({ messages: joinStored(messages, stored) }));
  const messages = findChat(place)?.messages ?? [];
  const index = messages.findIndex(({ id }) => id === questionId);
  if (messages[index]?.messageId === undefined) return 'unknown';
  if (!messages[index + 1]) return 'unanswered';
  settleQuestion(findChat(place)?.key ?? '', questionId);
  return 'answered';
}

/** The service may have let another model answer; the user may have chosen another, too, and then his choice holds. */
const modelAfter = (model: string, asked: string | undefined, answering: string | undefined): string =>
  model === asked && answering ? answering : model;

async function showWholeAnswer(chat: Chat, body: SendMessageBody, signal: AbortSignal): Promise<void> {
  const { answer, chatModel, potentialQuestions } = await requestAnswer(body, signal);
  updateChat(chat, ({ model }) => ({ model: modelAfter(model, chat.model, chatModel) }));
  receiveAnswer(chat, createMessage({ text: answer, isAssistant: true, chatModel, buttons: potentialQuestions }));
}

/** Adds a finished answer, and says so where the user doesn't see it come. */
export function receiveAnswer(place: ChatPlace, answer: ChatMessage): void {
  const chat = findChat(place);
  if (!chat) return;
  addMessage(place, answer);
  bringForward(place);
  if (chat.messages.length > FEW || chatStore.getState().chats.size > FEW) {
    notifyAnswerInBackground(translate('chat:notification_message'), answer.text);
  }
  settleAnswer(place, answer.id);
}

/** What remains to be done once an answer is complete. */
function settleAnswer(place: ChatPlace, answerId: string): void {
  // The window that shows the chat takes the mark away before anyone sees it.
  updateChat(place, { hasUnreadMessage: true });
  if (findChat(place)?.assistant) refetchUser();
  learnAnswerId(place, answerId);
}

async function learnAnswerId(place: ChatPlace, answerId: string): Promise<void> {
  for (const wait of ID_WAITS_MS) {
    await sleep(wait);
    // Without its id an answer can still be read, and the next action on the chat asks for it again.
    await learnMessageIds(place).catch(() => {});
    if (findChat(place)?.messages.find(({ id }) => id === answerId)?.messageId !== undefined) return;
  }
}

async function showStream(chat: Chat, reader: ByteReader): Promise<void> {
  const message = createMessage({ text: '', isAssistant: true, chatModel: chat.model });
  let answer = EMPTY_ANSWER;
  let isShown = false;
  const writer = createFrameWriter(() => {
    if (!hasContent(answer)) return;
    if (!isShown) beginAnswer(chat, message, answer.model);
    isShown = true;
    writeAnswer(chat, message.id, answer);
  });

  let limit: ReturnType<typeof setTimeout> | undefined;
  try {
    for await (const events of readAnswerEvents(reader)) {
      answer = events.reduce(growAnswer, answer);
      writer.ask();
      if (answer.hasFailed) limit ??= setTimeout(() => reader.cancel(), RESULT_AFTER_ERROR_MS);
    }
  } catch {
    // The connection broke. What has come stays, with a note that it isn't all.
    if (hasContent(answer)) answer = growAnswer(answer, { type: 'failure', text: '' });
  } finally {
    clearTimeout(limit);
  }
  if (!hasContent(answer)) throw new HttpError(500, { message: translate('chat:streaming_error') }, false);
  answer = { ...answer, isReasoningActive: false };
  await writer.finish();
  settleAnswer(chat, message.id);
  // What is missing can be asked for again.
  if (answer.hasFailed && !answer.isFinal) updateSend(chat, { error: new HttpError(500, undefined, false) });
}

function beginAnswer(place: ChatPlace, message: ChatMessage, answeringModel?: string): void {
  const chat = findChat(place);
  if (!chat) return;
  const send = { ...chat.send, isAwaitingAnswer: false, isStreamRunning: true };
  const model = modelAfter(chat.model, message.chatModel, answeringModel);
  addMessage(place, message);
  bringForward(place, { send, model });
}

/** Only the growing message gets a new object. */
function writeAnswer(place: ChatPlace, messageId: string, answer: GrowingAnswer): void {
  const { text, reasoning, isReasoningActive, model, questions, hasFailed, isFinal } = answer;
  const notice = hasFailed && !isFinal ? `\n\n**${translate('chat:streaming_error')}**` : '';
  updateChat(place, (chat) => ({
    messages: chat.messages.map((message) => {
      if (message.id !== messageId) return message;
      const chatModel = model ?? message.chatModel;
      return { ...message, text: text + notice, reasoning, isReasoningActive, chatModel, buttons: questions };
    }),
    ...(hasFailed && !chat.send.hasStreamingError && { send: { ...chat.send, hasStreamingError: true } }),
  }));
}

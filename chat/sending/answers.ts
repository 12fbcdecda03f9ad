// The two roads on which an answer comes into its chat: written before the user's eyes, or whole when it is ready.
import { sleep } from '~/foundation/format/sleep';
import type { ByteReader } from '~/foundation/http/httpClient';
import { HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { refetchUser, userStore } from '~/foundation/shell/user';
import type { ChatMessage } from '~/messages/types';
import { addMessage, bringForward, chatStore, countChats, findChat, updateChat } from '../chatStore';
import { createMessage } from '../newMessage';
import type { Chat, SendMessageBody } from '../types';
import { EMPTY_ANSWER, type GrowingAnswer, growAnswer, hasContent, readAnswerEvents } from './answerStream';
import { notifyAnswerInBackground } from './backgroundNotice';
import { createFrameWriter } from './frameWriter';
import { breakNotice, brokenOff, checkEnd, findLostAnswer, lookAtQuestion, lookForRest } from './lostAnswers';
import { requestAnswer, streamMessage } from './messageApi';
import { showOthers } from './messageIds';
import { answerTo, moveQuestion } from './questionStates';
import { sayAnswer } from './sayAnswer';

/** The service stores an answer shortly after its last word. */
const ID_WAITS_MS = [500, 2500];
/** After an error the whole text may still follow, but not for long. */
const RESULT_AFTER_ERROR_MS = 2000;
/** A connection may die without a word. */
const SILENCE_MS = 30_000;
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

const requests = new Map<string, AbortController>();

/** Why a request is given up whose answer the service has, and this page will never hear. */
const SILENT = brokenOff();

/** Calls back whenever nothing has been heard for so long. */
function watchSilence(onSilence: () => void) {
  let timer = setInterval(onSilence, SILENCE_MS);
  const stop = () => clearInterval(timer);
  const hear = () => {
    stop();
    timer = setInterval(onSilence, SILENCE_MS);
  };
  return { hear, stop };
}

/** For a chat that is gone: nobody will read its answer. */
export const giveUpAnswer = (key: string): void => requests.get(key)?.abort();

/** Brings the answer to a question into its chat. Never rejects: resolves with the reason why no answer came. */
export async function fetchAnswer(
  chat: Chat,
  question: ChatMessage,
  body: SendMessageBody,
): Promise<HttpError | undefined> {
  const { key } = chat;
  const request = new AbortController();
  const silence = watchSilence(async () => {
    const state = await lookAtQuestion(key, question.id).catch(() => undefined);
    if (state === 'answered') request.abort(SILENT);
  });
  requests.set(key, request);
  try {
    if (isStreamed(chat)) await showStream(chat, question.id, await streamMessage(body, request.signal), silence.hear);
    else await showWholeAnswer(chat, question.id, body, request.signal);
    return undefined;
  } catch (cause) {
    const failure = toHttpError(cause);
    const isGivenUp = request.signal.aborted && request.signal.reason !== SILENT;
    return !isRefusal(failure) && !isGivenUp && (await findLostAnswer(key, question.id)) ? undefined : failure;
  } finally {
    silence.stop();
    requests.delete(key);
  }
}

/** The service may have let another model answer; the user may have chosen another, too, and then his choice holds. */
const modelAfter = (model: string, asked: string | undefined, answering: string | undefined): string =>
  model === asked && answering ? answering : model;

async function showWholeAnswer(
  chat: Chat,
  questionId: string,
  body: SendMessageBody,
  signal: AbortSignal,
): Promise<void> {
  const { answer, chatModel, potentialQuestions } = await requestAnswer(body, signal);
  updateChat(chat.key, ({ model }) => ({ model: modelAfter(model, chat.model, chatModel) }));
  const message = createMessage({ text: answer, isAssistant: true, chatModel, buttons: potentialQuestions });
  receiveAnswer(chat.key, questionId, message);
}

/** Whoever has only begun isn't disturbed. */
const isNoticed = (chat: Chat): boolean => chat.messages.length > FEW || countChats(chatStore.getState()) > FEW;

/** A streamed answer comes without a notice; what is said about photos isn't streamed. */
export const mayBeNoticed = (chat: Chat, hasPhotos: boolean): boolean =>
  isNoticed(chat) && (hasPhotos || !isStreamed(chat));

/** Adds a finished answer, and says so where the user doesn't see it come. */
export function receiveAnswer(key: string, questionId: string, answer: ChatMessage): void {
  const chat = findChat(key);
  if (!chat) return;
  addMessage(key, answer);
  bringForward(key);
  moveQuestion(key, questionId, 'answered');
  if (isNoticed(chat)) notifyAnswerInBackground(translate('chat:notification_message'), answer.text);
  settleAnswer(key, answer.id);
}

/** What remains to be done once an answer is complete. */
function settleAnswer(key: string, answerId: string): void {
  // The window that shows the chat takes the mark away before anyone sees it.
  updateChat(key, { hasUnreadMessage: true });
  if (findChat(key)?.assistant) refetchUser();
  learnAnswerId(key, answerId);
}

async function learnAnswerId(key: string, answerId: string): Promise<void> {
  for (const wait of ID_WAITS_MS) {
    await sleep(wait);
    // Without its id an answer can still be read, and the next action on the chat asks for it again.
    await showOthers(key).catch(() => {});
    if (findChat(key)?.messages.find(({ id }) => id === answerId)?.messageId !== undefined) return;
  }
}

async function showStream(chat: Chat, questionId: string, reader: ByteReader, onPiece: () => void): Promise<void> {
  const message = createMessage({ text: '', isAssistant: true, chatModel: chat.model });
  let answer = EMPTY_ANSWER;
  let isShown = false;
  const writer = createFrameWriter(() => {
    if (!hasContent(answer)) return;
    if (!isShown) beginAnswer(chat.key, message, answer.model);
    if (!isShown) moveQuestion(chat.key, questionId, 'answering');
    isShown = true;
    writeAnswer(chat.key, message.id, answer);
  });

  let isBroken = false;
  let limit: ReturnType<typeof setTimeout> | undefined;
  try {
    for await (const events of readAnswerEvents(reader)) {
      onPiece();
      answer = events.reduce(growAnswer, answer);
      writer.ask();
      if (answer.hasFailed) limit ??= setTimeout(() => reader.cancel(), RESULT_AFTER_ERROR_MS);
    }
  } catch {
    // The connection broke. What has come stays, with a note that it isn't all.
    isBroken = true;
    if (hasContent(answer)) answer = growAnswer(answer, { type: 'failure', text: '' });
  } finally {
    clearTimeout(limit);
  }
  if (!hasContent(answer)) throw new HttpError(500, { message: translate('chat:streaming_error') }, false);
  answer = { ...answer, isReasoningActive: false };
  await writer.finish();
  settleAnswer(chat.key, message.id);
  const { hasEnded, hasFailed, isFinal } = answer;
  if (isBroken && !isFinal) return lookForRest(chat.key, questionId);
  // What is missing can be asked for again.
  const error = hasFailed && !isFinal ? brokenOff() : null;
  moveQuestion(chat.key, questionId, hasEnded && !hasFailed ? 'answered' : 'failed', error);
  if (!hasEnded && !hasFailed) void checkEnd(chat.key, questionId);
  // The service has sent the whole text after its own failure.
  if (hasFailed && isFinal) sayAnswer(chat.key, answerTo(chat.key, questionId));
}

function beginAnswer(key: string, message: ChatMessage, answeringModel?: string): void {
  const chat = findChat(key);
  if (!chat) return;
  addMessage(key, message);
  bringForward(key, { model: modelAfter(chat.model, message.chatModel, answeringModel) });
}

/** Only the growing message gets a new object. */
function writeAnswer(key: string, messageId: string, answer: GrowingAnswer): void {
  const { text, reasoning, isReasoningActive, model, questions, hasFailed, isFinal } = answer;
  const notice = hasFailed && !isFinal ? breakNotice() : '';
  updateChat(key, (chat) => ({
    messages: chat.messages.map((message) => {
      if (message.id !== messageId) return message;
      const chatModel = model ?? message.chatModel;
      return { ...message, text: text + notice, reasoning, isReasoningActive, chatModel, buttons: questions };
    }),
    ...(hasFailed && !chat.send.hasStreamingError && { send: { ...chat.send, hasStreamingError: true } }),
  }));
}

// Sends a question and receives its answer, which is either streamed or arrives complete.

import { describePictures } from '~/attachments/attachments';
import type { Photo } from '~/attachments/keptFiles';
import type { ByteReader } from '~/foundation/http/httpClient';
import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { closeUnfinishedCode } from '~/messages/answer/markdownBlocks';
import type { ChatMessage } from '~/messages/types';
import { findChat, updateMessage, updateSendState } from '../chatStore';
import { createNoAnswerError, requestAnswer, streamMessage } from '../messageApi';
import { createMessage } from '../newMessage';
import { hasStreamedAnswers } from '../questions/answerKinds';
import { changeQuestion, findOpenQuestion, keepFirstWords } from '../questions/questionsUnderWay';
import type { Chat, SendMessageBody } from '../types';
import { applyAnswerEvent, EMPTY_ANSWER, type GrowingAnswer, hasContent, readAnswerEvents } from './answerStream';
import { createFrameWriter } from './frameWriter';
import { noteAnswerProgress, watchQuestion } from './openQuestions';
import { addAnswer, finishAnswer, receiveAnswer, takeOverModel } from './receiveAnswer';
import { setQuestionState } from './setQuestionState';

/**
 * After an error in a stream, the service may still send the whole text. The client waits no longer than this for it.
 */
const RESULT_AFTER_ERROR_MS = 2000;

/** Creates the error for an answer that has failed or is empty. "Repeat" can then send the question again at once. */
const failed = () => new HttpError(500, { message: translate('common:unknown_error_repeat') });

/**
 * Sends a question and waits for its outcome. Resolves with the reason if no answer came. `hasLeft` tells whether the
 * question had left the device when the connection broke.
 */
function sendAndWatch(key: string, id: string, ask: (signal: AbortSignal) => Promise<void>, hasLeft = () => true) {
  const request = new AbortController();
  const end = () => request.abort();
  // The request is aborted when the device goes offline, because the browser may keep the request open for long,
  // without an error.
  window.addEventListener('offline', end, { signal: request.signal });
  const requestEnd = ask(request.signal).then(createNoAnswerError, (cause) => {
    const failure = toHttpError(cause);
    if (failure.isAnswered) return failure;
    // If the question seems not to have left the device, the user can send it again at once. The client still polls for
    // the answer, because browsers can report the end of an upload late. If the answer has been found meanwhile, the
    // question's state stays as it is.
    if (!hasLeft() && findOpenQuestion(key, id)) setQuestionState(key, id, 'inVain', failure);
    return failure;
  });
  return watchQuestion(key, id, requestEnd).finally(end);
}

/** Sends a question without photos, and adds the answer to the chat. Resolves with an error if the question fails. */
export const fetchAnswer = (chat: Chat, { id }: ChatMessage, body: SendMessageBody) =>
  sendAndWatch(chat.key, id, async (signal) => {
    if (hasStreamedAnswers(chat)) return showStream(chat, id, await streamMessage(body, signal));
    const answer = await requestAnswer(body, signal);
    // The service creates a job only for an answer that takes long, whichever model writes it.
    if (answer && 'jobId' in answer) changeQuestion(chat.key, id, { jobId: answer.jobId, kind: 'slow' });
    else if (!answer?.answer) throw failed();
    else receiveAnswer(chat.key, id, answer);
  });

/**
 * Sends pictures, with or without a question about them, and adds the answer to the chat. Resolves with an error if
 * that fails.
 */
export function fetchPhotoAnswer(chat: Chat, { id }: ChatMessage, pictures: readonly Photo[], text: string) {
  // Whether all photos have left the device. This value isn't stored with the question, because browsers can report the
  // end of an upload late. After a reload, a stored `false` could be wrong: the service may already have the photos.
  let hasLeft = false;
  const onSent = () => {
    hasLeft = true;
    // The wait for the answer begins now, because the service can't answer before it has the photos.
    changeQuestion(chat.key, id, { sentAt: Date.now() });
  };
  const ask = async (signal: AbortSignal) => {
    const answer = await describePictures(chat.id, pictures, text, { signal, onSent });
    if (!answer) throw failed();
    receiveAnswer(chat.key, id, { answer, chatModel: chat.model });
  };
  return sendAndWatch(chat.key, id, ask, () => hasLeft);
}

async function showStream(chat: Chat, questionId: string, reader: ByteReader): Promise<void> {
  const { key } = chat;
  const message = createMessage({ text: '', isAssistant: true });
  let answer: GrowingAnswer = { ...EMPTY_ANSWER, model: chat.model };
  let shownModel = answer.model;
  const writer = createFrameWriter(() => {
    const shown = findChat(key)?.messages.find(({ id }) => id === message.id);
    // Polling may have found the complete answer meanwhile, or the question may have been removed.
    const isOver = shown ? shown.heard === undefined : !findOpenQuestion(key, questionId);
    if (!hasContent(answer) || isOver) return;
    if (!shown) {
      addAnswer(key, questionId, { ...message, chatModel: answer.model }, shownModel);
      setQuestionState(key, questionId, 'answering');
    } else if (answer.model !== shownModel) takeOverModel(key, shownModel, answer.model);
    shownModel = answer.model;
    writeAnswer(key, message.id, answer);
    keepFirstWords(key, questionId, answer.text);
  });

  let isBroken = false;
  let limit: ReturnType<typeof setTimeout> | undefined;
  try {
    for await (const events of readAnswerEvents(reader)) {
      noteAnswerProgress(key, questionId);
      answer = events.reduce(applyAnswerEvent, answer);
      writer.requestWrite();
      if (answer.hasFailed) limit ??= setTimeout(() => reader.cancel(), RESULT_AFTER_ERROR_MS);
    }
  } catch {
    // The connection broke. The text that has arrived stays, with a note that it is incomplete.
    isBroken = true;
    if (hasContent(answer) && !answer.hasEnded) answer = applyAnswerEvent(answer, { type: 'failure', text: '' });
  } finally {
    clearTimeout(limit);
  }
  // Polling may have found the answer meanwhile, or the question may have been removed.
  if (!findOpenQuestion(key, questionId)) throw createNoAnswerError();
  if (!hasContent(answer)) throw answer.hasEnded ? failed() : createNoAnswerError();
  answer = { ...answer, isReasoningActive: false };
  writer.finish();
  finishAnswer(key, questionId);
  const isHalf = answer.hasFailed && !answer.isFinal;
  // After an incomplete answer, the user can ask the next question at once, or press "Repeat".
  if (isHalf) setQuestionState(key, questionId, isBroken ? 'lost' : 'failing', createNoAnswerError());
  // `ending` means that the answer seems complete, but the service hasn't confirmed its end. Over HTTP/1.1, a broken
  // connection may look like the end of the answer.
  else setQuestionState(key, questionId, answer.hasEnded ? 'answered' : 'ending');
  // After an error in the stream, the buttons "Rephrase" and "Continue" stay hidden until the next question, even if
  // the whole text has arrived after the error.
  if (answer.hasFailed) updateSendState(key, { hasStreamingError: true });
  if (isHalf && !isBroken) throw failed();
}

function writeAnswer(key: string, messageId: string, answer: GrowingAnswer): void {
  const { text, reasoning, isReasoningActive, model, questions, hasFailed, isFinal } = answer;
  const notice = hasFailed && !isFinal && `\n\n**${translate('chat:streaming_error')}**`;
  updateMessage(key, messageId, {
    text: notice ? closeUnfinishedCode(text) + notice : text,
    heard: text,
    reasoning,
    isReasoningActive,
    chatModel: model,
    buttons: questions,
  });
}

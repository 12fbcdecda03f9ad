// The two roads on which an answer comes into its chat: written before the user's eyes, or whole when it is ready.

import { describePictures } from '~/attachments/attachments';
import type { Photo } from '~/attachments/keptFiles';
import type { ByteReader } from '~/foundation/http/httpClient';
import { HttpError, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { closeUnfinishedCode } from '~/messages/answer/markdownBlocks';
import type { ChatMessage } from '~/messages/types';
import { findChat, updateMessage, updateSendState } from '../chatStore';
import { createMessage } from '../newMessage';
import { hasStreamedAnswers } from '../questions/answerKinds';
import { changeQuestion, findOpenQuestion, keepFirstWords } from '../questions/questionsUnderWay';
import { setQuestionState } from '../questions/setQuestionState';
import type { Chat, SendMessageBody } from '../types';
import { applyAnswerEvent, EMPTY_ANSWER, type GrowingAnswer, hasContent, readAnswerEvents } from './answerStream';
import { createFrameWriter } from './frameWriter';
import { createNoAnswerError, requestAnswer, streamMessage } from './messageApi';
import { noteAnswerProgress, watchQuestion } from './openQuestions';
import { addAnswer, finishAnswer, receiveAnswer } from './receiveAnswer';

/** After an error the whole text may still follow, but not for long. */
const RESULT_AFTER_ERROR_MS = 2000;

const failed = () => new HttpError(500, { message: translate('common:unknown_error_repeat') });

/** Resolves with the reason why no answer came. `hasLeft` is asked when the line breaks. */
function sendAndWatch(key: string, id: string, ask: (signal: AbortSignal) => Promise<void>, hasLeft = () => true) {
  const request = new AbortController();
  const end = () => request.abort();
  // What is open then may stay silent for long.
  window.addEventListener('offline', end, { signal: request.signal });
  const isOffline = navigator.onLine === false;
  const line = ask(request.signal).then(createNoAnswerError, (cause) => {
    const failure = toHttpError(cause);
    if (failure.isAnswered) return failure;
    // What is asked offline never leaves, unless the line has come back since: that is as good as a refusal.
    if (isOffline && !navigator.onLine && !request.signal.aborted) return failed();
    // Browsers may be late to say that it has left. So it is looked for all the same, but nobody has to wait for that.
    // Its answer may have been found meanwhile.
    if (!hasLeft() && findOpenQuestion(key, id)) setQuestionState(key, id, 'inVain', failure);
    return failure;
  });
  return watchQuestion(key, id, line).finally(end);
}

export const fetchAnswer = (chat: Chat, { id }: ChatMessage, body: SendMessageBody) =>
  sendAndWatch(chat.key, id, async (signal) => {
    if (hasStreamedAnswers(chat)) return showStream(chat, id, await streamMessage(body, signal));
    const answer = await requestAnswer(body, signal);
    // Whichever model is at work, it takes its time then.
    if ('jobId' in answer) changeQuestion(chat.key, id, { jobId: answer.jobId, kind: 'slow' });
    else receiveAnswer(chat.key, id, answer);
  });

/** What the service sees in the pictures, or its answer to the question about them. */
export function fetchPhotoAnswer(chat: Chat, { id }: ChatMessage, pictures: readonly Photo[], text: string) {
  // Not kept for the next page: the service may have the photos before the browser says so.
  let hasLeft = false;
  const onSent = () => {
    hasLeft = true;
    // Until now nobody can have begun to answer.
    changeQuestion(chat.key, id, { sentAt: Date.now() });
  };
  const ask = async (signal: AbortSignal) => {
    const answer = await describePictures(chat.id, pictures, text, { signal, onSent });
    if (!answer) throw createNoAnswerError();
    receiveAnswer(chat.key, id, { answer, chatModel: chat.model });
  };
  return sendAndWatch(chat.key, id, ask, () => hasLeft);
}

async function showStream(chat: Chat, questionId: string, reader: ByteReader): Promise<void> {
  const { key } = chat;
  const message = createMessage({ text: '', isAssistant: true });
  let answer: GrowingAnswer = { ...EMPTY_ANSWER, model: chat.model };
  const writer = createFrameWriter(() => {
    const shown = findChat(key)?.messages.find(({ id }) => id === message.id);
    // The whole answer may stand here by now, or the question be gone.
    const isOver = shown ? shown.heard === undefined : !findOpenQuestion(key, questionId);
    if (!hasContent(answer) || isOver) return;
    if (!shown) {
      addAnswer(key, questionId, { ...message, chatModel: answer.model }, chat.model);
      setQuestionState(key, questionId, 'answering');
    }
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
    // The connection broke. What has come stays, with a note that it isn't all.
    isBroken = true;
    if (hasContent(answer) && !answer.hasEnded) answer = applyAnswerEvent(answer, { type: 'failure', text: '' });
  } finally {
    clearTimeout(limit);
  }
  // It may have been found meanwhile, or its question be gone.
  if (!hasContent(answer) || !findOpenQuestion(key, questionId)) throw createNoAnswerError();
  answer = { ...answer, isReasoningActive: false };
  writer.finish();
  finishAnswer(key, questionId);
  const isHalf = answer.hasFailed && !answer.isFinal;
  // Half an answer holds nobody up, and what is missing can be asked for again. Over HTTP/1.1 a connection that breaks may
  // look like the end.
  if (isHalf) setQuestionState(key, questionId, isBroken ? 'lost' : 'failing', createNoAnswerError());
  else setQuestionState(key, questionId, answer.hasEnded ? 'answered' : 'ending');
  // Until the next question, even where the whole text came after all.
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

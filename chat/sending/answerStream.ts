// Reads a streamed answer: a series of JSON objects, which the network can cut at any byte.
import type { ByteReader } from '~/foundation/http/httpClient';
import { createObjectScanner } from './answerScanner';

type AnswerEvent =
  | { type: 'model'; model: string }
  | { type: 'text'; text: string }
  | { type: 'reasoning'; text: string }
  | { type: 'failure'; text: string }
  | { type: 'result'; text: string; questions: string[] };

/** Yields the events in each piece of the response, until the response ends. Throws if the connection breaks. */
export async function* readAnswerEvents(reader: ByteReader): AsyncGenerator<AnswerEvent[]> {
  const scanner = createObjectScanner();
  for await (const text of decodeUtf8(reader)) {
    const events = scanner.push(text).flatMap(toAnswerEvent);
    if (events.length > 0) yield events;
  }
}

async function* decodeUtf8(reader: ByteReader): AsyncGenerator<string> {
  const decoder = new TextDecoder();
  for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
    yield decoder.decode(piece.value, { stream: true });
  }
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

function toAnswerEvent(object: unknown): AnswerEvent[] {
  const { type, data, ...rest } = object as Record<string, unknown>;
  if ('mainText' in rest || 'questions' in rest) return [toResult(rest)];
  switch (type) {
    case 'botType':
      return [{ type: 'model', model: textOf(data) }];
    case 'chunk':
      return [{ type: 'text', text: textOf(data) }];
    case 'reasoningContent':
      return [{ type: 'reasoning', text: textOf(data) }];
    case 'streamingError':
      return [{ type: 'failure', text: textOf(data) }];
    case 'finalResult':
      return [data && typeof data === 'object' ? toResult(data) : { type: 'failure', text: '' }];
    default:
      return [];
  }
}

function toResult({ mainText, questions }: { mainText?: unknown; questions?: unknown }): AnswerEvent {
  const texts = Array.isArray(questions) ? questions.filter((question) => typeof question === 'string') : [];
  return { type: 'result', text: textOf(mainText), questions: texts };
}

/** An answer as far as it has arrived. */
export interface GrowingAnswer {
  text: string;
  reasoning: string;
  isReasoningActive: boolean;
  model?: string;
  questions?: string[];
  hasFailed: boolean;
  /** The service has confirmed the end of the answer. */
  hasEnded: boolean;
  /** The service has sent the whole text at the end. It replaces the text that arrived in pieces. */
  isFinal: boolean;
}

/** An answer of which nothing has arrived yet. */
export const EMPTY_ANSWER: GrowingAnswer = {
  text: '',
  reasoning: '',
  isReasoningActive: false,
  hasFailed: false,
  hasEnded: false,
  isFinal: false,
};

/**
 * Returns the answer with the next event of its stream added. Events are added one at a time, so that the result
 * doesn't depend on how the network has grouped them.
 */
export function applyAnswerEvent(answer: GrowingAnswer, event: AnswerEvent): GrowingAnswer {
  switch (event.type) {
    case 'model':
      return event.model ? { ...answer, model: event.model } : answer;
    case 'text':
      if (answer.isFinal || answer.hasFailed) return answer;
      return { ...answer, text: answer.text + event.text };
    case 'reasoning':
      if (answer.isFinal || answer.hasFailed || !event.text) return answer;
      return { ...answer, reasoning: answer.reasoning + event.text, isReasoningActive: true };
    case 'failure':
      if (answer.isFinal || answer.hasFailed) return { ...answer, hasFailed: true };
      return { ...answer, text: answer.text + event.text, isReasoningActive: false, hasFailed: true };
    case 'result': {
      const questions = answer.questions ?? (event.questions.length > 0 ? event.questions : undefined);
      if (answer.isFinal || !event.text) return { ...answer, questions, hasEnded: true };
      return { ...answer, text: event.text, questions, isReasoningActive: false, hasEnded: true, isFinal: true };
    }
  }
}

/** Returns whether the chat can show anything of the answer: text, reasoning or an error. */
export const hasContent = ({ text, reasoning, hasFailed }: GrowingAnswer): boolean =>
  text !== '' || reasoning !== '' || hasFailed;

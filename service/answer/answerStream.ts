// Streams an answer as a sequence of JSON objects. Unless a test's script sets the pieces, they end at random bytes, as
// they can in a real network.
import { randomInt } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Answer } from './answers';

/** Set by a test to control the next answers. */
export interface AnswerScript {
  /**
   * Replaces the answer's text. The answer then has no reasoning and no suggested questions, unless `reasoning` and
   * `questions` are set, too.
   */
  text?: string;
  reasoning?: string;
  questions?: string[];
  /** The number of pieces in which the text is sent. */
  pieces?: number;
  /** The pause before each piece. */
  pieceMs?: number;
  /** The pieces of the response's body, in base64. The body then contains nothing else. */
  chunks?: string[];
  /** The text of an error event that ends the answer. */
  error?: string;
  /** Drops the connection after this number of pieces. */
  cutAfter?: number;
  /** How long an answer takes that isn't streamed. */
  jobMs?: number;
  /** The number of answers that this script applies to. */
  times: number;
}

interface StreamPiece {
  bytes: Uint8Array;
  pauseMs: number;
}

const encoder = new TextEncoder();
const WORDS_AT_ONCE = 3;

function event(type: string, data: unknown): string {
  return JSON.stringify({ type, data });
}

function lastEvent({ text, questions }: Answer): string {
  return event('finalResult', { mainText: text, questions });
}

/** Splits a text into groups of a few words. Each group includes the spaces before its words. */
function splitWords(text: string): string[] {
  return text.match(new RegExp(`(?:\\s*\\S+){1,${WORDS_AT_ONCE}}\\s*?`, 'g')) ?? [];
}

/** Cuts texts at random bytes, also inside a character. */
function* cutAnywhere(texts: Iterable<string>): Generator<Uint8Array> {
  let rest = new Uint8Array();
  for (const text of texts) {
    const bytes = Buffer.concat([rest, encoder.encode(text)]);
    const end = randomInt(1, bytes.length + 1);
    yield bytes.subarray(0, end);
    rest = bytes.subarray(end);
  }
  yield rest;
}

/** Creates the pieces of an answer at a changing speed, with about a hundred words per second. */
export function* createRealisticPieces(answer: Answer, pieceMs?: number): Generator<StreamPiece> {
  const events = [
    event('botType', answer.model),
    ...splitWords(answer.reasoning).map((words) => event('reasoningContent', words)),
    ...splitWords(answer.text).map((words) => event('chunk', words)),
    lastEvent(answer),
  ];
  for (const bytes of cutAnywhere(events)) yield { bytes, pauseMs: pieceMs ?? randomInt(16, 40) };
}

/** Creates exactly `count` pieces. The first one also names the model, and the last one also ends the answer. */
function* countedPieces(answer: Answer, count: number, pieceMs: number, error?: string): Generator<StreamPiece> {
  for (let index = 0; index < count; index += 1) {
    const from = Math.floor((answer.text.length * index) / count);
    const to = Math.floor((answer.text.length * (index + 1)) / count);
    const events = [event('chunk', answer.text.slice(from, to))];
    if (index === 0) {
      if (answer.reasoning) events.unshift(event('reasoningContent', answer.reasoning));
      events.unshift(event('botType', answer.model));
    }
    if (index === count - 1) events.push(error === undefined ? lastEvent(answer) : event('streamingError', error));
    yield { bytes: encoder.encode(events.join('')), pauseMs: pieceMs };
  }
}

/** Creates the pieces of an answer as the test's script demands. */
export function createScriptedPieces(answer: Answer, script: AnswerScript): Iterable<StreamPiece> {
  const { chunks, pieces, pieceMs, error } = script;
  if (chunks) return chunks.map((chunk) => ({ bytes: Buffer.from(chunk, 'base64'), pauseMs: pieceMs ?? 0 }));
  if (pieces === undefined && error === undefined) return createRealisticPieces(answer, pieceMs);
  return countedPieces(answer, pieces ?? 1, pieceMs ?? 0, error);
}

interface StreamOptions {
  cutAfter?: number;
  /** Drops the connection. */
  drop: () => void;
  /**
   * Runs once, when the answer is complete. If the client disconnects, the service still finishes the answer, at the
   * same speed.
   */
  onEnd: () => void;
}

/** Returns a response body that sends the pieces with their pauses. Drops the connection after `cutAfter` pieces. */
export function streamPieces(pieces: Iterable<StreamPiece>, { cutAfter, drop, onEnd }: StreamOptions) {
  const iterator = pieces[Symbol.iterator]();
  let sent = 0;
  const writeOn = async () => {
    for (let next = iterator.next(); !next.done; next = iterator.next()) await sleep(next.value.pauseMs);
    onEnd();
  };
  return new ReadableStream<Uint8Array>({
    async pull(controller) {
      if (sent === cutAfter) {
        // Waits until the sent bytes have left the machine. Otherwise they could be lost with the connection.
        await sleep(50);
        void writeOn();
        drop();
        controller.close();
        return;
      }
      const { value: piece, done } = iterator.next();
      if (done) {
        onEnd();
        controller.close();
        return;
      }
      if (piece.pauseMs > 0) await sleep(piece.pauseMs);
      sent += 1;
      controller.enqueue(piece.bytes);
    },
    cancel: writeOn,
  });
}

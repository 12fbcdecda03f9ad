// What becomes of a question from the press of a button to its answer. Each state says what the window of its chat shows,
// and where the question is: there the next page looks for it, should this one go.
//
// A question's life:
// - "↑" writes it down as `preparing`: its chat may still have to be made, or its links be asked about.
// - It leaves as `sent`, and from then on nobody pays for it twice because something was lost. Its answer comes word by word
//   (`answering`), or whole; once that is here it is `answered`, and it is forgotten when the service has both.
// - Where nothing is heard, the service is asked for its messages, again and again. After `ANSWER_TIMEOUT_MS` the user is told that
//   no answer comes (`lost`), and it is looked for on.
// - "Repeat" looks, too (`sought`). Whoever presses it again after that wait was in vain (`inVain`) has it asked anew:
//   it is `preparing` once more, and `answered` at once where a last look finds its answer.
// - The service can refuse it (`refused`) or fail (`failing`, and after a last look `failed` or `refused`).
// - When the page goes, the next one finds it as `left`, and looks for it or puts it back into the composer.
//
// Words that mean one thing each:
// - The *line* is the request on which the answer comes. It is open or gone; that it is gone says nothing about the answer.
// - A question is *open* until its whole answer is here, it was refused or deleted, or nothing can come any more.
// - `after`: the service's id of the last message above it when it left. What has a lower one is neither it nor its answer.
// - `begun`: the first words of its answer that came on its line, by which that is found among the stored ones.
// - `place`: where the next page finds it.
// A chat goes by its `key` for as long as the page lives, and by its `id` at the service, which is 0 until it has been made.

import { IDLE_SEND_STATE } from '../newChat';
import type { SendState } from '../types';

/** A connection may die without a word: whoever has heard nothing for so long looks at the service. */
export const MAX_SILENCE_MS = 30_000;
/** Where each of several answers has a line of its own, a browser may have none left for a look. */
export const MAX_REQUEST_MS = 20_000;
/** So late the user is told that no answer comes: on an open line only after a silence and a look. */
export const ANSWER_TIMEOUT_MS = 55_000;
/** So long "Repeat" looks for the answer. Whoever presses it again after that pays anew. */
export const REPEAT_SEARCH_MS = ANSWER_TIMEOUT_MS;

interface StateProperties {
  shown: Partial<SendState>;
  /** "open": the service may have it, and its answer is looked for there. "closed": here nothing more is looked for. */
  place: 'in the composer' | 'open' | 'closed' | 'nowhere';
  /** After how long without a sign of its answer the user is told. */
  answerTimeoutMs?: number;
  /** "Repeat" asks anew. Else it looks for the answer first. */
  canBeSentAgain?: boolean;
}

const AWAITED = { isAwaitingAnswer: true, isStreamRunning: false };
const WRITTEN = { isAwaitingAnswer: false, isStreamRunning: true };
const ENDED = { isAwaitingAnswer: false, isStreamRunning: false };

const STATES = {
  /** Something comes first: its chat is made, links are asked about, what it replaces is deleted. */
  preparing: { shown: AWAITED, place: 'in the composer' },
  /** By this page or an earlier one. */
  sent: { shown: AWAITED, place: 'open', answerTimeoutMs: ANSWER_TIMEOUT_MS },
  answering: { shown: WRITTEN, place: 'open' },
  /** What looks like the end of its answer may be that of the connection. */
  ending: { shown: ENDED, place: 'open', answerTimeoutMs: 5000 },
  /** The user was told that no whole answer came, and nobody knows what the service did. */
  lost: { shown: ENDED, place: 'open' },
  /** "Repeat" was pressed: that looks for the answer first. */
  sought: { shown: AWAITED, place: 'open', answerTimeoutMs: REPEAT_SEARCH_MS },
  /** That wait, too, was in vain; or the question seems never to have left. */
  inVain: { shown: ENDED, place: 'open', canBeSentAgain: true },
  /** The service has failed, and a last look tells what it has. */
  failing: { shown: ENDED, place: 'open', canBeSentAgain: true },
  /** The service doesn't have it, nor will it: it has said so, or wasn't reached and doesn't know it. */
  refused: { shown: ENDED, place: 'in the composer' },
  /** The service has it, and nothing more comes. */
  failed: { shown: ENDED, place: 'nowhere' },
  /** Kept until the service has its answer, too. */
  answered: { shown: IDLE_SEND_STATE, place: 'closed' },
  /** Back in the composer, deleted, handed on, or about to be asked again. */
  settled: { shown: IDLE_SEND_STATE, place: 'nowhere' },
  /** An earlier page has asked it. What has become of it is found out once the chat's messages are there. */
  left: { shown: {}, place: 'closed' },
} satisfies Record<string, StateProperties>;

export type QuestionState = keyof typeof STATES;

/** Another version may have kept a state that this one doesn't know. */
export const propertiesOfState = (state: QuestionState): StateProperties => STATES[state] ?? STATES.left;

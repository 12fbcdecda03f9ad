// What becomes of a question from the press of a button to its answer. Each state says what the window of its chat shows,
// and where the question is: there the next page looks for it, should this one go.
import { IDLE } from '../newChat';
import type { SendState } from '../types';

/** A connection may die without a word: whoever has heard nothing for so long looks at the service. */
export const SILENCE_MS = 30_000;
/** Where each of several answers has a line of its own, a browser may have none left for a look. */
export const LONGEST_LOOK_MS = 20_000;
/** So late the user is told that no answer comes: on an open line only after a silence and a look. */
export const PATIENCE_MS = 55_000;

interface Meaning {
  shown: Partial<SendState>;
  /** "open": the service may have it, and its answer is looked for there. "closed": here nothing more is looked for. */
  place: 'in the composer' | 'open' | 'closed' | 'nowhere';
  /** After how long without a sign of its answer the user is told. */
  patienceMs?: number;
  /** "Repeat" asks anew. Else it looks for the answer first. */
  isGivenUp?: boolean;
}

const AWAITED = { isAwaitingAnswer: true, isStreamRunning: false };
const WRITTEN = { isAwaitingAnswer: false, isStreamRunning: true };
const ENDED = { isAwaitingAnswer: false, isStreamRunning: false };

const STATES = {
  /** Something comes first: its chat is made, links are asked about, what it replaces is deleted. */
  preparing: { shown: AWAITED, place: 'in the composer' },
  /** By this page or an earlier one. */
  sent: { shown: AWAITED, place: 'open', patienceMs: PATIENCE_MS },
  answering: { shown: WRITTEN, place: 'open' },
  /** What looks like the end of its answer may be that of the connection. */
  ending: { shown: ENDED, place: 'open', patienceMs: 5000 },
  /** The user was told that no whole answer came, and nobody knows what the service did. */
  lost: { shown: ENDED, place: 'open' },
  /** "Repeat" was pressed: that looks for the answer first. */
  sought: { shown: AWAITED, place: 'open', patienceMs: PATIENCE_MS },
  /** That wait, too, was in vain. */
  inVain: { shown: ENDED, place: 'open', isGivenUp: true },
  /** The service has failed, and a last look tells what it has. */
  failing: { shown: ENDED, place: 'open', isGivenUp: true },
  /** The service doesn't have it, nor will it. */
  refused: { shown: ENDED, place: 'in the composer' },
  /** The service has it, and nothing more comes. */
  failed: { shown: ENDED, place: 'nowhere' },
  /** Kept until the service has its answer, too. */
  answered: { shown: IDLE, place: 'closed' },
  /** Back in the composer, deleted, handed on, or about to be asked again. */
  settled: { shown: IDLE, place: 'nowhere' },
  /** An earlier page has asked it. What has become of it is found out once the chat's messages are there. */
  left: { shown: {}, place: 'closed' },
} satisfies Record<string, Meaning>;

export type QuestionState = keyof typeof STATES;

/** Another version may have kept a state that this one doesn't know. */
export const meaningOf = (state: QuestionState): Meaning => STATES[state] ?? STATES.left;

// What becomes of a question from the press of a button to its answer. Each state says what the window of its chat shows,
// and where the question is: there the next page looks for it, should this one go.
import { IDLE } from '../newChat';
import type { SendState } from '../types';

/** "open": the service may have it, and its answer is looked for there. "closed": here nothing more is looked for. */
type Place = 'in the composer' | 'open' | 'closed' | 'nowhere';

const AWAITED = { isAwaitingAnswer: true, isStreamRunning: false };
const WRITTEN = { isAwaitingAnswer: false, isStreamRunning: true };
const ENDED = { isAwaitingAnswer: false, isStreamRunning: false };

export const STATES = {
  /** Something comes first: its chat is made, links are asked about, what it replaces is deleted. */
  preparing: { shown: AWAITED, place: 'in the composer' },
  sent: { shown: AWAITED, place: 'open' },
  answering: { shown: WRITTEN, place: 'open' },
  /** The user was told that no whole answer came, and nobody knows what the service did. "Repeat" waits for it first. */
  lost: { shown: ENDED, place: 'open' },
  /** "Repeat" was pressed, or the page loaded anew. */
  awaited: { shown: AWAITED, place: 'open' },
  /** That wait, too: the next press asks anew. */
  inVain: { shown: ENDED, place: 'open' },
  /** The service doesn't have it, nor will it. */
  refused: { shown: ENDED, place: 'in the composer' },
  /** The service has it, and won't answer any more. */
  failed: { shown: ENDED, place: 'nowhere' },
  /** So it was, but its deletion may have gone through: the next page finds out. */
  doubtful: { shown: ENDED, place: 'closed' },
  /** Kept until the service has its answer, too. */
  answered: { shown: IDLE, place: 'closed' },
  /** Back in the composer, deleted, handed on, or about to be asked again. */
  settled: { shown: IDLE, place: 'nowhere' },
  /** By an earlier page: it isn't known yet what has become of it. */
  left: { shown: {}, place: 'closed' },
} satisfies Record<string, { shown: Partial<SendState>; place: Place }>;

export type QuestionState = keyof typeof STATES;

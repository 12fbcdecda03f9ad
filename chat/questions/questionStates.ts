// The states of a question, from the press of "↑" to its answer. Each state says what the chat shows, and what becomes
// of the question if the page is reloaded or closed first.
//
// The life of a question:
// - The user presses "↑", and the question is stored as `preparing`. Its request may have to wait, for example because
//   the service still creates the chat, or because the user is asked about links.
// - The request is sent (`sent`). From now on, a lost response must not make the user pay twice. The answer is streamed
//   (`answering`) or arrives complete. With a complete answer, the question is `answered`. The client forgets the
//   question once the service has stored the question and its answer.
// - While there is no sign of the answer, the client polls the service's messages. After `ANSWER_TIMEOUT_MS` the chat
//   tells the user that no answer came (`lost`), and the polling goes on.
// - When the user presses "Repeat", the client first waits for the answer once more (`sought`). If no answer comes, the
//   question is `inVain`. When the user then presses "Repeat" again, the client checks a last time whether the service
//   has the answer (`answered`). If not, the client sends the question again (`preparing`).
// - The service can refuse the question (`refused`) or respond with an error (`failing`). After an error, a last check
//   decides: `answered`, `failed` or `refused`.
// - When the chat is opened again after the page was reloaded or closed, the question is `left`. The client then polls
//   for the answer. A question that the service doesn't have returns to the composer.
//
// Terms and fields:
// - A question is *open* from its request until its complete answer is here, the question is refused or deleted, or no
//   answer can come any more. The end of the request alone doesn't close the question, because the response may be
//   lost.
// - `after`: the service's id of the last message above the question when it was sent. The question and its answer have
//   higher ids.
// - `begun`: the first words of the answer that were streamed. They identify the answer among the stored messages.
// - `key` and `id` of a chat: the key stays the same until the page is reloaded or closed. The id comes from the
//   service, and is 0 until the service has created the chat.

import { IDLE_SEND_STATE } from '../newChat';
import type { SendState } from '../types';

/**
 * After this time without a sign of the answer, the client checks the service's messages, because a connection can
 * break without an error.
 */
export const MAX_SILENCE_MS = 30_000;
/**
 * Limits how long a check waits for its response. With several answers streaming at once, the browser may have no free
 * connection for the check.
 */
export const MAX_CHECK_MS = 20_000;
/**
 * After this time without a sign of the answer, the user is told that none came. The limit is longer than
 * `MAX_SILENCE_MS` and `MAX_CHECK_MS` together, so that during an open request a check always ends first.
 */
export const ANSWER_TIMEOUT_MS = 55_000;
/**
 * How long "Repeat" looks for a late answer to a question that was already sent. If none comes, the next press of
 * "Repeat" sends the question again, and the user pays again.
 */
export const REPEAT_SEARCH_MS = ANSWER_TIMEOUT_MS;

interface StateProperties {
  shown: Partial<SendState>;
  /**
   * - "in the composer": the chat shows the question now, but after a reload the question is back in the composer.
   * - "open": the service may have the question, and the client polls for its answer.
   * - "closed": the client isn't polling for the answer, but the question is still stored in the browser.
   * - "nowhere": the question is no longer stored in the browser.
   */
  place: 'in the composer' | 'open' | 'closed' | 'nowhere';
  /** After this time without a sign of the answer, the user is told that none came. */
  answerTimeoutMs?: number;
  /**
   * "Repeat" checks once whether the service has the answer, and if not, sends the question again. In open states
   * without this property, "Repeat" first waits for a late answer (see `sought`), and usually only the next press sends
   * the question again.
   */
  canBeSentAgain?: boolean;
}

const AWAITED = { isAwaitingAnswer: true, isStreamRunning: false };
const GROWING = { isAwaitingAnswer: false, isStreamRunning: true };
const ENDED = { isAwaitingAnswer: false, isStreamRunning: false };

/** The names of the states are stored in the browser (`state` of `QuestionUnderWay`), so they must stay as they are. */
const STATES = {
  /**
   * Something comes before the request: the service creates the chat, the user is asked about links, or an old version
   * of the question is deleted.
   */
  preparing: { shown: AWAITED, place: 'in the composer' },
  /** The request was sent, perhaps before a reload. */
  sent: { shown: AWAITED, place: 'open', answerTimeoutMs: ANSWER_TIMEOUT_MS },
  answering: { shown: GROWING, place: 'open' },
  /** The answer seems complete, but the service hasn't confirmed its end: perhaps the connection broke. */
  ending: { shown: ENDED, place: 'open', answerTimeoutMs: 5000 },
  /** The user was told that no complete answer came. Nobody knows what the service did with the question. */
  lost: { shown: ENDED, place: 'open' },
  /**
   * The user pressed "Repeat", and the client looks for a late answer. If none comes in time, the next press of
   * "Repeat" sends the question again.
   */
  sought: { shown: AWAITED, place: 'open', answerTimeoutMs: REPEAT_SEARCH_MS },
  /** "Repeat" has waited for the answer, but none came. Or the request seems never to have left the device. */
  inVain: { shown: ENDED, place: 'open', canBeSentAgain: true },
  /** The service responded with an error. A last check shows whether it has stored the question or an answer. */
  failing: { shown: ENDED, place: 'open', canBeSentAgain: true },
  /** The service doesn't have the question and won't store it: it refused the question, or never received it. */
  refused: { shown: ENDED, place: 'in the composer' },
  /** The service has stored the question, but no answer will come. */
  failed: { shown: ENDED, place: 'nowhere' },
  /** The complete answer is here. The question is kept until the service has stored the answer, too. */
  answered: { shown: IDLE_SEND_STATE, place: 'closed' },
  /**
   * The question is back in the composer, deleted, handed over to the tab for pictures or films, or about to be sent
   * again.
   */
  settled: { shown: IDLE_SEND_STATE, place: 'nowhere' },
  /**
   * The question was sent before the page was reloaded or closed. Once the chat's messages are loaded, the client
   * checks whether an answer came.
   */
  left: { shown: {}, place: 'closed' },
} satisfies Record<string, StateProperties>;

/** How far a question has come on its way to an answer, for example `sent` or `refused`. */
export type QuestionState = keyof typeof STATES;

/** Returns the properties of a state. Another version may have stored a state that this version doesn't know. */
export const propertiesOfState = (state: QuestionState): StateProperties => STATES[state] ?? STATES.left;

// When a user is told that no answer comes. The question stays open, and holds him up no longer.
import { sessionEnd } from '~/foundation/http/untilSignedIn';
import { findChat } from '../chatStore';
import { findOpen, isHeldBack } from '../drafts/questionsUnderWay';
import { IDLE } from '../newChat';
import { brokenOff } from './messageApi';
import { moveQuestion } from './moveQuestion';

export const TURN_MS = 1000;
/** So long a user waits without a sign of his answer. */
const QUIET_TURNS = 55;
/** What looks like the end of an answer may be the end of its connection. */
const END_TURNS = 5;

/** In how many turns without a sign he is told. Nothing when he doesn't wait. */
function patienceFor(key: string, id: string): number | undefined {
  const { asked, error, isAwaitingAnswer, isStreamRunning } = findChat(key)?.send ?? IDLE;
  // Whoever has to sign in again is told that already.
  const isTold = (error && !isAwaitingAnswer) || sessionEnd.getState().refusal !== null;
  if (asked?.id !== id || isStreamRunning || isTold || isHeldBack(key, id)) return undefined;
  if (navigator.onLine === false) return 0;
  return isAwaitingAnswer ? QUIET_TURNS : END_TURNS;
}

/** There is a sign of the answer: whoever has waited in vain waits once more. */
export function giveHope(key: string, id: string): void {
  if (findOpen(key, id)?.state === 'inVain') moveQuestion(key, id, 'lost', findChat(key)?.send.error);
}

export function createPatience(key: string, id: string) {
  let quietTurns = 0;
  let told: unknown = null;
  // Counted in turns: a page that has slept, or whose timers rest in the background, hasn't waited.
  const turns = setInterval(() => {
    const { error } = findChat(key)?.send ?? IDLE;
    // Whoever has been told, and waits all the same, has pressed "Repeat". That is a wait of its own.
    if (error !== told) quietTurns = 0;
    told = error;
    const longest = patienceFor(key, id);
    const isLate = longest !== undefined && quietTurns >= longest;
    if (isLate) moveQuestion(key, id, longest === QUIET_TURNS && told ? 'inVain' : 'lost', brokenOff());
    quietTurns = longest === undefined || isLate ? 0 : quietTurns + 1;
  }, TURN_MS);
  return {
    renew() {
      quietTurns = 0;
      giveHope(key, id);
    },
    end: () => clearInterval(turns),
  };
}

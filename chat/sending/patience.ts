// When a user is told that no answer comes. The question stays open, and holds him up no longer.
import { sessionEnd } from '~/foundation/http/untilSignedIn';
import { findChat } from '../chatStore';
import { moveQuestion } from '../questions/moveQuestion';
import { meaningOf, type QuestionState } from '../questions/questionStates';
import { findOpen } from '../questions/questionsUnderWay';
import { brokenOff } from './messageApi';

export const TURN_MS = 1000;

/** There is a sign of the answer: whoever has waited in vain waits once more. */
export function giveHope(key: string, id: string): void {
  if (findOpen(key, id)?.state === 'inVain') moveQuestion(key, id, 'lost', findChat(key)?.send.error);
}

export function createPatience(key: string, id: string) {
  let quietTurns = 0;
  let last: QuestionState | undefined;
  // Counted in turns: a page that has slept, or whose timers rest in the background, hasn't waited.
  const turns = setInterval(() => {
    const { state } = findOpen(key, id) ?? {};
    // Each state is a wait of its own. Whoever has to sign in again is told that already.
    const isShown = findChat(key)?.send.asked?.id === id && sessionEnd.getState().refusal === null;
    quietTurns = isShown && state === last ? quietTurns + 1 : 0;
    last = state;
    const patienceMs = state && isShown ? meaningOf(state).patienceMs : undefined;
    if (patienceMs === undefined) return;
    const isOver = quietTurns * TURN_MS >= patienceMs;
    if (navigator.onLine === false) moveQuestion(key, id, 'lost', brokenOff());
    else if (isOver) moveQuestion(key, id, state === 'sought' ? 'inVain' : 'lost', brokenOff());
  }, TURN_MS);
  return {
    renew() {
      quietTurns = 0;
      giveHope(key, id);
    },
    end: () => clearInterval(turns),
  };
}

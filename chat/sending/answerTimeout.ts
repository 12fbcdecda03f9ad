// When a user is told that no answer comes. The question stays open, and holds him up no longer.
import { sessionRefusalStore } from '~/foundation/http/retryAfterSignIn';
import { findChat } from '../chatStore';
import { propertiesOfState, type QuestionState } from '../questions/questionStates';
import { findOpenQuestion } from '../questions/questionsUnderWay';
import { setQuestionState } from '../questions/setQuestionState';
import { createNoAnswerError } from './messageApi';

export const STATE_CHECK_INTERVAL_MS = 1000;

/** There is a sign of the answer: whoever has waited in vain waits once more. */
export function markAnswerLikely(key: string, id: string): void {
  if (findOpenQuestion(key, id)?.state === 'inVain') setQuestionState(key, id, 'lost', findChat(key)?.send.error);
}

export function startAnswerTimeout(key: string, id: string) {
  let quietTurns = 0;
  let last: QuestionState | undefined;
  // Counted in turns: a page that has slept, or whose timers rest in the background, hasn't waited.
  const turns = setInterval(() => {
    const { state } = findOpenQuestion(key, id) ?? {};
    // Each state is a wait of its own. Whoever has to sign in again is told that already.
    const isShown = findChat(key)?.send.question?.id === id && sessionRefusalStore.getState().refusal === null;
    quietTurns = isShown && state === last ? quietTurns + 1 : 0;
    last = state;
    const answerTimeoutMs = state && isShown ? propertiesOfState(state).answerTimeoutMs : undefined;
    if (answerTimeoutMs === undefined) return;
    const isOver = quietTurns * STATE_CHECK_INTERVAL_MS >= answerTimeoutMs;
    if (navigator.onLine === false) setQuestionState(key, id, 'lost', createNoAnswerError());
    else if (isOver) setQuestionState(key, id, state === 'sought' ? 'inVain' : 'lost', createNoAnswerError());
  }, STATE_CHECK_INTERVAL_MS);
  return {
    restart() {
      quietTurns = 0;
      markAnswerLikely(key, id);
    },
    end: () => clearInterval(turns),
  };
}

// Tells the user that no answer came, after some time without a sign of one. The user can then send the next question,
// while the client still polls for the answer.
import { sessionRefusalStore } from '~/foundation/http/retryAfterSignIn';
import { findChat } from '../chatStore';
import { createNoAnswerError } from '../messageApi';
import { propertiesOfState, type QuestionState } from '../questions/questionStates';
import { findOpenQuestion } from '../questions/questionsUnderWay';
import { setQuestionState } from './setQuestionState';

/** How often the client looks in its own store whether a question's state has changed. This sends no request. */
export const STATE_CHECK_INTERVAL_MS = 1000;

/**
 * Makes the next press of "Repeat" wait for the answer, instead of sending the question again. Called at each sign that
 * the answer is still coming.
 */
export function markAnswerLikely(key: string, id: string): void {
  if (findOpenQuestion(key, id)?.state === 'inVain') setQuestionState(key, id, 'lost', findChat(key)?.send.error);
}

/**
 * Starts a timer that tells the user that no answer came if there is no sign of the answer for too long, or if the
 * device is offline. The caller calls `restart` at each sign of the answer, and `end` to stop the timer.
 */
export function startAnswerTimeout(key: string, id: string) {
  let quietTurns = 0;
  let last: QuestionState | undefined;
  // Counts turns of the timer instead of the time, because the user hasn't waited while the device slept or the browser
  // paused the timers of a hidden page.
  const turns = setInterval(() => {
    const { state } = findOpenQuestion(key, id) ?? {};
    // The waiting time for the answer starts again at 0 when the question's state changes. It stays at 0 in two cases:
    // the chat shows the state of another question, or the user has to sign in again and so knows why no answer comes.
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

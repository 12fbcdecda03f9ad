// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test } from 'vitest';
import { NO_ATTACHMENTS } from '~/attachments/attachments';
import { HttpError } from '~/foundation/http/httpError';
import { addMessage } from '../chatStore';
import { createQuestion } from '../newMessage';
import { currentChat } from '../openedChat';
import { propertiesOfState, type QuestionState } from '../questions/questionStates';
import { questionsUnderWay } from '../questions/questionsUnderWay';
import { closePage, openPage } from '../testing/pageFixture';
import { beginQuestion, setQuestionState } from './setQuestionState';

beforeEach(() => openPage({}));
afterEach(closePage);

/**
 * The question begins before its message is added, so `beginQuestion` finds no message from which
 * it could read `after`. `takeBack` undoes the stored entry and the chat's send state, but leaves
 * the message in the chat.
 */
function ask(text: string) {
  const draft = { text, attachments: NO_ATTACHMENTS };
  const { key } = currentChat();
  const question = createQuestion(draft, 'gpt-5');
  const takeBack = beginQuestion(key, { ...draft, id: question.id });
  addMessage(key, question);
  return {
    takeBack,
    move: (state: QuestionState, error?: HttpError) => setQuestionState(key, question.id, state, error),
  };
}

/** Returns what the chat shows, and what becomes of its questions after a reload. */
function seen(): string {
  const { key, send } = currentChat();
  // The order of these checks matters. `send.question` is already set while the answer is awaited
  // or written, so it stands for "repeat" only when both flags are false.
  const shown = send.isAwaitingAnswer
    ? 'awaited'
    : send.isStreamRunning
      ? 'written'
      : send.question
        ? 'repeat'
        : 'idle';
  const places = questionsUnderWay(key).map(({ state }) => propertiesOfState(state).place);
  return [shown, ...places].join(', ');
}

// Each road starts from "preparing", which `beginQuestion` sets, so the empty road shows that
// state. Where no place follows the comma, as for "settled" and "failed", the state's place is
// "nowhere" and the stored entry has been forgotten.
test.each<[QuestionState[], string]>([
  [[], 'awaited, in the composer'],
  [['sent'], 'awaited, open'],
  [['sent', 'answering'], 'written, open'],
  [['sent', 'answering', 'answered'], 'idle, closed'],
  [['sent', 'answering', 'lost'], 'repeat, open'],
  [['sent', 'lost', 'settled'], 'idle'],
  [['sent', 'refused'], 'repeat, in the composer'],
  [['sent', 'answering', 'ending'], 'repeat, open'],
  [['sent', 'lost', 'sought'], 'awaited, open'],
  [['sent', 'lost', 'sought', 'inVain'], 'repeat, open'],
  [['failed'], 'repeat'],
])('what the chat shows of a question that goes through the states %j', (road, expected) => {
  const { move } = ask('Why?');
  for (const state of road) move(state);
  expect(seen()).toBe(expected);
});

test('the chat shows only the state of its latest question, and undoing that question restores the state before', () => {
  const first = ask('Why?');
  first.move('sent');
  first.move('settled');
  const second = ask('Why?');
  second.move('sent');
  second.move('lost', new HttpError(500, undefined, false));
  expect(seen()).toBe('repeat, open');
  // Undoing brings back the send state from before "How?", including its error, because the
  // message of the second "Why?" is still in the chat.
  ask('How?').takeBack();
  expect([seen(), currentChat().send.error?.statusCode]).toEqual(['repeat, open', 500]);
  ask('How?');
  // "How?" is the latest question now, so this only removes the stored entry of the earlier one.
  second.move('settled');
  expect(seen()).toBe('awaited, in the composer');
});

// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test } from 'vitest';
import { setAttachmentsIfNone } from '~/attachments/attachments';
import { keepFile } from '~/attachments/keptFiles';
import { errorResponse, fakeService, streamResponse } from '~/foundation/http/testing/fakeService';
import { userStore } from '~/foundation/shell/user';
import { isBusy } from '../chatStore';
import { sendMessage } from '../conversation/sendMessage';
import { currentChat } from '../openedChat';
import { ANSWER_TIMEOUT_MS } from '../questions/questionStates';
import { questionsUnderWay } from '../questions/questionsUnderWay';
import {
  chunk,
  DELAYS_IN_SECONDS,
  END_OF_ANSWER,
  NEXT_ANSWER,
  NEXT_QUESTION,
  OLD_CHAT,
  openPageWithOldChat,
  PHOTO_FILE,
  photo,
} from '../testing/oldChatFixture';
import { closePage, settle, shownTexts, visitChat } from '../testing/pageFixture';
import { type AnswerCheckResult, assessCheckResult } from './openQuestions';

// The old chat's "Hi" and "Hello" therefore come first in the expected texts, and newly stored
// messages start at id 3.
beforeEach(openPageWithOldChat);
afterEach(closePage);

const MINUTE = 60_000;
const PHOTO = { pictures: ['1'], document: null };

/**
 * What a row leaves out stands for a quick question without attachments whose request has ended.
 */
interface CheckedQuestion {
  ageMs: number;
  finding: AnswerCheckResult;
  isRequestOpen?: boolean;
  kind?: 'quick' | 'slow';
  attached?: typeof PHOTO;
  outlook: ReturnType<typeof assessCheckResult>;
}

// The rows hold the time limits from both sides. A missing question is unclear at 0 seconds and
// over at 15; an unanswered one is unclear at four minutes and over at six. A slow model, a photo
// or a request that is still open keeps a question from being given up that early.
test.each<[string, CheckedQuestion]>([
  ['just asked', { ageMs: 0, finding: 'missing', outlook: 'unclear' }],
  ['not stored after 15 seconds', { ageMs: 15_000, finding: 'missing', outlook: 'over' }],
  [
    'not stored after 15 seconds, while its request is still open',
    { ageMs: 15_000, finding: 'missing', isRequestOpen: true, outlook: 'unclear' },
  ],
  [
    'about a photo, and will be stored together with its answer',
    { ageMs: 4 * MINUTE, finding: 'missing', attached: PHOTO, outlook: 'unclear' },
  ],
  ['stored, and not answered yet', { ageMs: 4 * MINUTE, finding: 'unanswered', outlook: 'unclear' }],
  ['stored, and not answered after six minutes', { ageMs: 6 * MINUTE, finding: 'unanswered', outlook: 'over' }],
  [
    'stored, and not answered by a slow model after six minutes',
    { ageMs: 6 * MINUTE, finding: 'unanswered', kind: 'slow', outlook: 'unclear' },
  ],
  [
    'stored, and not answered after six minutes, while its request is still open',
    { ageMs: 6 * MINUTE, finding: 'unanswered', isRequestOpen: true, outlook: 'good' },
  ],
  ['being answered by a job', { ageMs: 6 * MINUTE, finding: 'at work', kind: 'slow', outlook: 'good' }],
  ['late, while the service cannot be checked', { ageMs: 25 * MINUTE, finding: 'unseen', outlook: 'unclear' }],
])(
  'the outlook for a question that is %s',
  (_, { ageMs, finding, isRequestOpen = false, kind = 'quick', attached, outlook }) => {
    // The age is counted back from now, so 15_000 gives a question sent 15 seconds ago.
    const question = { id: '1', state: 'sent' as const, text: 'Hi', kind, attached, sentAt: Date.now() - ageMs };
    expect(assessCheckResult(question, finding, isRequestOpen)).toBe(outlook);
  },
);

test('an answer whose response was lost is shown once the service has stored it, and the question is not sent again', async () => {
  const question = { id: 3, type: 'user', text: 'More' };
  // Each request for the messages takes the next list: twice the question alone, then the question
  // with its answer. Once they are used up, the old messages alone come back.
  const stored = [[question], [question], [question, { id: 4, type: 'assistant', text: 'Here' }]];
  const { sent } = fakeService({
    'POST /message': () => errorResponse(504),
    'GET /message/chat/5': () => [...(OLD_CHAT.messages ?? []), ...(stored.shift() ?? [])],
  });
  // Has to happen before the question is sent. The request expected here is the plain "POST
  // /message", not the stream that other tests answer.
  userStore.setState(({ user }) => ({ user: user && { ...user, settings: {} } }));
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(8000);
  // After 8 seconds the 504 has not been shown as an error: the page is still looking for the
  // answer.
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: true, error: null });
  await settle(4000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Here']);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
  // The texts alone would not reveal a second request, so the requests are counted.
  expect(sent('POST /message')).toHaveLength(1);
});

test('an answer about a photo whose response was lost is shown once the service has stored it together with its question', async () => {
  const entries = [
    { id: 3, type: 'user', text: 'Where?', files: [PHOTO_FILE] },
    { id: 4, type: 'assistant', text: 'At sea' },
  ];
  // A question about a photo is stored together with its answer, so the first two looks find
  // neither. That must not count as a question that never arrived.
  const stored = [[], [], entries];
  const { sent } = fakeService({
    'POST /file/recognize': () => errorResponse(504),
    'GET /message/chat/5': () => [...(OLD_CHAT.messages ?? []), ...(stored.shift() ?? entries)],
  });
  await visitChat(5);
  // The photo must be attached before sending, or the question would not go to "/file/recognize".
  setAttachmentsIfNone(currentChat().key, { pictures: [keepFile(photo.file)] });
  sendMessage(currentChat().key, 'Where?');
  await settle(12_000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'Where?', 'At sea']);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
  expect(sent('POST /file/recognize')).toHaveLength(1);
});

// A promise that never settles plays the silent connection: no error and no end arrive, so the
// page has to notice by itself. The third value is how many looks succeed; without it there are
// nine.
test.each([
  ['before the first word', () => new Promise(() => {})],
  ['in the middle of the answer', () => streamResponse(chunk('Hel'), new Promise(() => {}))],
  [
    'in the middle of the answer, shortly before the service fails,',
    () => streamResponse(chunk('Hel'), new Promise(() => {})),
    1,
  ],
])(
  'a connection that breaks without an error %s does not keep the stored answer from the user',
  async (_, answer, looks = 9) => {
    let left = looks;
    const stored = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, NEXT_ANSWER];
    fakeService({
      'POST /message/streaming': answer,
      'GET /message/chat/5': () => (left-- > 0 ? stored : errorResponse(503)),
    });
    await visitChat(5);
    sendMessage(currentChat().key, 'More');
    await settle(60_000);
    expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
    // The chat accepts a new question again, and nothing is kept that a later page would go on
    // looking for.
    expect([isBusy(currentChat()), questionsUnderWay(currentChat().key)]).toEqual([false, []]);
  },
);

test('a check for the answer that gets no response is followed by another check', async () => {
  // Holds one look that never gets a response. After it, shift() returns undefined and the stored
  // answer is handed out, so the test passes only if a hanging look doesn't block the next.
  const looks = [new Promise(() => {})];
  fakeService({
    'POST /message/streaming': () => new Promise(() => {}),
    'GET /message/chat/5': () => looks.shift() ?? [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, NEXT_ANSWER],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(2 * 60_000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
});

test('during an open request, the user is not told that no answer comes, even if the browser has no connection left for a check', async () => {
  fakeService({
    'POST /message/streaming': () => new Promise(() => {}),
    'GET /message/chat/5': () => new Promise(() => {}),
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // Three times the limit, so that time alone would long have ended the wait if the open request
  // didn't count.
  await settle(3 * ANSWER_TIMEOUT_MS);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: true, error: null });
});

// The messages are given as a fixed list, so the answer is there from the first look on, and the
// error 500 must give way to it.
test('an answer that the service has stored in spite of its own error is shown without an error', async () => {
  fakeService({
    'POST /message/streaming': () => errorResponse(500, { message: 'No' }),
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, { id: 4, type: 'assistant', text: 'Here' }],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(10_000);
  expect([shownTexts(), currentChat().send.error]).toEqual([['Hi', 'Hello', 'More', 'Here'], null]);
});

test('a question that the service stores only after its error is shown once', async () => {
  const stored: unknown[] = [...(OLD_CHAT.messages ?? [])];
  fakeService({
    'POST /message/streaming': () => errorResponse(500, { message: 'No' }),
    'GET /message/chat/5': () => [...stored],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  expect(currentChat().send.error?.payload).toEqual({ message: 'No' });
  // The question turns up after the error is on screen. It must lend its id to the message already
  // there instead of being added as a second "More", and the error stays, as there is still no
  // answer.
  stored.push(NEXT_QUESTION);
  await settle(20_000);
  expect([shownTexts(), questionsUnderWay(currentChat().key)]).toEqual([['Hi', 'Hello', 'More'], []]);
  expect(currentChat().send.error?.payload).toEqual({ message: 'No' });
});

// The delays move the moment of the second question, so that it meets the search for the first
// answer at different points.
test.each(DELAYS_IN_SECONDS)(
  'the late answer to an earlier question is never taken for the answer to a new one: %i',
  async (second) => {
    const stored = [...(OLD_CHAT.messages ?? [])] as { id: number; type: string; text: string }[];
    // The first stream breaks off without a word, the second brings "Second" and ends properly.
    const answers = [() => streamResponse(new Error('gone')), () => streamResponse(chunk('Second'), END_OF_ANSWER)];
    fakeService({ 'POST /message/streaming': () => answers.shift()?.(), 'GET /message/chat/5': () => [...stored] });
    await visitChat(5);
    sendMessage(currentChat().key, 'One');
    stored.push({ id: 3, type: 'user', text: 'One' });
    await settle(60_000 + second * 1000);
    sendMessage(currentChat().key, 'Two');
    stored.push({ id: 4, type: 'user', text: 'Two' });
    await settle(600);
    // Stored after "Two", with id 5 against 4, so by order alone "First" would look like the
    // answer to "Two".
    stored.push({ id: 5, type: 'assistant', text: 'First' });
    await settle(2000);
    stored.push({ id: 6, type: 'assistant', text: 'Second' });
    await settle(20_000);
    // "First" belongs below "One", although the service stored it after "Two".
    expect(shownTexts()).toEqual(['Hi', 'Hello', 'One', 'First', 'Two', 'Second']);
  },
);

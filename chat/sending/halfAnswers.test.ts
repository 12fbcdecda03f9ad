// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeService, streamResponse } from '~/foundation/http/testing/fakeService';
import { isBusy } from '../chatStore';
import { repeatQuestion } from '../conversation/repeatQuestion';
import { sendMessage } from '../conversation/sendMessage';
import { currentChat } from '../openedChat';
import { REPEAT_SEARCH_MS } from '../questions/questionStates';
import {
  chunk,
  MAX_QUICK_ANSWER_WAIT_MS,
  NEXT_ANSWER,
  NEXT_QUESTION,
  OLD_CHAT,
  openPageWithOldChat,
  STREAMING_ERROR_NOTICE,
  streamHello,
} from '../testing/oldChatFixture';
import { closePage, settle, shownTexts, visitChat } from '../testing/pageFixture';

beforeEach(openPageWithOldChat);
afterEach(closePage);

// The second text column is what the page shows after the stream has ended. Text that comes with
// an error event is added to the answer: "Hel" and "…" give "Hel…", then the notice. The last
// column is what the service has stored as the answer by the time the question is repeated.
test.each([
  [
    'a broken connection',
    () => streamResponse(chunk('Hel'), new Error('gone')),
    `Hel${STREAMING_ERROR_NOTICE}`,
    MAX_QUICK_ANSWER_WAIT_MS,
    [],
  ],
  [
    'an error event',
    () => streamResponse(chunk('Hel'), { type: 'streamingError', data: '…' }),
    `Hel…${STREAMING_ERROR_NOTICE}`,
    0,
    [],
  ],
  [
    'an error event, when the service has stored the same part,',
    () => streamResponse(chunk('Hel'), { type: 'streamingError', data: '' }),
    `Hel${STREAMING_ERROR_NOTICE}`,
    0,
    [{ id: 4, type: 'assistant', text: 'Hel' }],
  ],
  [
    'a broken connection, when the service has stored an even shorter part,',
    () => streamResponse(chunk('Hel'), new Error('gone')),
    `Hel${STREAMING_ERROR_NOTICE}`,
    MAX_QUICK_ANSWER_WAIT_MS,
    [{ id: 4, type: 'assistant', text: 'He' }],
  ],
])(
  'after %s the incomplete answer stays, and the question can be sent again',
  async (_, answer, text, openMs, half) => {
    // The test assigns to this object again later, and the requests made after that get the new
    // replies. At first the history lacks "More", so the page must keep the question and the
    // partial answer on its own.
    const answers: Record<string, unknown> = {
      'POST /message/streaming': answer,
      'GET /message/chat/5': OLD_CHAT.messages,
    };
    const { sent } = fakeService(answers);
    await visitChat(5);
    sendMessage(currentChat().key, 'More');
    await settle(1000);
    expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', text]);
    expect(currentChat().send).toMatchObject({ isStreamRunning: false, hasStreamingError: true });
    // After an error event nothing more is expected, so the question can be repeated at once.
    // After a broken connection the rest may still be stored, and "Repeat" would wait for it until
    // this time has passed.
    await settle(openMs);

    answers['POST /message/streaming'] = streamHello;
    // The stored copy of the question appears only now, with id 3. The repeat has to find it, and
    // the partial answer with id 4 where there is one.
    answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), { id: 3, type: 'user', text: 'More' }, ...half];
    repeatQuestion(currentChat().key);
    await settle(1000);
    expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello']);
    // The stored question and its partial answer are deleted in one request, so that the chat
    // doesn't hold them twice: ids [3] in the first two rows, [3, 4] in the last two.
    expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [3, ...half.map(({ id }) => id)] }]);
  },
);

/** Sends a question. Its answer breaks off after the first letters, and the service has stored only the question. */
async function askInHalf() {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => streamResponse(chunk('Hel'), new Error('gone')),
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), NEXT_QUESTION],
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // One second is enough for the stream to break but far less than the client's wait for the
  // answer, so the tests below start while the complete answer may still come.
  await settle(1000);
  return { answers, sent };
}

test('the complete answer replaces an incomplete one: until then the user can go on, and "Repeat" waits', async () => {
  const { answers, sent } = await askInHalf();
  expect([shownTexts().at(-1), isBusy(currentChat())]).toEqual([`Hel${STREAMING_ERROR_NOTICE}`, false]);
  // This press comes early, so it sends nothing. It only makes the chat busy while the client
  // looks for the stored answer.
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect(isBusy(currentChat())).toBe(true);
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, NEXT_ANSWER];
  await settle(10_000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
  // Nothing was deleted, and the single POST is the first sending of "More". The answer came from
  // the history alone.
  expect([sent('DELETE /message/'), sent('POST /message/streaming').length]).toEqual([[], 1]);
});

// `isWhole` tells whether the device stays online while the search ends. `payments` counts all
// POST requests, including the first sending: 2 means that the second press sent the question
// again, 1 that it did not.
test.each([
  ['sends the question again if the polling has ended without an answer', true, 2, ['More', 'Hello']],
  ['polls again if the device was offline in the meantime', false, 1, ['More', `Hel${STREAMING_ERROR_NOTICE}`]],
])('"Repeat", pressed a second time, %s', async (_, isWhole, payments, expected) => {
  const { answers, sent } = await askInHalf();
  // From here on a new sending would succeed with "Hello", so one that comes too early would show
  // in the texts and in the count.
  answers['POST /message/streaming'] = streamHello;
  repeatQuestion(currentChat().key);
  // The search is still running 5 seconds before its limit. The next 10 seconds carry it 5 seconds
  // past the limit, and only in that stretch may the device be offline.
  await settle(REPEAT_SEARCH_MS - 5000);
  expect(isBusy(currentChat())).toBe(true);
  vi.stubGlobal('navigator', { onLine: isWhole });
  await settle(10_000);
  // The device is online again in both rows before the second press, so the different results can
  // come only from how the search ended.
  vi.stubGlobal('navigator', { onLine: true });
  expect([isBusy(currentChat()), sent('POST /message/streaming').length]).toEqual([false, 1]);
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect([shownTexts().slice(2), sent('POST /message/streaming').length]).toEqual([expected, payments]);
});

test('the client still polls for the answer when "Repeat" could not send the question again', async () => {
  const { answers, sent } = await askInHalf();
  repeatQuestion(currentChat().key);
  // The first search must run out without an answer. Otherwise the second press would just go on
  // waiting, and the failing history would not be tested.
  await settle(REPEAT_SEARCH_MS + 5000);
  // With the history unavailable, the second press must not post the question: the count at the
  // end stays 1. Polling has to go on, because the answer is stored only afterwards.
  answers['GET /message/chat/5'] = () => errorResponse(503);
  repeatQuestion(currentChat().key);
  await settle(1000);
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, NEXT_ANSWER];
  await settle(10_000);
  expect([shownTexts().at(-1), sent('POST /message/streaming').length]).toEqual(['Hello there', 1]);
});

test('the complete answer replaces an incomplete one, although the next question was stored before it', async () => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => streamResponse(chunk('Hel'), new Error('gone')),
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), NEXT_QUESTION],
  };
  fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  answers['POST /message/streaming'] = streamHello;
  sendMessage(currentChat().key, 'And?');
  // Both stored answers begin with "Hel", the letters already shown below "More". The one with id
  // 6 follows its own question, "And?", so the one with id 7 must move up to "More", although it
  // is stored last.
  const next = [
    { id: 5, type: 'user', text: 'And?' },
    { id: 6, type: 'assistant', text: 'Hello' },
  ];
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, ...next, { ...NEXT_ANSWER, id: 7 }];
  await settle(10_000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello there', 'And?', 'Hello']);
});

// The third stream just stops, without an error, so its text has no notice. The waits differ
// because an error event settles the question soon, while the other two endings leave it open for
// longer.
test.each([
  ['ended with an error', [{ type: 'streamingError', data: '' }], 5000, `Hel${STREAMING_ERROR_NOTICE}`],
  ['was never completed', [new Error('gone')], MAX_QUICK_ANSWER_WAIT_MS + 10_000, `Hel${STREAMING_ERROR_NOTICE}`],
  ['looked complete', [], MAX_QUICK_ANSWER_WAIT_MS + 10_000, 'Hel'],
])(
  'an incomplete answer that %s is not replaced by the next answer, which begins with the same letters',
  async (_, end, waitMs, half) => {
    const other = { id: 5, type: 'user', text: 'Other' };
    const answers: Record<string, unknown> = {
      'POST /message/streaming': () => streamResponse(chunk('Hel'), ...end),
      'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), NEXT_QUESTION],
    };
    fakeService(answers);
    await visitChat(5);
    sendMessage(currentChat().key, 'More');
    await settle(waitMs);
    // The second stream breaks before its first letter, so "Hello there" can reach the page only
    // through the history. It also begins with "Hel", but by now the earlier question no longer
    // waits for an answer and must keep its partial one.
    answers['POST /message/streaming'] = () => streamResponse(new Error('gone'));
    sendMessage(currentChat().key, 'Other');
    await settle(1000);
    answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, other, { ...NEXT_ANSWER, id: 6 }];
    await settle(10_000);
    expect(shownTexts().slice(2)).toEqual(['More', half, 'Other', 'Hello there']);
    expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
  },
);

/**
 * Sends two questions. The connection breaks before the first answer begins. Later the service stores an answer below
 * the second question.
 */
async function askTwo(...streams: Response[]) {
  // The history is copied from this array at each request, so every later push shows up in the
  // next poll. Each POST takes the next stream from `streams`, in the order of the arguments.
  const stored = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION];
  const { sent } = fakeService({
    'POST /message/streaming': () => streams.shift(),
    'GET /message/chat/5': () => [...stored],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // The first question gets a full minute without an answer before the second is asked, and it is
  // still open then.
  await settle(60_000);
  sendMessage(currentChat().key, 'Other');
  stored.push({ id: 4, type: 'user', text: 'Other' });
  await settle(5000);
  stored.push({ ...NEXT_ANSWER, id: 5 });
  await settle(10_000);
  return sent;
}

test('a late answer that is stored after an incomplete answer with an error goes to the earlier question', async () => {
  // "Hello there" doesn't begin with "Half", so it can't complete that answer. It goes up to
  // "More", which has received no letters, even though it is stored below "Other".
  const sent = await askTwo(
    streamResponse(new Error('gone')),
    streamResponse(chunk('Half'), { type: 'streamingError', data: '' }),
  );
  expect(shownTexts().slice(2)).toEqual(['More', 'Hello there', 'Other', `Half${STREAMING_ERROR_NOTICE}`]);
  expect(sent('POST /message/streaming')).toHaveLength(2);
});

test('the complete answer replaces an incomplete one with an error, although an earlier question is still open', async () => {
  const half = streamResponse(chunk('Hel'), { type: 'streamingError', data: '' });
  // Here "Hel" does begin "Hello there", so the answer belongs to "Other", and "More" stays
  // without one. The third stream is there only in case "Repeat" sends the question: the count of
  // 2 shows that it is not used.
  const sent = await askTwo(streamResponse(new Error('gone')), half, streamHello());
  repeatQuestion(currentChat().key);
  await settle(10_000);
  expect(shownTexts().slice(2)).toEqual(['More', 'Other', 'Hello there']);
  expect([sent('POST /message/streaming').length, sent('DELETE /message/')]).toEqual([2, []]);
});

test('an incomplete answer with an error is not paid for again once the service has the complete one', async () => {
  const stored = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION];
  const { sent } = fakeService({
    'POST /message/streaming': () => streamResponse(chunk('Hel'), { type: 'streamingError', data: '' }),
    'GET /message/chat/5': () => [...stored],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(10_000);
  // The complete answer is stored only 10 seconds after the error, so the page has to learn of it
  // later, and the repeat must then send nothing.
  stored.push(NEXT_ANSWER);
  await settle(10_000);
  repeatQuestion(currentChat().key);
  await settle(10_000);
  expect([shownTexts().slice(2), sent('POST /message/streaming').length]).toEqual([['More', 'Hello there'], 1]);
});

test('an incomplete answer stays below its question while an earlier question is still open', async () => {
  const stored = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION];
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => streamResponse(new Error('gone')),
    'GET /message/chat/5': stored,
  };
  fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(60_000);
  answers['POST /message/streaming'] = () => streamResponse(chunk('Hel'), new Error('gone'));
  answers['GET /message/chat/5'] = [...stored, { id: 5, type: 'user', text: 'And?' }];
  sendMessage(currentChat().key, 'And?');
  await settle(10_000);
  // The third question puts a message below the partial answer. "Hel" must stay under "And?",
  // neither moving up to the open "More" nor down to the end. The texts are read at once, before
  // any reply to "Then?".
  sendMessage(currentChat().key, 'Then?');
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'And?', `Hel${STREAMING_ERROR_NOTICE}`, 'Then?']);
});

test.each([
  ['the service has the rest', [NEXT_ANSWER], 'Hello there', null],
  ['the service has stored no answer', [], 'Hel', { statusCode: 500 }],
])('an answer that ends without its final event may be incomplete: %s', async (_, answered, text, error) => {
  // The stream closes after "Hel" with neither an error nor a final event, so only the history can
  // tell whether the answer is whole.
  fakeService({
    'POST /message/streaming': () => streamResponse(chunk('Hel')),
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, ...answered],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(7000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', text]);
  // For a null row this compares with null, so there must be no error at all. In the other row
  // only the status code has to match.
  expect(currentChat().send.error).toEqual(error && expect.objectContaining(error));
});

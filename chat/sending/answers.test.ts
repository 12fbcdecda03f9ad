// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService, streamResponse } from '~/foundation/http/testing/fakeService';
import { userStore } from '~/foundation/shell/user';
import { changeModel } from '../changes/chatChanges';
import { isBusy } from '../chatStore';
import { repeatQuestion } from '../conversation/repeatQuestion';
import { sendMessage } from '../conversation/sendMessage';
import { useFailure } from '../conversation/useConversationActions';
import { initializeChats } from '../list/receiveChats';
import { currentChat, useCurrentChat } from '../openedChat';
import { REPEAT_SEARCH_MS } from '../questions/questionStates';
import { questionsUnderWay } from '../questions/questionsUnderWay';
import {
  chunk,
  END_OF_ANSWER,
  NEXT_ANSWER,
  NEXT_QUESTION,
  OLD_CHAT,
  openPageWithOldChat,
  openStream,
  streamHello,
} from '../testing/oldChatFixture';
import { closePage, settle, shownTexts, visitChat } from '../testing/pageFixture';

beforeEach(openPageWithOldChat);
afterEach(closePage);

test('an answer also grows on a hidden page, which gets no animation frames', async () => {
  // The stub never calls its callback, so the text can appear only if the writer gets by without a
  // frame.
  vi.stubGlobal('requestAnimationFrame', () => 0);
  // The promise never resolves, which keeps the stream open after "Hel".
  fakeService({ 'POST /message/streaming': () => streamResponse(chunk('Hel'), new Promise(() => {})) });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  expect(shownTexts().at(-1)).toBe('Hel');
  expect(currentChat().send.isStreamRunning).toBe(true);
});

test.each([
  ['changes to it', undefined, 'o4'],
  ['keeps a model that the user has chosen meanwhile', 'o3', 'o3'],
])('if the stream names the answering model only after the first words, the chat %s', async (_, chosen, expected) => {
  const { answer, write } = openStream();
  fakeService({ 'POST /message/streaming': answer });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  write(chunk('Hel'));
  await settle(1000);
  if (chosen) await changeModel(currentChat().key, chosen);
  // The message already exists with the chat's own model, so this name goes through
  // `takeOverModel`, not `addAnswer`. The message gets "o4" in both rows, but the chat's model
  // changes only if the user hasn't chosen another one.
  write({ type: 'botType', data: 'o4' });
  await settle(1000);
  expect([currentChat().messages.at(-1)?.chatModel, currentChat().model]).toEqual(['o4', expected]);
});

test('a slow model answers through a job', async () => {
  // Each poll uses up one entry. The two error responses and the cut-off JSON must not end the
  // wait, because the job goes on in spite of them.
  const states = [
    { status: 'running' },
    errorResponse(429),
    errorResponse(503, { message: 'Restarting' }),
    new Response('{"status', { headers: { 'Content-Type': 'application/json' } }),
    { status: 'completed', data: { answer: 'Deep', chatModel: 'o4', potentialQuestions: ['Why?'] } },
  ];
  // The job's ID contains a slash, which has to be encoded in the path.
  fakeService({ 'POST /message': { jobId: 'j/1' }, 'GET /jobs/j%2F1': () => states.shift() });
  initializeChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'Think');
  // The fifth entry brings the answer at 15 seconds, so one millisecond earlier the chat still
  // waits.
  await settle(14_999);
  expect(currentChat().send.isAwaitingAnswer).toBe(true);
  await settle(1);
  expect(currentChat().messages.at(-1)).toMatchObject({ text: 'Deep', buttons: ['Why?'] });
  expect(currentChat().model).toBe('o4');
  expect(currentChat().send.isAwaitingAnswer).toBe(false);
});

test('the client waits long enough for a job of any model, so that nobody pays twice', async () => {
  // The fake service returns this same object for each poll, so changing its `status` below
  // completes the job. While the job is "running", its `answer` must not count yet.
  const state = { status: 'running', data: { answer: 'Deep', chatModel: 'gpt-5' } };
  const { sent } = fakeService({ 'POST /message': { jobId: 1 }, 'GET /jobs/1': () => state });
  // Without the streaming setting, the question goes to `POST /message` even for a model that
  // could stream.
  userStore.setState(({ user }) => ({ user: user && { ...user, settings: {} } }));
  await visitChat(5);
  sendMessage(currentChat().key, 'Think');
  // Ten minutes lie between the limits for a quick answer (5) and a slow one (20). The job's ID
  // makes the question `slow`. If it stayed `quick`, the wait would be over by now.
  await settle(10 * 60_000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: true, error: null });
  state.status = 'completed';
  await settle(3000);
  expect([shownTexts().at(-1), sent('POST /message').length]).toEqual(['Deep', 1]);
});

test.each([
  ['gives a reason', { message: 'Too long' }],
  ['gives no reason', undefined],
])('the user can go on after a failed job when the service %s', async (_, data) => {
  const { sent } = fakeService({
    'POST /message': { jobId: 1 },
    'GET /jobs/1': { status: 'error', data },
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  initializeChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'Think');
  await settle(4000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: { statusCode: 500 } });
  // The job has failed for certain, so there is no answer left to wait for, and "Repeat" has to
  // send a second request.
  repeatQuestion(currentChat().key);
  await settle(4000);
  expect(sent('POST /message')).toHaveLength(2);
});

// `{ answer: null }` fails as soon as the response arrives, the job only when a poll finds it
// completed with an empty text.
test.each([
  ['the response', { answer: null }],
  ['a job', { jobId: 1 }],
])('after an empty answer from %s, "Repeat" sends the question again at once', async (_, response) => {
  const { sent } = fakeService({
    'POST /message': response,
    'GET /jobs/1': { status: 'completed', data: { answer: '' } },
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, { ...NEXT_ANSWER, text: '' }],
  });
  initializeChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(10_000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: { statusCode: 500 } });
  repeatQuestion(currentChat().key);
  await settle(1000);
  // "Repeat" also deletes the stored question and its empty answer in one request, so that the
  // failed attempt doesn't stay in the chat beside the new one.
  expect([sent('POST /message').length, sent('DELETE /message/')]).toEqual([2, [{ chatId: 5, messageIds: [3, 4] }]]);
});

test('a slow answer waits until the user has signed in again, and the chat asks them to do so', async () => {
  const states = [errorResponse(401), { status: 'completed', data: { answer: 'Deep' } }];
  const { sent } = fakeService({
    'POST /message': { jobId: 1 },
    'GET /jobs/1': () => states.shift(),
    'GET /user': userStore.getState().user,
  });
  initializeChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'Think');
  const { result } = renderHook(() => useFailure(useCurrentChat()));
  await settle(20_000);
  // If polling went on without a new sign-in, it would use up the second entry of `states` and
  // show the answer too early. A single request in 20 seconds proves that it pauses.
  expect([sent('GET /jobs/1').length, result.current?.statusCode]).toEqual([1, 401]);
  // The new token in the cookie is the sign that the user has signed in. Polling then goes on by
  // itself, without a press of "Repeat".
  const cookie = vi.spyOn(document, 'cookie', 'get').mockReturnValue('token=new');
  await settle(2000);
  cookie.mockRestore();
  expect([shownTexts().at(-1), result.current]).toEqual(['Deep', null]);
});

test('a complete answer stays complete when its connection breaks right after it', async () => {
  // The end is confirmed before the connection breaks, so `showStream` adds no failure, and the
  // text gets no note that it is incomplete.
  fakeService({ 'POST /message/streaming': () => streamResponse(chunk('Hello'), END_OF_ANSWER, new Error('gone')) });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  expect([shownTexts().at(-1), currentChat().send.error]).toEqual(['Hello', null]);
});

test('an answer is not paid for again when its stored question was taken for a lost one with the same text', async () => {
  const { answer, write, end } = openStream();
  // The first question never gets a response, and the second gets the open stream. The third entry
  // would answer a needless third request, which the count at the end rules out.
  const lines = [() => new Promise(() => {}), answer, streamHello];
  const stored = [...(OLD_CHAT.messages ?? [])];
  const { sent } = fakeService({
    'POST /message/streaming': () => lines.shift()?.(),
    'GET /message/chat/5': () => [...stored],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(70_000);
  sendMessage(currentChat().key, 'More');
  stored.push(NEXT_QUESTION as (typeof stored)[number]);
  // The service has stored only the second question. The client now takes it for the first one, because both have the
  // same text. The user must not pay again because of this mistake.
  await settle(25_000);
  write(chunk('Hello there'));
  stored.push(NEXT_ANSWER as (typeof stored)[number]);
  // No `END_OF_ANSWER` was written, so the stream alone doesn't confirm that the answer is
  // complete.
  end();
  await settle(20_000);
  expect(currentChat().send.error).toBeNull();
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect([shownTexts().slice(2), sent('POST /message/streaming').length]).toEqual([['More', 'More', 'Hello there'], 2]);
});

test('an answer that still grows is never late, so nobody has to pay for it again', async () => {
  const { answer, write, end } = openStream();
  fakeService({
    'POST /message/streaming': answer,
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), NEXT_QUESTION],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // Eleven letters, a minute apart, take 11 minutes, which is more than the 5 minutes for a quick
  // answer. The limit counts from the last growth, so a gap of one minute never reaches it.
  for (const letter of 'Hello there') {
    write(chunk(letter));
    await settle(60_000);
  }
  write(END_OF_ANSWER);
  end();
  await settle(1000);
  expect(shownTexts().at(-1)).toBe('Hello there');
  expect(currentChat().send).toMatchObject({ isStreamRunning: false, error: null });
});

test('after two waits without success, a sign of the answer makes "Repeat" wait once more instead of paying again', async () => {
  const { answer, write } = openStream();
  const { sent } = fakeService({ 'POST /message/streaming': answer, 'GET /message/chat/5': OLD_CHAT.messages });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // The first wait ends in `lost`, so "Repeat" only searches for the answer (`sought`). When that
  // search ends too, the state is `inVain`, and the next press would send the question again.
  await settle(58_000);
  repeatQuestion(currentChat().key);
  await settle(REPEAT_SEARCH_MS + 3000);
  expect(questionsUnderWay(currentChat().key)).toMatchObject([{ state: 'inVain' }]);
  // A model's name alone shows nothing in the chat, but it is a sign of the answer and turns
  // `inVain` back into `lost`.
  write({ type: 'botType', data: 'gpt-5' });
  await settle(1000);
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect([isBusy(currentChat()), sent('POST /message/streaming').length]).toEqual([true, 1]);
});

test('a complete answer that polling has found stays complete when its stream goes on', async () => {
  const { answer, write } = openStream();
  // The whole text has 503 characters, while the streamed one ends at 303. If the stream still
  // wrote after polling had found the whole text, the message would become shorter.
  const whole = { ...NEXT_ANSWER, text: `Hel${'o'.repeat(500)}` };
  fakeService({
    'POST /message/streaming': answer,
    'GET /message/chat/5': () => sleep(1000).then(() => [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, whole]),
  });
  await visitChat(5);
  await settle(1000);
  sendMessage(currentChat().key, 'More');
  write(chunk('Hel'));
  await settle(30_100);
  // 300 pieces, 5 ms apart, take 1.5 seconds. That is longer than the second a poll takes, so its
  // response can arrive between two pieces.
  for (let piece = 0; piece < 300; piece += 1) {
    write(chunk('o'));
    await settle(5);
  }
  await settle(1000);
  expect(shownTexts().at(-1)).toBe(whole.text);
});

test('an answer that becomes complete after its own error is not paid for again while "Repeat" waits', async () => {
  const whole = { type: 'finalResult', data: { mainText: 'Hello', questions: [] } };
  const { sent } = fakeService({
    'POST /message/streaming': () =>
      sleep(80_000).then(() => streamResponse(chunk('Hel'), { type: 'streamingError', data: '' }, whole)),
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // The wait has run out after 70 seconds, but the response begins only after 80, while "Repeat"
  // is already searching.
  await settle(70_000);
  expect(currentChat().send.error).not.toBeNull();
  repeatQuestion(currentChat().key);
  await settle(20_000);
  expect([shownTexts().at(-1), sent('POST /message/streaming').length]).toEqual(['Hello', 1]);
  // The whole text makes the answer final, so the error goes away. `hasFailed` stays set all the
  // same, and with it the mark of the error in the stream.
  expect(currentChat().send).toMatchObject({ error: null, hasStreamingError: true });
});

// @vitest-environment jsdom
import { afterEach, expect, test } from 'vitest';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService, streamResponse } from '~/foundation/http/testing/fakeService';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { keyOfChat } from '../chatKeys';
import { chatWithId } from '../chatStore';
import { markOrDeleteMessage } from '../conversation/deleteMessages';
import { editQuestion } from '../conversation/editQuestion';
import { sendMessage } from '../conversation/sendMessage';
import { currentChat } from '../openedChat';
import { closePage, openPage, settle, visitChat } from '../testing/pageFixture';
import type { ServerMessage } from '../types';
import { removeGoneChats } from './goneChats';
import { refreshConversation } from './refreshConversation';

const MESSAGES = 'GET /message/chat/1';
const KEY = keyOfChat(1);

/** Returns the messages with these ids. Odd ids are questions, even ids are answers. */
const stored = (...ids: number[]): ServerMessage[] =>
  ids.map((id) => ({ id, type: id % 2 ? 'user' : 'assistant', text: String(id) }));

/**
 * Returns undefined, not an empty list, once chat 1 has left the store. The last test relies on
 * this difference.
 */
const shown = () => chatWithId(1)?.messages.map(({ text }) => text);

/**
 * Opens chat 1 with messages that already have service ids, and returns the service so that tests
 * can count its requests. Tests keep the `answers` object and change it later, to alter what the
 * next request gets. More than a minute passes before a test goes on, because
 * `refreshConversation` reloads the messages only if `isRefreshDue` agrees.
 */
async function openChatOne(answers: Record<string, unknown>, ...ids: number[]) {
  const service = fakeService(answers);
  openPage({
    chats: [{ id: 1, title: 'One', model: 'gpt-5', messages: stored(...ids) }],
    settings: { isStreamingActive: true },
  });
  await visitChat(1);
  await settle(61_000);
  return service;
}

afterEach(closePage);

// The response's first id decides what counts as deleted. In the fourth case it is 3, so 5 and 6
// are removed because the response lacks them, while 1 and 2 stay because they are older than 3.
// An empty response has no first id, so 0 is used and all known messages go.
test.each([
  ['were added on another device', [1, 2], [1, 2, 3, 4], [1, 2, 3, 4]],
  ['were deleted on another device', [1, 2, 3, 4, 5, 6], [1, 2, 5, 6], [1, 2, 5, 6]],
  ['were edited on another device', [1, 2, 3, 4], [1, 2, 5, 6], [1, 2, 5, 6]],
  ['are older than those that the service returns', [1, 2, 3, 4, 5, 6], [3, 4, 7, 8], [1, 2, 3, 4, 7, 8]],
  ['were all deleted on another device', [1, 2], [], []],
])('a refresh brings the chat up to date when messages %s', async (_, before, answer, expected) => {
  await openChatOne({ [MESSAGES]: stored(...answer) }, ...before);
  // Not awaited, because an empty response for a chat with known messages is doubted and requested
  // again after a pause. That pause has to pass within `settle`.
  void refreshConversation(KEY);
  await settle(10_000);
  expect(shown()).toEqual(expected.map(String));
});

test('no message disappears when the service returns nothing for a moment', async () => {
  const answers: Record<string, unknown> = { [MESSAGES]: [] };
  await openChatOne(answers, 1, 2);
  void refreshConversation(KEY);
  // By now the first, empty response has arrived, but the second request is still to come. It gets
  // the messages that are set next.
  await settle(1000);
  answers[MESSAGES] = stored(1, 2, 3, 4);
  await settle(10_000);
  expect(shown()).toEqual(['1', '2', '3', '4']);
});

test('a service in trouble gets the next request after a minute, and no sooner, even if the user does not return again', async () => {
  const answers: Record<string, unknown> = { [MESSAGES]: () => errorResponse(503) };
  const { sent } = await openChatOne(answers, 1, 2);
  void refreshConversation(KEY);
  await settle(59_000);
  // The one request is the refresh itself, so opening the chat has sent none. Both messages form
  // an answered pair, so no poll for a remote answer can add to the count either.
  expect(sent(MESSAGES)).toHaveLength(1);
  answers[MESSAGES] = stored(1, 2, 3, 4);
  await settle(12_000);
  expect(shown()).toEqual(['1', '2', '3', '4']);
});

test('messages from here and from other devices stand in their order, and a question that fails here stays last', async () => {
  const answers: Record<string, unknown> = {
    [MESSAGES]: stored(1, 2),
    'POST /message/streaming': () => streamResponse({ chunk: 'Here' }, { mainText: 'Here', questions: [] }),
  };
  await openChatOne(answers, 1, 2);
  void sendMessage(KEY, 'Asked here');
  // Set right after the question is sent, so that the fetch for the answer's id, about 500 ms
  // after the answer's end, finds ids 3 and 4 for the pair that was asked here.
  answers[MESSAGES] = [
    ...stored(1, 2),
    { id: 3, type: 'user', text: 'Asked here' },
    { id: 4, type: 'assistant', text: 'Here' },
  ];
  await settle(10_000);
  // The refused question gets no service id. The later refresh must therefore keep it, and put 5
  // and 6 above it.
  answers['POST /message/streaming'] = () => errorResponse(403, { message: 'No' });
  void sendMessage(KEY, 'Refused');
  await settle(61_000);
  answers[MESSAGES] = [...(answers[MESSAGES] as ServerMessage[]), ...stored(5, 6)];
  await refreshConversation(KEY);
  expect(shown()).toEqual(['1', '2', 'Asked here', 'Here', '5', '6', 'Refused']);
});

test.each<[string, () => void, string[]]>([
  ['an edit', () => editQuestion(KEY, currentChat().messages[0] as never), ['1', '2']],
  ['a deletion', () => markOrDeleteMessage(KEY, currentChat().messages[0] as never), ['1', '2']],
  ['a question', () => void sendMessage(KEY, 'Asked'), ['1', '2', 'Asked']],
])('%s that begins during a refresh is not disturbed by its response', async (_, begin, expected) => {
  // The response takes 1000 ms and the action begins after 500 ms, so `reloadConversation` finds
  // work in progress when it checks the chat again, and drops the response. Otherwise 3 and 4
  // would appear below 1 and 2. The question's own answer stays out for the whole test.
  const answers = { [MESSAGES]: () => sleep(1000).then(() => stored(3, 4)), 'POST /message/streaming': sleep(600_000) };
  await openChatOne(answers, 1, 2);
  void refreshConversation(KEY);
  await settle(500);
  begin();
  await settle(700);
  expect(shown()).toEqual(expected);
});

/** Returns a question that was asked on another device just now. */
const asked = (id: number): ServerMessage => ({
  id,
  type: 'user',
  text: String(id),
  createdAt: new Date().toISOString(),
});

test('the polls for the answer to a question from another device become rarer, and end after ten minutes', async () => {
  const answers: Record<string, unknown> = {};
  const { sent } = await openChatOne(answers, 1, 2);
  answers[MESSAGES] = [...stored(1, 2), asked(3)];
  await refreshConversation(KEY);
  const countLooks = async (wait: number) => {
    const before = sent(MESSAGES).length;
    await settle(wait);
    return sent(MESSAGES).length - before;
  };
  // The pauses are 10, 20, 40 and then 60 seconds, so the polls come after 10, 30, 70, 130 and 190
  // seconds. The first 69 seconds contain two of them, and the next 120 seconds, up to second 189,
  // contain two more.
  expect([await countLooks(69_000), await countLooks(120_000)]).toEqual([2, 2]);
  await settle(10 * 60_000);
  expect(await countLooks(30 * 60_000)).toBe(0);
  answers[MESSAGES] = stored(1, 2, 3, 4);
  await refreshConversation(KEY);
  expect([shown(), await countLooks(60_000)]).toEqual([['1', '2', '3', '4'], 0]);
});

test('the answer to a question from another device also comes if another question was answered meanwhile', async () => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => streamResponse({ chunk: 'Here' }, { mainText: 'Here', questions: [] }),
  };
  const { sent } = await openChatOne(answers, 1, 2);
  const here: ServerMessage[] = [
    { ...asked(15), text: 'Asked here' },
    { id: 16, type: 'assistant', text: 'Here' },
  ];
  // The question with id 13 comes from another device. The page first sees it when it fetches the
  // id of its own answer, and the change in `questionsUnderWayStore` then starts the polls without
  // a call of `refreshConversation`.
  answers[MESSAGES] = [...stored(1, 2), asked(13), ...here];
  void sendMessage(KEY, 'Asked here');
  await settle(10_000);
  expect(shown()).toEqual(['1', '2', '13', 'Asked here', 'Here']);
  // Answer 18 directly follows answer 16, so `findRemoteQuestionId` counts one late answer and
  // skips one unanswered question. Question 13 was the only one, so the polls end.
  answers[MESSAGES] = [...stored(1, 2), asked(13), ...here, ...stored(18)];
  await settle(60_000);
  expect(shown()).toEqual(['1', '2', '13', 'Asked here', 'Here', '18']);
  const { length } = sent(MESSAGES);
  await settle(10 * 60_000);
  expect(sent(MESSAGES)).toHaveLength(length);
});

test('a chat that is gone stays with its draft until the user leaves it', async () => {
  await openChatOne({ [MESSAGES]: () => errorResponse(404) }, 1, 2);
  writeDraft(KEY, 'Half a thought');
  await refreshConversation(KEY);
  // The key of the open chat is passed, so the chat stays although the 404 has marked it as gone.
  // After the visit to another chat, the same call removes it, and the draft is found under the
  // key of the chat that is open then.
  await removeGoneChats(KEY);
  expect([shown(), readDraft(KEY)]).toEqual([['1', '2'], 'Half a thought']);
  await visitChat(0);
  await removeGoneChats(currentChat().key);
  expect([shown(), readDraft(currentChat().key)]).toEqual([undefined, 'Half a thought']);
});

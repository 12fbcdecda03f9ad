// @vitest-environment jsdom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { keepFile } from '~/attachments/keptFiles';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService, streamResponse } from '~/foundation/http/testing/fakeService';
import { keyOfChat } from '../chatKeys';
import { updateChat } from '../chatStore';
import { repeatQuestion } from '../conversation/repeatQuestion';
import { sendMessage, sendWithoutComposer } from '../conversation/sendMessage';
import { initializeChats } from '../list/receiveChats';
import { currentChat } from '../openedChat';
import { REPEAT_SEARCH_MS } from '../questions/questionStates';
import { mustReturnToComposer, questionsUnderWay, restoreQuestions } from '../questions/questionsUnderWay';
import {
  chunk,
  NEXT_ANSWER,
  NEXT_QUESTION,
  OLD_CHAT,
  openPageWithOldChat,
  PHOTO_FILE,
  pairOf,
  photo,
  STREAMING_ERROR_NOTICE,
  streamHello,
} from '../testing/oldChatFixture';
import { closePage, questionAt, settle, shownTexts, unsentTexts, visitChat } from '../testing/pageFixture';
import { loadConversation } from './restoredQuestions';
import { loadMessages } from './storedMessages';

beforeEach(openPageWithOldChat);
afterEach(closePage);

test.each([
  'More',
  // The chat already contains a message with this text.
  'Hi',
])('a message can be sent before the earlier ones have loaded: "%s"', async (text) => {
  // The history takes 100 ms, so the message is sent while it is still loading. The question must
  // wait for it, which is why the GET comes before the POST in the list of requests below.
  const { requests } = fakeService({
    'GET /message/chat/6': () => sleep(100).then(() => OLD_CHAT.messages),
    'POST /message/streaming': streamHello,
  });
  initializeChats({ chats: [{ ...OLD_CHAT, id: 6, messages: [] }], folders: [] });
  await visitChat(6);
  sendMessage(currentChat().key, text);
  expect(shownTexts()).toEqual([text]);
  await settle(400);
  // With "Hi", the stored message of the same text must not be taken for the new question.
  // Otherwise one of the two would be missing here.
  expect(shownTexts()).toEqual(['Hi', 'Hello', text, 'Hello']);
  // There is no request that changes the chat's title.
  expect(requests.map(({ call }) => call)).toEqual(['GET /message/chat/6', 'POST /message/streaming']);
});

test('a question is shown once, even if the earlier messages could not be loaded when it was sent', async () => {
  // The entries are replaced during the test, so that the same request fails at first and succeeds
  // later.
  const answers: Record<string, unknown> = {
    'GET /message/chat/6': () => errorResponse(503),
    'POST /message/streaming': streamHello,
  };
  fakeService(answers);
  initializeChats({ chats: [{ ...OLD_CHAT, id: 6, messages: [] }], folders: [] });
  await visitChat(6);
  sendMessage(currentChat().key, 'More');
  await settle(200);
  answers['GET /message/chat/6'] = [
    ...(OLD_CHAT.messages ?? []),
    { id: 3, type: 'user', text: 'More' },
    { id: 4, type: 'assistant', text: 'Hello' },
  ];
  // The failed load has left `hasLoadedMessages` false, so this requests the messages again. The
  // stored "More" and "Hello" must then be matched with the two that the page already shows.
  await loadMessages(keyOfChat(6));
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello']);
});

test.each([
  ['an answer', streamHello, ['Hi', 'Hello', 'More', 'Hello']],
  ['a refusal', () => errorResponse(403, { message: 'No' }), ['Hi', 'Hello', 'More']],
])(
  'after %s, the chat shows earlier messages that had failed to load, and no error about them',
  async (_, answer, shown) => {
    const answers: Record<string, unknown> = {
      'GET /message/chat/6': () => errorResponse(503),
      'POST /message/streaming': () => {
        // The earlier messages become available only when the question reaches the service. They
        // can therefore only come from a load that follows the sending, not from one before it.
        answers['GET /message/chat/6'] = OLD_CHAT.messages;
        return answer();
      },
    };
    fakeService(answers);
    initializeChats({ chats: [{ ...OLD_CHAT, id: 6, messages: [] }], folders: [] });
    await visitChat(6);
    const { key } = currentChat();
    // This question waits until the chat's messages are loaded. No stored message has its text, so
    // it must end up in the composer, even though the messages arrive by way of another question.
    restoreQuestions(key, [{ id: 'a', state: 'left', text: 'From before the reload', after: 2 }]);
    await loadConversation(key);
    expect(currentChat().loadFailure).toBeDefined();
    sendMessage(key, 'More');
    await settle(20_000);
    expect([shownTexts(), currentChat().loadFailure]).toEqual([shown, undefined]);
    expect(unsentTexts()).toEqual(['From before the reload']);
  },
);

test.each([
  ['arrive later, but are older than the question', 30_000, () => OLD_CHAT.messages],
  ['fail to load later', 40_000, () => errorResponse(503)],
  ['never arrive', 600_000, () => OLD_CHAT.messages],
])('a question is sent although the earlier messages %s', async (_, milliseconds, respond) => {
  const stored = [...(OLD_CHAT.messages ?? [])];
  // Only the first request for the messages is slow. Later ones get a copy of what is stored at
  // that moment, so that messages added afterwards don't slip into a response already given.
  let isFirst = true;
  const { sent } = fakeService({
    'GET /message/chat/7': () => {
      if (!isFirst) return [...stored];
      isFirst = false;
      return sleep(milliseconds).then<unknown>(respond);
    },
    'POST /message': () => {
      stored.push({ id: 3, type: 'user', text: 'Hi' });
      return { jobId: 1 };
    },
    'GET /jobs/1': () => {
      // Two old messages and the question make three, so the job keeps running until the test
      // stores the answer as the fourth.
      if (stored.length < 4) return { status: 'running' };
      return { status: 'completed', data: { answer: 'Deep' } };
    },
  });
  initializeChats({ chats: [{ ...OLD_CHAT, id: 7, messages: [], model: 'o3-pro' }], folders: [] });
  await visitChat(7);
  sendMessage(currentChat().key, 'Hi');
  await settle(21_000);
  // The first response is still outstanding in all three cases, as the shortest takes 30 seconds.
  // Nevertheless the question is shown and the chat no longer counts as loading.
  expect([shownTexts(), currentChat().isLoadingMessages]).toEqual([['Hi'], false]);
  await settle(40_000);
  // 61 seconds have passed, so the responses that take 30 and 40 seconds are in. The one that
  // takes 600 seconds doesn't come before the test ends, so there the history must come from
  // another request.
  stored.push({ id: 4, type: 'assistant', text: 'Deep' });
  await settle(60_000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'Hi', 'Deep']);
  expect([sent('POST /message').length, currentChat().loadFailure]).toEqual([1, undefined]);
});

test('in such a chat, too, a repeated question that was answered is not paid for again', async () => {
  const answers: Record<string, unknown> = {
    'GET /message/chat/6': () => errorResponse(503),
    'POST /message/streaming': () => streamResponse(new Error('gone')),
  };
  const { sent } = fakeService(answers);
  initializeChats({ chats: [{ ...OLD_CHAT, id: 6, messages: [] }], folders: [] });
  await visitChat(6);
  sendMessage(currentChat().key, 'More');
  await settle(60_000);
  repeatQuestion(currentChat().key);
  // Loading still fails, so the first repeat can't find out whether the service has answered.
  // Waiting longer than `REPEAT_SEARCH_MS` lets its search end before the second repeat.
  await settle(REPEAT_SEARCH_MS + 3000);
  // Now the service has both the question and its answer. The second repeat must find them and
  // show the answer without another POST.
  answers['GET /message/chat/6'] = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, NEXT_ANSWER];
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect([shownTexts(), sent('POST /message/streaming').length]).toEqual([['Hi', 'Hello', 'More', 'Hello there'], 1]);
});

test.each([
  ['the device is offline', () => Promise.reject(new TypeError('Failed to fetch')), false],
  ['there is no connection', () => Promise.reject(new TypeError('Failed to fetch')), true],
  ['the service is down', () => errorResponse(503, { message: 'Busy' }), true],
])(
  'a question that is asked while %s is not taken for an old one, and "Repeat" sends it once',
  async (_, fail, isOnline) => {
    const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline);
    onTestFinished(() => void online.mockRestore());
    // Both new questions resemble old ones: "Hi" has the text of message 1, and the photo, like
    // message 3, has no text. Taking one for the other would show an old answer as the new one.
    const history = [...pairOf(1, 'Hi', 'Hello'), { id: 3, type: 'user', text: '', files: [PHOTO_FILE] }, NEXT_ANSWER];
    let isDown = true;
    const { requests } = fakeService(({ call }) => {
      if (isDown) return fail();
      return call === 'POST /file/recognize' ? { text: 'At sea' } : history;
    });
    // Makes the chat load its history again, which fails as long as `isDown` is true.
    updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
    await visitChat(5);
    const { key } = currentChat();
    sendMessage(key, 'Hi');
    await settle(1000);
    sendWithoutComposer(key, '', undefined, [keepFile(photo.file)]);
    await settle(10_000);
    isDown = false;
    online.mockReturnValue(true);
    await loadConversation(key);
    await settle(60_000);
    // The two questions end differently. "Hi" goes back into the composer, while the photo stays
    // at the end of the chat with an error of status 500, ready to be repeated.
    expect([shownTexts(), unsentTexts(), currentChat().send.error]).toEqual([
      ['Hi', 'Hello', '', 'Hello there', ''],
      ['Hi'],
      expect.objectContaining({ statusCode: 500 }),
    ]);
    // After a reload, the question is in the composer.
    expect(questionsUnderWay(key).map(mustReturnToComposer)).toEqual([true]);

    // Clears the record of requests, so that the count below covers only what the repeat sends.
    requests.length = 0;
    repeatQuestion(key);
    await settle(1000);
    expect(shownTexts()).toEqual(['Hi', 'Hello', '', 'Hello there', '', 'At sea']);
    expect(requests.filter(({ call }) => call === 'POST /file/recognize')).toHaveLength(1);
  },
);

test('an answer that the service stores with another text is never shown twice', async () => {
  // The stream says "Hello", but the service stores "Good day". The two can't be matched by their
  // text, only by their place after the question.
  const answer = { id: 4, type: 'assistant', text: 'Good day' };
  fakeService({
    'POST /message/streaming': streamHello,
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), NEXT_QUESTION, answer],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  for (const wait of [1000, 10_000]) {
    await settle(wait);
    expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello']);
  }
  // Place 3 holds the answer. It keeps the streamed text, but has taken the id of the stored one.
  expect(questionAt(3).messageId).toBe(4);
});

test('a question from another device appears once an answer has come', async () => {
  // Id 30 lies between the last known message and this page's question, which is stored as 31. So
  // the message belongs above "More", although the page learns of it later.
  const elsewhere = { id: 30, type: 'user', text: 'On the phone' };
  const { messages = [] } = OLD_CHAT;
  fakeService({
    'POST /message/streaming': streamHello,
    'GET /message/chat/5': [
      ...messages,
      elsewhere,
      { ...NEXT_QUESTION, id: 31 },
      { ...NEXT_ANSWER, id: 32, text: 'Hello' },
    ],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'On the phone', 'More', 'Hello']);
});

// The old history begins with "More" and "Hello", which look like the new question and, in the
// first case, like the full version of its answer "Hel". In the second case the service never
// stores the question, so the old "More" is the only one it has.
test.each([
  [
    'an incomplete answer',
    () => streamResponse(chunk('Hel'), new Error('gone')),
    [{ ...NEXT_QUESTION, id: 5 }],
    ['More', `Hel${STREAMING_ERROR_NOTICE}`],
  ],
  ['a question that never arrived', () => new Promise(() => {}), [], ['More']],
])('if the earlier messages load late, %s is not taken for one of them', async (_, answer, stored, expected) => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': answer,
    'GET /message/chat/5': () => errorResponse(500),
  };
  fakeService(answers);
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  sendMessage(key, 'More');
  await settle(400);
  // The history arrives only after the question was sent without it, so the page had no last
  // message id to tell old messages from new ones.
  answers['GET /message/chat/5'] = [...pairOf(1, 'More', 'Hello'), ...pairOf(3, 'Why?', 'Help'), ...stored];
  await settle(6000);
  await loadMessages(key);
  await settle(40_000);
  expect(shownTexts()).toEqual(['More', 'Hello', 'Why?', 'Help', ...expected]);
});

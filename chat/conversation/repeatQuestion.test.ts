// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { keepFile } from '~/attachments/keptFiles';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService, streamResponse } from '~/foundation/http/testing/fakeService';
import { userStore } from '~/foundation/shell/user';
import { keyOfChat } from '../chatKeys';
import { chatWithId, isBusy } from '../chatStore';
import { initializeChats } from '../list/receiveChats';
import { currentChat } from '../openedChat';
import { REPEAT_SEARCH_MS } from '../questions/questionStates';
import {
  chunk,
  END_OF_ANSWER,
  MAX_QUICK_ANSWER_WAIT_MS,
  NEXT_ANSWER,
  NEXT_QUESTION,
  OLD_CHAT,
  openPageWithOldChat,
  openStream,
  photo,
  STREAMING_ERROR_NOTICE,
  streamHello,
} from '../testing/oldChatFixture';
import { closePage, settle, shownTexts, visitChat } from '../testing/pageFixture';
import { repeatQuestion } from './repeatQuestion';
import { sendMessage, sendWithoutComposer } from './sendMessage';

// The tests below count on chat 5 holding the question "Hi" and the answer "Hello". That is why
// the expected lists begin with these two texts, or skip them with `slice(2)`.
beforeEach(openPageWithOldChat);
afterEach(closePage);

// A row gives the response to the streaming request, the status code that the chat's error must
// have, and sometimes a longer wait. Broken and empty responses count as 500, while a refusal
// keeps its own 403. The last row's promise never settles, so that failure only shows once the
// client's own waiting time is over.
test.each([
  ['an empty body', () => streamResponse(), 500],
  ['a connection that breaks at once', () => streamResponse(new Error('gone')), 500],
  ['a refusal', () => errorResponse(403, { message: 'No', type: 'NoAccessError' }), 403],
  [
    'a connection that breaks before the service has the question,',
    () => new Promise(() => {}),
    500,
    MAX_QUICK_ANSWER_WAIT_MS,
  ],
])('after %s the message can be sent again', async (_, answer, statusCode, waitMs = 10_000) => {
  // The test replaces an entry of this object after it was passed to `fakeService`. So it needs a
  // reference to the object, and the service has to look up the entry at each request.
  const answers: Record<string, unknown> = {
    'POST /message/streaming': answer,
    'GET /message/chat/5': OLD_CHAT.messages,
    'GET /user': userStore.getState().user,
  };
  fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // The question may have arrived in spite of the failure, so the client first waits for its answer.
  await settle(waitMs);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'More']);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: { statusCode } });

  answers['POST /message/streaming'] = streamHello;
  // Another chat is open when the question is repeated. The error must stay with chat 5 and not
  // appear here, and the answer must reach chat 5 in the background. So the last check reads the
  // store through `chatWithId` instead of the shown texts.
  await visitChat(0);
  expect(currentChat().send.error).toBeNull();
  repeatQuestion(keyOfChat(5));
  await settle(1000);
  expect(chatWithId(5)?.messages.map(({ text }) => text)).toEqual(['Hi', 'Hello', 'More', 'Hello']);
});

// A row lists the messages stored after the question, the texts shown at the end, and the expected
// deletions. Without a stored answer, `repeatQuestion` deletes question 3 before it sends a new
// one, or the service would hold the question twice. With answer 4, the check returns "answered"
// before the deletion, so no message is deleted.
test.each([
  ['is deleted there and sent again', [], ['Hi', 'Hello', 'More', 'Hello'], [{ chatId: 5, messageIds: [3] }]],
  [
    'shows the answer that was stored with it',
    [{ id: 4, type: 'assistant', text: 'Here' }],
    ['Hi', 'Hello', 'More', 'Here'],
    [],
  ],
])('a repeated question that the service had stored %s', async (_, answered, expected, deleted) => {
  const answers: Record<string, unknown> = { 'POST /message/streaming': () => streamResponse(new Error('gone')) };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // The service's messages can't be loaded, so the client doesn't know what became of the question.
  await settle(MAX_QUICK_ANSWER_WAIT_MS);
  answers['POST /message/streaming'] = streamHello;
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), { id: 3, type: 'user', text: 'More' }, ...answered];
  repeatQuestion(currentChat().key);
  await settle(10_000);
  expect(shownTexts()).toEqual(expected);
  expect(sent('DELETE /message/')).toEqual(deleted);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
});

test.each([403, 429, 503])(
  'half an answer stays when the service refuses the repeated question with %i',
  async (status) => {
    const half = [NEXT_QUESTION, { ...NEXT_ANSWER, text: 'Hel' }];
    const stored = [...(OLD_CHAT.messages ?? []), ...half];
    // The deletion takes the last two entries off `stored`, which at first are the question and
    // its half answer. From then on the service no longer has the half answer, so the page can
    // keep it only because `repeatQuestion` hands it on as `halfAnswer`.
    const answers: Record<string, unknown> = {
      'POST /message/streaming': () => streamResponse(chunk('Hel'), { type: 'streamingError', data: '' }),
      'GET /message/chat/5': () => stored,
      'DELETE /message/': () => void stored.splice(-2),
    };
    fakeService(answers);
    await visitChat(5);
    sendMessage(currentChat().key, 'More');
    await settle(10_000);
    answers['POST /message/streaming'] = () => errorResponse(status, { message: 'No' });
    // One second after an error of the service, the client is still checking whether an answer has come.
    for (const pause of [10_000, 1000, 10_000]) {
      repeatQuestion(currentChat().key);
      await settle(pause);
      if (pause > 1000) expect(shownTexts().slice(2)).toEqual(['More', `Hel${STREAMING_ERROR_NOTICE}`]);
    }
    answers['POST /message/streaming'] = streamHello;
    repeatQuestion(currentChat().key);
    await settle(1000);
    // A repeat that succeeds replaces the half answer. "Hel" and its notice are gone, and the new
    // answer isn't appended to them.
    expect(shownTexts().slice(2)).toEqual(['More', 'Hello']);
  },
);

test('an answer that arrives while "Repeat" can\'t reach the service is shown without another press', async () => {
  const { answer, write, end } = openStream();
  const stored = [...(OLD_CHAT.messages ?? [])] as object[];
  const answers: Record<string, unknown> = {
    'POST /message/streaming': answer,
    'GET /message/chat/5': () => [...stored],
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  const { key } = currentChat();
  sendMessage(key, 'More');
  // `repeatQuestion` returns at once while the chat is busy, so the stream first stays silent
  // until the client has stopped waiting.
  await settle(70_000);
  repeatQuestion(key);
  await settle(REPEAT_SEARCH_MS + 5000);
  // Loading the messages now takes three seconds and then fails. The second press is therefore
  // still checking for an answer when the first stream delivers one a second later.
  answers['GET /message/chat/5'] = () => sleep(3000).then(() => errorResponse(503));
  repeatQuestion(key);
  await settle(1000);
  write(chunk('Hello there'));
  write(END_OF_ANSWER);
  end();
  await settle(3000);
  answers['GET /message/chat/5'] = () => [...stored];
  await settle(5000);
  // The service lists the question and its answer only some seconds after the page has received
  // the answer. The earlier loads, which lack both, must not remove the answer or cause a second
  // request.
  stored.push(NEXT_QUESTION, NEXT_ANSWER);
  await settle(10_000);
  expect([shownTexts().at(-1), sent('POST /message/streaming').length]).toEqual(['Hello there', 1]);
});

test('a job that reports its work again is not paid for twice, however long its state was unknown', async () => {
  const answers: Record<string, unknown> = {
    'POST /message': { jobId: 1 },
    'GET /jobs/1': () => errorResponse(503),
    'GET /message/chat/5': OLD_CHAT.messages,
  };
  const { sent } = fakeService(answers);
  initializeChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'Think');
  await settle(60_000);
  repeatQuestion(currentChat().key);
  await settle(REPEAT_SEARCH_MS + 5000);
  // The first press has ended its search without learning anything about the job. The chat must be
  // free again, because the next press would otherwise return without doing anything.
  expect(isBusy(currentChat())).toBe(false);
  answers['GET /jobs/1'] = { status: 'running' };
  await settle(5000);
  repeatQuestion(currentChat().key);
  await settle(5000);
  // The chat waits again, but there was only one `POST /message`. The second press waits for job 1
  // instead of starting another job.
  expect([isBusy(currentChat()), sent('POST /message').length]).toEqual([true, 1]);
});

test.each([
  ['arrives', () => streamHello()],
  ['is lost with its connection', () => Promise.reject(new TypeError('gone'))],
  ['breaks off', () => Promise.reject(new TypeError('gone')), [chunk('Hel')]],
])('an answer that is silent for a long time and then %s is paid for once', async (_, end, begun?: object[]) => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => {
      // The silence lasts 360 seconds, and the first press comes after 310, so the request is
      // still open then. Without `begun` the whole response is delayed. With it, the response
      // starts with "Hel" and then the stream hangs on `rest`.
      const rest = sleep(6 * 60_000).then(end);
      return begun ? streamResponse(...begun, rest as Promise<never>) : rest;
    },
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), NEXT_QUESTION],
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  for (const wait of [5 * 60_000 + 10_000, REPEAT_SEARCH_MS + 5000]) {
    await settle(wait);
    repeatQuestion(currentChat().key);
  }
  await settle(1000);
  // The answer appears among the stored messages only after both presses. Until then the service
  // shows the question without an answer, which must not be taken as a reason to send it again.
  answers['GET /message/chat/5'] = [
    ...(OLD_CHAT.messages ?? []),
    NEXT_QUESTION,
    { id: 4, type: 'assistant', text: 'Hello' },
  ];
  await settle(10_000);
  expect([shownTexts().at(-1), sent('POST /message/streaming').length]).toEqual(['Hello', 1]);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
});

// A question with a photo goes to a different path than plain text, so each row names the request
// that is answered and counted.
test.each([
  ['', 'POST /message/streaming', streamHello],
  [' about a photo', 'POST /file/recognize', () => ({ text: 'Hello' })],
])(
  'a question%s that is sent offline fails at once, and "Repeat" sends it again at once',
  async (about, request, answer) => {
    vi.stubGlobal('navigator', { onLine: false });
    const service = { isLineGone: true };
    // A function serves all requests here, so that while the line is gone every one of them fails
    // with the `TypeError` that `fetch` throws without a network.
    const { sent } = fakeService(({ call }) => {
      if (service.isLineGone) throw new TypeError('Failed to fetch');
      return call === request ? answer() : OLD_CHAT.messages;
    });
    await visitChat(5);
    sendWithoutComposer(currentChat().key, 'More', undefined, about ? [keepFile(photo.file)] : []);
    await settle(1000);
    expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: { statusCode: 500 } });

    vi.stubGlobal('navigator', { onLine: true });
    service.isLineGone = false;
    repeatQuestion(currentChat().key);
    await settle(1000);
    expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello']);
    // The single request comes from "Repeat". The first press sends at once, without a search,
    // because the offline question can't have reached the service.
    expect(sent(request)).toHaveLength(1);
  },
);

test.each<[string, () => unknown, boolean?]>([
  ['a gateway responds with an error', () => new Response('<h1>', { status: 502 })],
  ['the connection breaks', () => Promise.reject(new TypeError('gone'))],
  ['the device is offline again', () => void window.dispatchEvent(new Event('offline')), false],
])(
  'a question that is sent just as the connection returns is paid for once, although %s',
  async (_, end, isBack = true) => {
    vi.stubGlobal('navigator', { onLine: false });
    const stored = [...(OLD_CHAT.messages ?? [])];
    const { sent } = fakeService({
      'POST /message/streaming': () => {
        // The question is stored as soon as the request arrives, 20 seconds before the response
        // fails. So the failure says nothing about whether the service is working on an answer,
        // even though the browser reported being offline when the question was sent.
        stored.push(NEXT_QUESTION as (typeof stored)[number]);
        return sleep(20_000).then(end);
      },
      'GET /message/chat/5': () => [...stored],
    });
    await visitChat(5);
    sendMessage(currentChat().key, 'More');
    await settle(100);
    vi.stubGlobal('navigator', { onLine: isBack });
    await settle(25_000);
    repeatQuestion(currentChat().key);
    await settle(5000);
    // The answer is stored five seconds after the press. The press must still be looking for it,
    // or the question would have been sent a second time.
    stored.push(NEXT_ANSWER as (typeof stored)[number]);
    await settle(10_000);
    expect([shownTexts().at(-1), sent('POST /message/streaming').length]).toEqual(['Hello there', 1]);
  },
);

// @vitest-environment jsdom
// Tests with a service that stores each question: its failures, lost responses, and questions of other browser tabs.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setAttachmentsIfNone } from '~/attachments/attachments';
import { keepFile } from '~/attachments/keptFiles';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService, type SentRequest, streamResponse } from '~/foundation/http/testing/fakeService';
import { userStore } from '~/foundation/shell/user';
import { editDraftKeyOf, writeDraft } from '~/messages/composer/composerDraft';
import type { ChatMessage } from '~/messages/types';
import { isBusy, updateChat } from '../chatStore';
import { markOrDeleteMessage } from '../conversation/deleteMessages';
import { cancelEdit, editQuestion, sendEdited } from '../conversation/editQuestion';
import { repeatQuestion } from '../conversation/repeatQuestion';
import { sendMessage, sendWithoutComposer } from '../conversation/sendMessage';
import { applyKeptDraft, keptDraftOf } from '../drafts/wholeDraft';
import { initializeChats } from '../list/receiveChats';
import { currentChat } from '../openedChat';
import { REPEAT_SEARCH_MS } from '../questions/questionStates';
import { restoreQuestions } from '../questions/questionsUnderWay';
import { chunk, END_OF_ANSWER } from '../testing/oldChatFixture';
import { closePage, openPage, settle, shownTexts, unsentTexts, visitChat } from '../testing/pageFixture';
import type { ServerMessage } from '../types';
import { loadConversation } from './restoredQuestions';

const THOUGHT = { type: 'reasoningContent', data: 'Hm' };
const FAILURE = { type: 'streamingError', data: '' };
/**
 * The connection breaks before the first chunk. The service has stored the question by then, so
 * its answer can still turn up later.
 */
const lose = () => streamResponse(new Error('gone'));
/**
 * Unlike `turnDown`, this leaves the question among the stored messages.
 */
const fail = () => errorResponse(500, { message: 'No' });
/** Refuses the question without storing it. */
const turnDown = (status: number) => () => {
  // `take` stores a question before it calls the answer function, so the last stored message is
  // the question being refused. `lastId` is not set back, so its id is not used again.
  stored = stored.slice(0, -1);
  return errorResponse(status, { message: 'No' });
};
/** Streams this answer to the next question, and stores it. */
const answerWith = (text: string) => () => {
  // The answer is stored a little after the stream has begun, but before the client's first fetch
  // for its id, which waits 500 ms after the answer's end.
  setTimeout(() => store('assistant', text), 300);
  return streamResponse(chunk(text), END_OF_ANSWER);
};

let stored: ServerMessage[];
let lastId: number;
/**
 * Only loading the chat's messages fails while this is true. Questions are still accepted and
 * stored, so a "Repeat" that paid again would show up in `paid`.
 */
let isDown: boolean;
/**
 * If set, it handles DELETE requests in place of the normal removal, and the stored messages stay
 * as they are.
 */
let deletion: (() => unknown) | undefined;
let service: ReturnType<typeof fakeService>;

/**
 * Builds a new array instead of changing the old one, so a list that a response or the page has
 * already received does not grow afterwards.
 */
function store(type: ServerMessage['type'], text: string, files?: ServerMessage['files']): void {
  lastId += 1;
  stored = [...stored, { id: lastId, type, text, files }];
}

/** Starts the service. It stores each question that arrives, and responds with the next one of `answers`. */
function open(...answers: (() => unknown)[]): void {
  // Each question uses up one entry of `answers`, on either sending route. When none is left, the
  // question is stored and the response is undefined. The route for file recognition does not come
  // through here, so a question that fails there is not stored.
  const take = ({ body }: SentRequest) => {
    store('user', String(body.text));
    return answers.shift()?.();
  };
  service = fakeService({
    'POST /message/streaming': take,
    'POST /message': take,
    'POST /file/recognize': fail,
    'GET /message/chat/5': () => (isDown ? errorResponse(503) : sleep(300).then(() => stored)),
    'DELETE /message/': ({ body }: SentRequest) => {
      if (deletion) return deletion();
      stored = stored.filter(({ id }) => !(body.messageIds as number[]).includes(id));
    },
    'GET /user': () => userStore.getState().user,
    'GET /user/answers-count/v2': () => sleep(300).then(() => ({ leftAnswersCount: 100 })),
    'POST /message/context/calculate': { requestLengthCoefficient: 1, decreasedRequestCount: 1 },
  });
}

const chats = () => [{ id: 5, title: 'Old', model: 'gpt-5', messages: stored }];
/**
 * What the service has, as opposed to `shownTexts`, which tells what the page shows. Tests compare
 * both to find messages that were removed on one side only.
 */
const wordsThere = () => stored.map(({ text }) => text);
/**
 * Counts the questions that reached either sending route, including refused ones. Questions from
 * `askOffline` don't count, because their requests never get to the service.
 */
const paid = () => service.sent('POST /message/streaming').length + service.sent('POST /message').length;

async function ask(text: string, waitMs: number): Promise<void> {
  sendMessage(currentChat().key, text);
  await settle(waitMs);
}

async function repeat(waitMs: number): Promise<void> {
  repeatQuestion(currentChat().key);
  await settle(waitMs);
}

/**
 * Both actions take two presses. The first one marks the message or opens its edit, and the second
 * one deletes it or sends the edit with `text`. The message is looked up by its place at each
 * press, so an index can mean another message once the chat has changed, and nothing happens if
 * the place is empty.
 */
function press(what: string, index: number, text = 'Even more'): void {
  const { key, messages } = currentChat();
  const message = messages[index];
  if (!message) return;
  if (what === 'deleted') markOrDeleteMessage(key, message);
  else if (message.isEditing) {
    writeDraft(editDraftKeyOf(message), text);
    sendEdited(key, text);
  } else editQuestion(key, message);
}

/**
 * Simulates a reload: a new page gets what the service has stored by now, and of the old page only
 * the questions under way survive. They must be read before `closePage`, and they go through JSON
 * so that nothing survives that could not be saved as text.
 */
async function loadAnew(): Promise<void> {
  const { underWay } = JSON.parse(JSON.stringify(keptDraftOf(currentChat().key) ?? {}));
  closePage();
  openPage({ chats: chats(), folders: [], settings: { isStreamingActive: true } });
  await visitChat(5);
  await applyKeptDraft(currentChat().key, { underWay });
}

beforeEach(async () => {
  // The reset must come before the two `store` calls, so that "Hi" gets id 1 and "Hello" id 2 in
  // each test. The first new question then stands at index 2, which is the index that many `press`
  // calls use.
  [stored, lastId, isDown, deletion] = [[], 0, false, undefined];
  store('user', 'Hi');
  store('assistant', 'Hello');
  openPage({ chats: chats(), folders: [], settings: { isStreamingActive: true } });
  await visitChat(5);
});
afterEach(() => {
  closePage();
  vi.unstubAllGlobals();
});

test('an answer is found although the connection broke while the model was thinking, and "Repeat" pays for no other one', async () => {
  open(() => streamResponse(THOUGHT, new Error('gone')), answerWith('Again'));
  await ask('More', 10_000);
  // The second answer function would stream "Again" if this sent the question again. `paid` stays
  // 1 because the client searches for the stored answer instead.
  await repeat(10_000);
  store('assistant', 'Hello there');
  await settle(10_000);
  expect([shownTexts(), currentChat().send.error, paid()]).toEqual([['Hi', 'Hello', 'More', 'Hello there'], null, 1]);
});

test('a question that is repeated while the service is down is shown once, and has no copy in the composer', async () => {
  open(() => streamResponse(chunk('Half'), FAILURE));
  await ask('More', 1500);
  isDown = true;
  await repeat(2000);
  isDown = false;
  await settle(10_000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', expect.stringContaining('Half')]);
  await loadAnew();
  // The half answer was known to the old page only, so it is gone after the reload. The question
  // was stored by the service, so it must not also return to the composer.
  await settle(60_000);
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi', 'Hello', 'More'], []]);
});

test('an answer that comes after a "Repeat" while the service was down is not paid for again', async () => {
  open(lose, answerWith('Again'));
  await ask('More', 58_000);
  // Waits beyond the whole search that "Repeat" makes, so this search ends without an answer. The
  // next "Repeat" then meets a service that can't be asked whether the answer exists, and must not
  // pay on that ground.
  await repeat(REPEAT_SEARCH_MS + 3000);
  isDown = true;
  await repeat(1000);
  isDown = false;
  store('assistant', 'Hello there');
  await settle(20_000);
  await repeat(10_000);
  expect([shownTexts(), paid()]).toEqual([['Hi', 'Hello', 'More', 'Hello there'], 1]);
});

test.each([
  ['keeps its question', () => sendMessage(currentChat().key, 'More'), ['Hi', 'Hello', 'More'], []],
  [
    'returns the question about a photo to the composer',
    () => sendWithoutComposer(currentChat().key, 'Where?', undefined, [keepFile(new File(['x'], 'a.png'))]),
    ['Hi', 'Hello'],
    ['Where?'],
  ],
])('after a failure and a reload, the user can go on: the chat %s', async (_, send, shown, words) => {
  // jsdom has no `createObjectURL`, which the photo's preview needs.
  vi.stubGlobal('URL', Object.assign(URL, { createObjectURL: () => 'blob:photo' }));
  open(fail);
  send();
  await settle(1000);
  await loadAnew();
  await settle(15_000);
  expect([isBusy(currentChat()), shownTexts(), unsentTexts()]).toEqual([false, shown, words]);
});

test.each<[string, () => unknown]>([
  ['arrives complete', () => sleep(1000).then(() => ({ answer: 'To B', chatModel: 'gpt-5' }))],
  ['is lost', () => errorResponse(504)],
])('a failed question does not take the answer to the next question, even if that answer %s', async (_, bring) => {
  // Without `isStreamingActive`, the answer comes as one complete response instead of a stream.
  userStore.setState(({ user }) => ({ user: user && { ...user, settings: {} } }));
  // "To B" is stored one step before its response ends, in the first case a full second before. In
  // this gap, a fetch of the messages shows an answer while both questions are without one, and it
  // must not go to "A".
  open(fail, () =>
    sleep(1200)
      .then(() => store('assistant', 'To B'))
      .then(bring),
  );
  await ask('A', 1500);
  await ask('B', 30_000);
  expect([shownTexts(), unsentTexts(), currentChat().send.error, paid()]).toEqual([
    ['Hi', 'Hello', 'A', 'B', 'To B'],
    [],
    null,
    2,
  ]);
});

test('a failed question that could not be repeated does not take the answer to the next question', async () => {
  open(fail, () => {
    // B's own connection breaks at once and its answer is stored 7 seconds later, so the client
    // can find it among the stored messages only. There "A" is an unanswered question, too.
    setTimeout(() => store('assistant', 'To B'), 7000);
    return lose();
  });
  await ask('A', 20_000);
  isDown = true;
  await repeat(1000);
  isDown = false;
  await ask('B', 20_000);
  expect([shownTexts(), isBusy(currentChat())]).toEqual([['Hi', 'Hello', 'A', 'B', 'To B'], false]);
});

test.each([
  [
    'is shown when the user opens the chat again',
    () => loadConversation(currentChat().key),
    ['Hi', 'Hello', 'Theirs', 'To theirs'],
  ],
  ['is deleted with its question', () => [press('deleted', 2), press('deleted', 2)], ['Hi', 'Hello']],
])('a new answer to a question from another browser tab %s', async (_, act, left) => {
  open();
  store('user', 'Theirs');
  await loadAnew();
  // Stored after the page has loaded, so the page doesn't know this answer yet when `act` runs. In
  // the second case, the deletion must still include it, or it would stay on the service without
  // its question.
  store('assistant', 'To theirs');
  act();
  await settle(5000);
  expect([shownTexts(), wordsThere()]).toEqual([left, left]);
});

/**
 * Looks like a network failure, for which `fetch` rejects with a TypeError. The question is taken
 * back from the stored messages, but the request still counts in `paid`.
 */
const neverArrives = () => {
  stored = stored.slice(0, -1);
  return Promise.reject(new TypeError('Failed to fetch'));
};

test.each([
  ['was refused', turnDown(403), 1000],
  ['has failed', turnDown(500), 1000],
  ['never arrived', neverArrives, 58_000],
])('a question that %s and is typed once more has no copy in the composer', async (_, end, waitMs) => {
  open(end, answerWith('To A'));
  await ask('A', waitMs);
  await ask('A', 5000);
  expect([unsentTexts(), paid()]).toEqual([[], 2]);
  await loadAnew();
  await settle(60_000);
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi', 'Hello', 'A', 'To A'], []]);
});

test('a question of an earlier page is awaited at once, so the user can not edit it before the chat is up to date', async () => {
  open(answerWith('Good'));
  store('user', 'More');
  const settings = { isStreamingActive: true };
  closePage();
  openPage({ settings });
  // The questions of a closed page can be restored before the chats are loaded.
  restoreQuestions('5', [{ id: 'left', state: 'sent', text: 'More', after: 2, sentAt: Date.now() }]);
  initializeChats({ chats: chats(), folders: [] });
  await visitChat(5);
  // Not awaited: the edit must already be impossible while the messages are still loading. If the
  // two presses below sent an edit, `paid` would be 1 and "Good" would be shown.
  loadConversation(currentChat().key);
  await settle();
  press('edited', 2);
  press('edited', 2);
  store('assistant', 'Hello there');
  await settle(10_000);
  await loadAnew();
  expect([shownTexts(), unsentTexts(), paid()]).toEqual([['Hi', 'Hello', 'More', 'Hello there'], [], 0]);
});

test('a text that is typed in an edit while the edit is being sent is not lost with the old question', async () => {
  open(answerWith('Hello again'));
  // Kept before the edit is sent, because the old question leaves the chat with it, and its key is
  // needed for the text that is typed afterwards.
  const [question] = currentChat().messages;
  press('edited', 0);
  press('edited', 0, 'Hi there');
  writeDraft(editDraftKeyOf(question as ChatMessage), 'Hi there, Ann');
  await settle(5000);
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi there', 'Hello again'], ['Hi there, Ann']]);
});

test('an edit that is sent without a change leaves nothing in the composer, whatever its line breaks are', async () => {
  store('user', 'One\r\nTwo');
  await loadAnew();
  open(answerWith('Three'));
  press('edited', 2);
  // The user sends the text unchanged, but the browser's text field has replaced "\r\n" by "\n".
  sendEdited(currentChat().key, 'One\nTwo');
  await settle(5000);
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi', 'Hello', 'One\nTwo', 'Three'], []]);
});

test('a failed question below an edit that fails, too, can be repeated, and has no copy in the composer', async () => {
  open(turnDown(500), answerWith('Hello there'));
  await ask('More', 2000);
  // Sending an edit first deletes the old messages. This deletion fails after 5 seconds, so the
  // edit is never sent, and "Hello there" is left for the "Repeat".
  deletion = () => sleep(5000).then(() => errorResponse(500));
  press('edited', 0);
  press('edited', 0, 'Hi there');
  await settle(20_000);
  cancelEdit(currentChat().key);
  await repeat(5000);
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi', 'Hello', 'More', 'Hello there'], []]);
});

test('if the user has looked at the edit of a question about a document, "Repeat" leaves nothing in the composer', async () => {
  open(turnDown(403), answerWith('Hello there'));
  const { key } = currentChat();
  const document = { fileId: '1', text: 'Words', textId: 'words', name: 'a', format: 'TXT' };
  setAttachmentsIfNone(key, { document });
  await ask('More', 1000);
  press('edited', 2);
  // One press only marks the question for deletion, so it is still there for "Repeat".
  press('deleted', 2);
  await repeat(5000);
  expect([shownTexts().slice(2), unsentTexts()]).toEqual([['More\n\nWords', 'Hello there'], []]);
});

/**
 * Sends these texts while the browser reports that it is offline and each request fails. `fetch`
 * is put back to the function found at the start, which belongs to the service of the test, so
 * that later questions are answered again.
 */
async function askOffline(...texts: string[]) {
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async () => {
    throw new TypeError('Failed to fetch');
  });
  for (const text of texts) await ask(text, 10_000);
  online.mockRestore();
  vi.stubGlobal('fetch', fetch);
}

test('a question that was sent offline returns to the composer after the next question', async () => {
  open(answerWith('To B'));
  await askOffline('A', 'B');
  // "Repeat" applies to the last question, "B". "A" can't be repeated any more, so its text goes
  // back to the composer instead of being lost.
  await repeat(30_000);
  expect([shownTexts(), unsentTexts(), paid()]).toEqual([['Hi', 'Hello', 'B', 'To B'], ['A'], 1]);
});

test('a question that failed offline returns to the composer, however late the next question follows', async () => {
  open(answerWith('To B'));
  await askOffline('A');
  await settle(60_000);
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi', 'Hello', 'A'], []]);
  await ask('B', 30_000);
  expect([shownTexts(), unsentTexts(), paid()]).toEqual([['Hi', 'Hello', 'B', 'To B'], ['A'], 1]);
});

test('a question that was asked offline is in the composer after a reload, although the same one was answered just before', async () => {
  open(answerWith('Stir'));
  // The page can't load the stored messages, so it doesn't learn the service ids of the first
  // question and its answer. After the reload, it must still see that the one stored "Next step"
  // belongs to the answered question and not to the offline one.
  isDown = true;
  await ask('Next step', 10_000);
  await askOffline('Next step');
  isDown = false;
  await loadAnew();
  await settle(20_000);
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi', 'Hello', 'Next step', 'Stir'], ['Next step']]);
});

test('a text that was sent twice offline is in the composer only once after a reload', async () => {
  open(answerWith('To C'));
  await askOffline('Next', 'Next', 'C');
  await repeat(30_000);
  // Both stay in the chat. If one moved to the composer, both would be there after a reload.
  expect(unsentTexts()).toEqual([]);
  await loadAnew();
  await settle(20_000);
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi', 'Hello', 'C', 'To C'], ['Next']]);
});

test('the unsent edit of a failed question is kept when the user asks the next question', async () => {
  open(turnDown(500), answerWith('To B'));
  await ask('A', 1000);
  press('edited', 2);
  writeDraft(editDraftKeyOf(currentChat().messages[2] as ChatMessage), 'A, but better');
  // Leaves the edit without sending it. The single press deletes nothing, so "A" is still at index
  // 2 when its edit is opened again below.
  press('deleted', 2);
  await ask('B', 30_000);
  press('edited', 2);
  expect([shownTexts(), unsentTexts()]).toEqual([['Hi', 'Hello', 'A', 'B', 'To B'], ['A, but better']]);
});

test('an incomplete answer keeps its question, even if the service has neither and the user asks the next question', async () => {
  open(() => {
    // The service forgets the question and stores no answer, so both exist on the page only.
    // Moving "A" to the composer would leave the half answer without its question.
    stored = stored.slice(0, -1);
    return streamResponse(chunk('Half'), new Error('gone'));
  }, answerWith('To B'));
  await ask('A', 1500);
  await ask('B', 60_000);
  expect([shownTexts(), unsentTexts()]).toEqual([
    ['Hi', 'Hello', 'A', expect.stringContaining('Half'), 'B', 'To B'],
    [],
  ]);
});

test('an old question that is sent again without a change while a failed one is still open is shown once', async () => {
  open(fail, answerWith('Hello again'));
  await ask('More', 3000);
  press('edited', 0);
  press('edited', 0, 'Hi');
  await settle(30_000);
  expect([shownTexts(), wordsThere()]).toEqual([
    ['Hi', 'Hello again'],
    ['Hi', 'Hello again'],
  ]);
});

test.each([
  ['edited', ['Hi', 'Hello', 'Even more', 'Good']],
  ['deleted', ['Hi', 'Hello']],
])(
  'an answer that arrives while its lost question is being %s is removed with the question',
  async (what, expected) => {
    open(lose, answerWith('Good'));
    await ask('More', 58_000);
    press(what, 2);
    // The answer arrives between the two presses, when the question is already marked or being
    // edited. The second press must remove it from the page and from the service, although it was
    // not there at the first press.
    store('assistant', 'Hello there');
    await settle(9000);
    press(what, 2);
    await settle(20_000);
    expect([shownTexts(), wordsThere()]).toEqual([expected, expected]);
  },
);

// Gives four cases, each action with each status. The refused question was not stored, so there is
// nothing to delete on the service, and the equal text from the other tab must not be mistaken for
// it. Only the first four messages are compared, because an edit adds "Even more" and its answer.
test.each(['deleted', 'edited'].flatMap((what) => [403, 500].map((status) => [what, status] as const)))(
  'when a question is %s after a refusal with %i, the same question from another browser tab stays',
  async (what, status) => {
    open(turnDown(status), answerWith('Short'));
    await ask('More', 60_000);
    store('user', 'More');
    store('assistant', 'A long answer');
    press(what, 2);
    await settle(1000);
    press(what, 2);
    await settle(10_000);
    expect([wordsThere().slice(0, 4), service.sent('DELETE /message/')]).toEqual([
      ['Hi', 'Hello', 'More', 'A long answer'],
      [],
    ]);
  },
);

test('the late answer to a deleted question is not taken for the answer to a new question with the same text', async () => {
  vi.stubGlobal('URL', Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}` }));
  const askAbout = (name: string) =>
    sendWithoutComposer(currentChat().key, 'Where?', undefined, [keepFile(new File(['x'], name))]);
  open();
  askAbout('a.png');
  await settle(1000);
  press('deleted', 2);
  press('deleted', 2);
  await settle(1000);
  // The deleted question turns up on the service late, with its answer. Its text equals that of
  // the question about b.png, so the text alone can't tell them apart. The new question must keep
  // its error and not take "In a".
  store('user', 'Where?', [{ type: 'IMAGE', name: 'a.png', uploadUrl: '/a.png' }]);
  store('assistant', 'In a');
  askAbout('b.png');
  await settle(20_000);
  expect([shownTexts(), currentChat().send]).toEqual([
    ['Hi', 'Hello', 'Where?', 'In a', 'Where?'],
    expect.objectContaining({ error: expect.anything(), question: expect.objectContaining({ text: 'Where?' }) }),
  ]);
});

test('of two lost questions the quick one may be answered first, and the slow answer still comes', async () => {
  // The first request fails like a lost connection, but its question stays stored, unlike with
  // `neverArrives`. The second one is stored, too, so either answer can still come.
  open(() => Promise.reject(new TypeError('Failed to fetch')), lose);
  const { key, model } = currentChat();
  updateChat(key, { model: 'o3-pro' });
  await ask('Slow', 58_000);
  updateChat(key, { model });
  await ask('Quick', 2000);
  store('assistant', 'To quick');
  await settle(8 * 60_000);
  store('assistant', 'To slow');
  await settle(10_000);
  // The order is left open here. What counts is that both answers are shown.
  expect(shownTexts()).toEqual(expect.arrayContaining(['To quick', 'To slow']));
});

test('a question that never arrived stays in the chat when another browser tab asks something else', async () => {
  open(() => {
    stored = stored.slice(0, -1);
    return Promise.reject(new TypeError('Failed to fetch'));
  });
  await ask('A long thought', 1000);
  store('user', 'Something else');
  await settle(5000);
  store('assistant', 'About that');
  await settle(10 * 60_000);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'Something else', 'About that', 'A long thought']);
});

test('deleting the next question does not delete a late answer that stands below it', async () => {
  open();
  for (const text of ['One', 'Two']) store('user', text);
  for (const text of ['To two', 'To one']) store('assistant', text);
  await loadAnew();
  // The service has "One", "Two", "To two", "To one". Index 3 is "Two", and its deletion takes "To
  // two" along, but not "To one", which belongs to the question above.
  press('deleted', 3);
  press('deleted', 3);
  await settle(1000);
  expect([shownTexts(), wordsThere()]).toEqual([
    ['Hi', 'Hello', 'One', 'To one'],
    ['Hi', 'Hello', 'One', 'To one'],
  ]);
});

test.each([
  ['after its first half', () => streamResponse(chunk('Ha'), FAILURE)],
  ['before its first word', () => streamResponse(THOUGHT, FAILURE)],
])('a question can be repeated when its answer fails %s, although half of the answer is stored', async (_, answer) => {
  open(() => {
    store('assistant', 'Half');
    return answer();
  }, answerWith('Good'));
  await ask('More', 20_000);
  // If the stored "Half" were taken for the complete answer, the error would be gone, and "Repeat"
  // with it.
  expect(currentChat().send).toMatchObject({ question: { text: 'More' }, error: { statusCode: 500 } });
});

test.each([
  ['while the client still checks for the next one', 1500],
  ['after the checks for the next one have ended', 20_000],
])('a late answer is not taken for the next one, which never began, %s', async (_, waitMs) => {
  open(lose, () => streamResponse(THOUGHT, FAILURE));
  await ask('One', 58_000);
  await ask('Two', waitMs);
  // This is stored below "Two" on the service, but must appear below "One". "Two" has received a
  // thought and a failure but no text, so it keeps its error.
  store('assistant', 'To one');
  await settle(30_000);
  expect(shownTexts().slice(2)).toEqual(['One', 'To one', 'Two', expect.stringContaining('streaming_error')]);
});

test.each([
  [
    'finds an answer of which a long part had arrived',
    'Sure, here is what I think of it. '.repeat(4),
    ['Mine', 'MINE', 'Theirs'],
  ],
  ['takes no answer that only begins with the same word', 'Sure, ', ['Mine', 'Theirs', 'MINE']],
])('below a question from another browser tab, the next page %s', async (_, beginning, expected) => {
  // The stream stays open after `beginning`, so the answer is still incomplete when the page is
  // closed. The next page can only compare this beginning with the stored answers: 136 characters
  // are enough to move the answer up to "Mine", but the 6 of "Sure, " are not, and the answer
  // stays where it is stored.
  open(() => streamResponse(chunk(beginning), new Promise<never>(() => {})));
  await ask('Mine', 1000);
  store('user', 'Theirs');
  store('assistant', `${beginning}MINE`);
  await loadAnew();
  await settle(20_000);
  expect(shownTexts().slice(2)).toEqual(expected.map((text) => (text === 'MINE' ? `${beginning}MINE` : text)));
});

test('on the next page, too, a failed question does not take the answer to the next question', async () => {
  // The answer to "Two" is still awaited when the page closes, while "One" has already failed. The
  // next page needs this difference to place "To two", since both questions are stored without an
  // answer of their own.
  open(fail, () => streamResponse(new Promise<never>(() => {})));
  await ask('One', 1000);
  await ask('Two', 1000);
  store('assistant', 'To two');
  await loadAnew();
  await settle(20_000);
  expect(shownTexts().slice(2)).toEqual(['One', 'Two', 'To two']);
});

test.each([
  ['only a few words', () => streamResponse(chunk('Sure, '), sleep(600) as Promise<never>, new Error('gone')), 1500],
  ['nothing', lose, 56_000],
])(
  'the next page finds an answer of which %s had arrived, although it is stored below the next question',
  async (_, answer, waitMs) => {
    open(answer, answerWith('To two'));
    await ask('One', waitMs);
    await ask('Two', 100);
    // Comes 100 ms after "Two" was sent, while `answerWith` stores "To two" after 300 ms. So the
    // service has "One", "Two", "Sure, ONE", "To two", and the first answer has to be moved up to
    // its question.
    store('assistant', 'Sure, ONE');
    await settle(2500);
    await loadAnew();
    await settle(20_000);
    expect([shownTexts().slice(2), currentChat().send.error]).toEqual([['One', 'Sure, ONE', 'Two', 'To two'], null]);
  },
);

test('a refused question that returns to the composer while an edit is cancelled leaves no "Repeat" behind', async () => {
  open(turnDown(503));
  await ask('More', 3100);
  press('edited', 0);
  press('edited', 0);
  // Cancels in the same moment in which the edit is sent. The edit has no effect on "Hi" and
  // "Hello", but the refused "More" still moves to the composer, so its error must go, too: there
  // is no question left to repeat.
  cancelEdit(currentChat().key);
  await settle(10_000);
  expect([shownTexts(), unsentTexts(), currentChat().send.error]).toEqual([['Hi', 'Hello'], ['More'], null]);
});

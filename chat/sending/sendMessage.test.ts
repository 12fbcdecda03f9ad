// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { readAttachments, returnAttachments } from '~/attachments/attachments';
import { keepFile } from '~/attachments/keptFiles';
import { sleep } from '~/foundation/format/sleep';
import { fakeService, line, refuse, stream } from '~/foundation/http/fakeService';
import { userStore } from '~/foundation/shell/user';
import { windowId } from '~/foundation/shell/windows';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { draftStore, writeDraft } from '~/messages/composer/composerDraft';
import { changeModel } from '../changes/chatChanges';
import { readChatAddress } from '../chatAddress';
import { keyOfChat } from '../chatKeys';
import { chatWithId, isBusy, updateChat } from '../chatStore';
import type { ChatTab } from '../chatTab';
import { writeEntry } from '../drafts/draftEntries';
import { giveBack } from '../drafts/wholeDraft';
import { pressDelete } from '../editing/deleteMessages';
import { cancelEdit, editQuestion, sendEdited } from '../editing/editQuestion';
import { startChats } from '../list/receiveChats';
import { currentChat, newChatOf, useCurrentChat } from '../openedChat';
import { closePage, openPage, settle, visitChat } from '../pageFixture';
import { PATIENCE_MS } from '../questions/questionStates';
import { questionsUnderWay, returnQuestions } from '../questions/questionsUnderWay';
import { useFailure } from '../screen/useConversation';
import type { ServerChat } from '../types';
import './leftQuestions';
import { answerLinkQuestion } from './linkQuestion';
import { handOverTo } from './mediaRequest';
import { repeatQuestion } from './repeatQuestion';
import { sendMessage, sendOffered } from './sendMessage';
import { loadMessages, showStored } from './storedMessages';

/**
 * One piece of a streamed answer. The pieces are joined as they come, so "Hel" followed by "lo"
 * reads "Hello" in the chat.
 */
const chunk = (data: string) => ({ type: 'chunk', data });
/**
 * Marks an answer as complete. A stream that simply closes without it is treated as possibly half
 * an answer, so a test that wants an ordinary, finished answer must end with this event.
 */
const END = { type: 'finalResult', data: { mainText: '', questions: [] } };
/**
 * A function rather than a ready response, because the body of a response can be read only once. A
 * test that asks twice needs a fresh stream for the second request.
 */
const HELLO = () => stream(chunk('Hel'), chunk('lo'), END);

/**
 * The chat that most cases open with `visitChat(5)`. Its messages have the ids 1 and 2, so
 * whatever a case stores afterwards counts on from 3. The object is shared by the whole module:
 * cases spread its messages into a new array instead of pushing to it, or the next case would
 * start with their leftovers.
 */
const OLD_CHAT: ServerChat = {
  id: 5,
  title: 'Old',
  model: 'gpt-5',
  messages: [
    { id: 1, type: 'user', text: 'Hi' },
    { id: 2, type: 'assistant', text: 'Hello' },
  ],
};
/**
 * What the service replies when a new chat is made. Only cases that begin in an empty chat need
 * it; their questions then go to chat 9.
 */
const CREATED = { 'POST /message/context': { id: 9, category: 'coding' } };

/**
 * Reads whichever chat is open at the moment of the call. After `visitChat` it speaks of the other
 * chat, so cases that look at a chat in the background use `chatWithId` instead.
 */
const texts = () => currentChat().messages.map(({ text }) => text);
/**
 * The unsent texts of all composers together, not just of the open chat. An empty list therefore
 * also shows that nothing was put back under some other key.
 */
const drafts = () => Object.values(draftStore.getState().texts).filter(Boolean);

// Streaming is switched on here, so questions to the ordinary model go to `POST
// /message/streaming`. Cases about `POST /message` either empty the user's settings or give the
// chat the model o3-pro.
beforeEach(() => {
  openPage({
    chats: [OLD_CHAT],
    folders: [{ id: 3, name: 'Work', model: 'o3' }],
    settings: { isStreamingActive: true },
  });
});
afterEach(() => {
  closePage();
  // Some cases replace `navigator` or `requestAnimationFrame`. Without this a page that was
  // offline in one case would still be offline in the next.
  vi.unstubAllGlobals();
});

// Follows a first question all the way: it is shown, the service makes chat 9 for it, the question
// is sent with that id, and the pieces of the answer are joined. The chat must exist at the
// service before the question can leave, because the request carries `chatId: 9`.
test('the first message makes a chat, and the answer grows in it', async () => {
  const { sent } = fakeService({ ...CREATED, 'POST /message/streaming': HELLO });
  const { key } = currentChat();
  sendMessage(currentChat().key, 'Hi there');
  // Checked before anything is awaited: the question has to be on the screen in the same step in
  // which it is sent, long before the service has replied.
  expect(texts()).toEqual(['Hi there']);
  await settle(1000);

  expect(window.location.search).toBe('?chat_id=9');
  // The id changes from that of a new chat to 9, but the key stays. Everything that is filed under
  // the key, such as drafts, attachments and a running answer, depends on that.
  expect(currentChat()).toMatchObject({ id: 9, key, title: 'Hi there', category: 'coding' });
  expect(texts()).toEqual(['Hi there', 'Hello']);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, isStreamRunning: false, error: null });
  expect(sent('POST /message/streaming')).toEqual([
    { text: 'Hi there', chatId: 9, withPotentialQuestions: false, linksToParse: [], from: 1 },
  ]);
  // The chat that has just got its id must no longer count as the new one. Otherwise the next new
  // chat would open with these two messages in it.
  expect(newChatOf(0)?.messages).toEqual([]);
});

// The user leaves before the service has even made the chat. Whatever happens afterwards has to
// find its chat by the key that was handed to `sendMessage`, and not by asking which chat is open.
test("a folder's new chat stays in its folder, and a user who has moved on is left where he is", async () => {
  const { sent } = fakeService({ ...CREATED, 'POST /message/streaming': HELLO });
  await visitChat(0, 3);
  sendMessage(currentChat().key, 'Hi');
  await visitChat(5);
  await settle(1000);

  // Both the folder and its model o3 must reach the service, although chat 5 is on the screen by
  // the time the request is looked at.
  expect(sent('POST /message/context')).toEqual([{ title: 'Hi', chatModel: 'o3', folderId: 3 }]);
  expect(currentChat().id).toBe(5);
  // The answer came while another chat was open, so the chat is marked as unread instead of being
  // brought to the front.
  expect(chatWithId(9)).toMatchObject({ folderId: 3, hasUnreadMessage: true });
});

/**
 * What is added below an answer that broke off. A half answer of "Hel" is therefore expected as
 * "Hel" with this notice after it, and the notice has to be left out again when the half is
 * compared with what the service has stored.
 */
const NOTICE = '\n\n**streaming_error**';

test('an answer grows on a hidden page too, which is given no frames', async () => {
  // The stub accepts a callback and doesn't call it, as a browser does with a hidden page. If the
  // text were drawn in animation frames alone, "Hel" would not appear.
  vi.stubGlobal('requestAnimationFrame', () => 0);
  // The second piece is a promise that doesn't settle, so the stream stays open. The text must
  // show up while the answer is still running, not just at its end.
  fakeService({ 'POST /message/streaming': () => stream(chunk('Hel'), new Promise(() => {})) });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  expect(texts().at(-1)).toBe('Hel');
  expect(currentChat().send.isStreamRunning).toBe(true);
});

/** Until then the service may still be writing. */
const LONGEST_MS = 5 * 60_000;

// Each row gives the way an answer ends, the text that is left, how long the question stays open,
// and what the service has stored of the answer. An error event needs no wait, since the service
// itself has said that it failed. After a broken connection it may go on writing, so a repetition
// asks anew only once `LONGEST_MS` has passed.
test.each([
  ['a broken connection', () => stream(chunk('Hel'), new Error('gone')), `Hel${NOTICE}`, LONGEST_MS, []],
  ['an error event', () => stream(chunk('Hel'), { type: 'streamingError', data: '…' }), `Hel…${NOTICE}`, 0, []],
  [
    'an error event, with the half stored,',
    () => stream(chunk('Hel'), { type: 'streamingError', data: '' }),
    `Hel${NOTICE}`,
    0,
    [{ id: 4, type: 'assistant', text: 'Hel' }],
  ],
  [
    'a broken connection, with less than that stored,',
    () => stream(chunk('Hel'), new Error('gone')),
    `Hel${NOTICE}`,
    LONGEST_MS,
    [{ id: 4, type: 'assistant', text: 'He' }],
  ],
])('%s keeps what has come, and the question can be asked again', async (_, answer, text, openMs, half) => {
  // The fake service looks its replies up when a request arrives. That is why cases keep this
  // object and change its entries later: the same page then meets a service that behaves
  // differently.
  const answers: Record<string, unknown> = {
    'POST /message/streaming': answer,
    'GET /message/chat/5': OLD_CHAT.messages,
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  expect(texts()).toEqual(['Hi', 'Hello', 'More', text]);
  expect(currentChat().send).toMatchObject({ isStreamRunning: false, hasStreamingError: true });
  // Skipping this wait would change the outcome for the broken connections: "Repeat" would then go
  // on waiting for the first answer instead of asking again.
  await settle(openMs);

  answers['POST /message/streaming'] = HELLO;
  // By now the service has the question as message 3 and, in two of the rows, a half answer as
  // message 4. The repetition has to learn these ids first, because the page sent the question
  // without knowing them.
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), { id: 3, type: 'user', text: 'More' }, ...half];
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello']);
  // What is stored of the failed attempt is removed before the question is asked again, or the
  // chat would hold it twice. With nothing stored of the answer the ids are [3], with a half
  // answer they are [3, 4].
  expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [3, ...half.map(({ id }) => id)] }]);
});

// Here not a single word of an answer has come, so no half answer is left in the chat. Three of
// the rows are settled within ten seconds; a line that stays open without a word takes the full
// `LONGEST_MS`.
test.each([
  ['an empty body', () => stream(), 500],
  ['a connection that breaks at once', () => stream(new Error('gone')), 500],
  ['a refusal', () => refuse(403, { message: 'No', type: 'NoAccessError' }), 403],
  ['a line that dies before the service has it', () => new Promise(() => {}), 500, LONGEST_MS],
])('after %s the message can be sent again', async (_, answer, statusCode, waitMs = 10_000) => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': answer,
    'GET /message/chat/5': OLD_CHAT.messages,
    'GET /user': userStore.getState().user,
  };
  fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // It may have arrived all the same.
  await settle(waitMs);
  expect(texts()).toEqual(['Hi', 'Hello', 'More']);
  // Only the refusal has a status of its own. An empty body, a broken connection and a silent line
  // are all shown as 500, so that the screen has one kind of failure to deal with.
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: { statusCode } });

  answers['POST /message/streaming'] = HELLO;
  // The failure belongs to its chat. A new chat that is opened meanwhile shows none, and the
  // question can be repeated by its chat's key although that chat isn't on the screen.
  await visitChat(0);
  expect(currentChat().send.error).toBeNull();
  repeatQuestion(keyOfChat(5));
  await settle(1000);
  expect(chatWithId(5)?.messages.map(({ text }) => text)).toEqual(['Hi', 'Hello', 'More', 'Hello']);
});

// Before a question is asked again the service's copy of the chat is looked at. If message 3
// stands there without an answer, it is deleted and asked anew. If message 4 stands below it, that
// answer is shown, and nothing is deleted or paid for.
test.each([
  ['is taken back there', [], ['Hi', 'Hello', 'More', 'Hello'], [{ chatId: 5, messageIds: [3] }]],
  ['shows the answer that it got', [{ id: 4, type: 'assistant', text: 'Here' }], ['Hi', 'Hello', 'More', 'Here'], []],
])('a repeated question that the service had stored %s', async (_, answered, expected, deleted) => {
  // There is no reply for `GET /message/chat/5` yet, so the page can't find out whether the
  // question has arrived. Only the look that "Repeat" takes later can tell.
  const answers: Record<string, unknown> = { 'POST /message/streaming': () => stream(new Error('gone')) };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // It can't be asked what became of the question.
  await settle(LONGEST_MS);
  answers['POST /message/streaming'] = HELLO;
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), { id: 3, type: 'user', text: 'More' }, ...answered];
  repeatQuestion(currentChat().key);
  await settle(10_000);
  expect(texts()).toEqual(expected);
  expect(sent('DELETE /message/')).toEqual(deleted);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
});

test('a refused question and an unsent text are still there when the user comes back to the chats', async () => {
  const answers: Record<string, unknown> = { ...CREATED, 'POST /message/streaming': HELLO };
  fakeService(answers);
  sendMessage(currentChat().key, 'Hi');
  await settle(1000);
  const { key } = currentChat();
  answers['POST /message/streaming'] = () => refuse(403, { message: 'Buy a plan' });
  await visitChat(5);
  sendMessage(currentChat().key, 'A long thought');
  await settle(1000);

  // The list of chats is received again, as when the user returns from another part of the app. It
  // knows nothing of the refused question, so taking the service's messages as they are would lose
  // it.
  startChats({ chats: [OLD_CHAT, { id: 9, title: 'Hi', model: 'gpt-5' }], folders: [] });
  expect(texts()).toEqual(['Hi', 'Hello', 'A long thought']);
  expect(currentChat().send).toMatchObject({ asked: { text: 'A long thought' }, error: { statusCode: 403 } });
  // Chat 9 must keep its old key in the new list. A different key would cut it off from everything
  // that is still filed under the first one.
  expect(chatWithId(9)?.key).toBe(key);
});

// The last two columns belong together: a failure is reported in one place only. With 503 a toast
// tells it and the chat shows no error; with 401 the error stays in the chat and there is no
// toast.
test.each([
  ['told in passing', 503, { error: null }, 1],
  ['shown with the ways out of it', 401, { error: { statusCode: 401 } }, 0],
])(
  'a chat that could not be made gives text and attachments back, and nothing else can send them: the reason is %s',
  async (_, status, shown, toasts) => {
    fakeService({ 'POST /message/context': () => refuse(status) });
    const document = { fileId: '1', text: 'Words', textId: 'words', name: 'a', format: 'TXT' };
    returnAttachments(currentChat().key, { document });
    sendMessage(currentChat().key, 'Read this');
    // It might have been made all the same, and is looked for.
    await settle(5000);
    // The question leaves the chat because its text and its document are back in the composer. If
    // it stood in both places, it could be sent from the one and repeated from the other, which is
    // also why `asked` has to be null.
    expect(texts()).toEqual([]);
    expect(drafts()).toEqual(['Read this']);
    expect(readAttachments(currentChat().key).document).toEqual(document);
    expect(toastStore.getState().shown).toHaveLength(toasts);
    expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, asked: null, ...shown });
  },
);

// The second text is the harder one. The history that loads later begins with "Hi" as message 1,
// and a comparison by words alone would take that for the question just asked. The chat must end
// up as "Hi", "Hello", "Hi", "Hello".
test.each([
  'More',
  // One in the same words stands there already.
  'Hi',
])('a message may be sent before the earlier ones have loaded: "%s"', async (text) => {
  const { requests } = fakeService({
    'GET /message/chat/6': () => sleep(100).then(() => OLD_CHAT.messages),
    'POST /message/streaming': HELLO,
  });
  // Chat 6 is listed without its messages, so opening it starts a request that takes 100 ms. The
  // question is sent within that time.
  startChats({ chats: [{ ...OLD_CHAT, id: 6, messages: [] }], folders: [] });
  await visitChat(6);
  sendMessage(currentChat().key, text);
  expect(texts()).toEqual([text]);
  await settle(400);
  expect(texts()).toEqual(['Hi', 'Hello', text, 'Hello']);
  // Above all the chat isn't named anew.
  expect(requests.map(({ call }) => call)).toEqual(['GET /message/chat/6', 'POST /message/streaming']);
});

test('a question asked while the earlier ones could not be loaded stands there once', async () => {
  const answers: Record<string, unknown> = {
    'GET /message/chat/6': () => refuse(503),
    'POST /message/streaming': HELLO,
  };
  fakeService(answers);
  startChats({ chats: [{ ...OLD_CHAT, id: 6, messages: [] }], folders: [] });
  await visitChat(6);
  sendMessage(currentChat().key, 'More');
  await settle(200);
  // The history that loads at last already contains the question and its answer as messages 3 and
  // 4. The page has both without ids, so they must be matched with the stored ones and not added
  // to them.
  answers['GET /message/chat/6'] = [
    ...(OLD_CHAT.messages ?? []),
    { id: 3, type: 'user', text: 'More' },
    { id: 4, type: 'assistant', text: 'Hello' },
  ];
  await loadMessages(keyOfChat(6));
  expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello']);
});

// The first attempt breaks and no look succeeds. "Repeat" is pressed after 60 seconds and again 58
// seconds later, when the service can be reached and turns out to have the whole answer. One
// request in all must be enough.
test('there, too, a repeated question that has been answered is not paid for again', async () => {
  const answers: Record<string, unknown> = {
    'GET /message/chat/6': () => refuse(503),
    'POST /message/streaming': () => stream(new Error('gone')),
  };
  const { sent } = fakeService(answers);
  startChats({ chats: [{ ...OLD_CHAT, id: 6, messages: [] }], folders: [] });
  await visitChat(6);
  sendMessage(currentChat().key, 'More');
  await settle(60_000);
  repeatQuestion(currentChat().key);
  await settle(58_000);
  // `MORE` and `WHOLE` are declared further down. That works in the body of a test, which runs
  // after the module has been evaluated, but not in a `test.each` table, which is evaluated on the
  // spot.
  answers['GET /message/chat/6'] = [...(OLD_CHAT.messages ?? []), MORE, WHOLE];
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect([texts(), sent('POST /message/streaming').length]).toEqual([['Hi', 'Hello', 'More', 'Hello there'], 1]);
});

test('while an answer is awaited a second message goes back into the composer', async () => {
  const { sent } = fakeService({ 'POST /message/streaming': () => new Promise(() => {}) });
  await visitChat(5);
  sendMessage(currentChat().key, 'One');
  await settle();
  sendMessage(currentChat().key, 'Two');
  await settle();
  expect(sent('POST /message/streaming')).toHaveLength(1);
  // The chat takes one question at a time. The second text isn't queued or dropped but becomes a
  // draft again, and only "One" is kept as a question under way.
  expect(drafts()).toEqual(['Two']);
  // The time is compared exactly, which works because `settle()` without a number lets no time
  // pass. Whoever adds a wait above has to reckon with a difference here.
  expect(questionsUnderWay(currentChat().key)).toMatchObject([{ text: 'One', sentAt: Date.now() }]);
});

// Consent is given, refused, or not given at all. Silence counts as a refusal after 30 seconds, so
// the question doesn't wait for ever, and no page is read without a yes.
test.each([
  ['yes', true, ['https://a.com', 'https://b.ru']],
  ['no', false, []],
  ['nothing', undefined, []],
])('the links of a message are read when the user says so: %s', async (_, consent, linksToParse) => {
  const { sent } = fakeService({ 'POST /message/streaming': HELLO });
  await visitChat(5);
  sendMessage(currentChat().key, 'a.com b.ru a.com');
  await settle();
  // The links are listed in a message of their own, in the order in which they occur and each one
  // once, although the first stands in the text twice. Until the user has replied, nothing is
  // sent.
  expect(texts().at(-1)).toBe('consider_pages_content\nhttps://a.com\nhttps://b.ru');
  expect(sent('POST /message/streaming')).toEqual([]);
  if (consent === undefined) await settle(30_000);
  else answerLinkQuestion(keyOfChat(5), consent);
  await settle(1000);
  expect(sent('POST /message/streaming')).toMatchObject([{ linksToParse }]);
  // The message that asked about the links is gone again, and the user's text stands there exactly
  // as it was typed.
  expect(texts()).toEqual(['Hi', 'Hello', 'a.com b.ru a.com', 'Hello']);
});

test('a model that takes its time answers through a job', async () => {
  // One entry is used up by each look at the job. None of the first four may end the wait: it is
  // still running, there are too many requests, the service restarts, and a reply is cut off in
  // the middle of its JSON. Only the fifth brings the answer.
  const states = [
    { status: 'running' },
    refuse(429),
    refuse(503, { message: 'Restarting' }),
    new Response('{"status', { headers: { 'Content-Type': 'application/json' } }),
    { status: 'completed', data: { answer: 'Deep', chatModel: 'o4', potentialQuestions: ['Why?'] } },
  ];
  // The job's id contains a slash, which has to be encoded to `j%2F1` in the path. An id that is
  // put there as it is would ask for a different address.
  fakeService({ 'POST /message': { jobId: 'j/1' }, 'GET /jobs/j%2F1': () => states.shift() });
  startChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'Think');
  // Five looks take exactly 15 seconds, so the answer is missing one millisecond earlier. The pace
  // is therefore part of what is checked: quicker or slower looks break the expectations here.
  await settle(14_999);
  expect(currentChat().send.isAwaitingAnswer).toBe(true);
  await settle(1);
  expect(currentChat().messages.at(-1)).toMatchObject({ text: 'Deep', buttons: ['Why?'] });
  // The model that has really answered is taken over from the job's reply, here o4 instead of the
  // chosen o3-pro.
  expect(currentChat().model).toBe('o4');
  expect(currentChat().send.isAwaitingAnswer).toBe(false);
});

test('a job is given its time whichever model is at work: nobody pays twice for it', async () => {
  // The same object is returned at every look, and its status is changed further down. It carries
  // an answer from the start, which must not be shown while the status is still "running".
  const state = { status: 'running', data: { answer: 'Deep', chatModel: 'gpt-5' } };
  const { sent } = fakeService({ 'POST /message': { jobId: 1 }, 'GET /jobs/1': () => state });
  // Without the streaming setting even the ordinary model is asked through `POST /message`. The
  // reply names a job, and that alone must decide how long is waited, not the name of the model.
  userStore.setState(({ user }) => ({ user: user && { ...user, settings: {} } }));
  await visitChat(5);
  sendMessage(currentChat().key, 'Think');
  // Twice as long as `LONGEST_MS`. A job that keeps saying it is running is not given up, since a
  // repetition would start and cost a second one.
  await settle(10 * 60_000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: true, error: null });
  state.status = 'completed';
  await settle(3000);
  expect([texts().at(-1), sent('POST /message').length]).toEqual(['Deep', 1]);
});

test.each([
  ['says why', { message: 'Too long' }],
  ['gives no reason', undefined],
])('a job that fails holds nobody up when the service %s', async (_, data) => {
  const { sent } = fakeService({
    'POST /message': { jobId: 1 },
    'GET /jobs/1': { status: 'error', data },
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  startChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'Think');
  await settle(4000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: { statusCode: 500 } });
  repeatQuestion(currentChat().key);
  await settle(4000);
  // The service has said that the job failed, so nothing is left to wait for. The repetition
  // starts a new job at once, which makes two requests.
  expect(sent('POST /message')).toHaveLength(2);
});

test('an answer that takes its time waits for its user to sign in again, and says so', async () => {
  const states = [refuse(401), { status: 'completed', data: { answer: 'Deep' } }];
  const { sent } = fakeService({
    'POST /message': { jobId: 1 },
    'GET /jobs/1': () => states.shift(),
    'GET /user': userStore.getState().user,
  });
  startChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'Think');
  // The failure is read through the hook that the screen uses. The wait goes on in the background,
  // and the user must still be told that he has to sign in.
  const { result } = renderHook(() => useFailure(useCurrentChat()));
  await settle(20_000);
  // After 20 seconds there has been one look only. Further looks would fail in the same way until
  // the user has signed in, so they pause instead of using up the job's states.
  expect([sent('GET /jobs/1').length, result.current?.statusCode]).toEqual([1, 401]);
  // Signing in shows itself by a new token in the cookie. Within two seconds the page must notice
  // that, look at the job again, and take the message away.
  const cookie = vi.spyOn(document, 'cookie', 'get').mockReturnValue('token=new');
  await settle(2000);
  // Restored before the expectations, so that a failing one can't leave the replaced cookie to the
  // tests that follow.
  cookie.mockRestore();
  expect([texts().at(-1), result.current]).toEqual(['Deep', null]);
});

/** Takes every model that it is told, and says so only while the line holds. */
function serviceWithModel() {
  const service = { model: OLD_CHAT.model, isLineGone: true, askedModels: [] as string[] };
  fakeService(({ call, body }) => {
    if (call === 'GET /message/chat/5') return OLD_CHAT.messages;
    if (call === 'POST /message/change-context-model') {
      // The model is changed before the line fails. The service therefore has the new model while
      // the page only sees a failed request, and the page can't tell this from a request that did
      // not arrive.
      service.model = String(body.chatModel ?? service.model);
      if (service.isLineGone) throw new TypeError('Failed to fetch');
    }
    if (call !== 'POST /message/streaming') return {};
    // Records the model that is in force when a question comes in. This is what counts for the
    // user, whatever the page shows.
    service.askedModels.push(service.model);
    return HELLO();
  });
  return service;
}

// The change to o3 reaches the service, but its confirmation is lost. The question is asked either
// at the same moment or three seconds later, and in both cases it must not leave, since nobody
// knows which model would answer.
test.each([
  ['while the choice is on its way', 0, 3000],
  ['while the line is still gone', 3000, 3000],
])('a question asked %s stays, and is repeated to the model that is shown', async (_, askedAfter, lineBackAfter) => {
  const service = serviceWithModel();
  await visitChat(5);
  changeModel(currentChat().key, 'o3');
  await settle(askedAfter);
  sendMessage(currentChat().key, 'Who answers?');
  await settle(lineBackAfter);
  expect(service.askedModels).toEqual([]);
  expect(currentChat()).toMatchObject({ model: 'gpt-5', send: { isAwaitingAnswer: false, error: expect.anything() } });

  service.isLineGone = false;
  repeatQuestion(currentChat().key);
  await settle(1000);
  // The service was left with o3, so gpt-5 can only be recorded if the page has set the model back
  // before it repeated the question. The page shows gpt-5, and that is the model that has to
  // answer.
  expect(service.askedModels).toEqual(['gpt-5']);
  expect(texts()).toEqual(['Hi', 'Hello', 'Who answers?', 'Hello']);
});

// Here the model changes while the question still waits for the reply about its link. Once the
// line is back, the question goes to the model that is shown, not to the one whose choice was
// never confirmed.
test('a model that was chosen into the void while links were asked about does not answer', async () => {
  const service = serviceWithModel();
  await visitChat(5);
  sendMessage(currentChat().key, 'Read https://example.com');
  await settle();
  changeModel(currentChat().key, 'o3');
  await settle(3000);
  service.isLineGone = false;
  answerLinkQuestion(keyOfChat(5), false);
  await settle(1000);
  expect([currentChat().model, service.askedModels]).toEqual(['gpt-5', ['gpt-5']]);
});

test('a request for a picture goes to the tab that makes it, if there is one', async () => {
  fakeService({
    'POST /message/streaming': () => refuse(400, { type: 'ImageIntentError', message: 'a cat' }),
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'Draw a cat');
  await settle();
  // Without a tab that takes such requests, the service's refusal is shown like any other. It also
  // stays available, so that the question can be repeated with `handOver` below.
  expect(currentChat().send.error?.payload).toMatchObject({ type: 'ImageIntentError' });

  // The test itself decides when the tab has finished taking the request. That opens a gap in
  // which the question must still be kept.
  let finishTaking = () => {};
  const taking = new Promise<void>((resolve) => {
    finishTaking = resolve;
  });
  const takeRequest = vi.fn(() => taking);
  const tab = { id: -2, requestType: 'ImageIntentError', kind: 'image', takeRequest } as unknown as ChatTab;
  // Read through a function at the time of the handover. While it is false the user stays in chat
  // 5; when it is true the address changes to the tab, -2.
  let isOnScreen = false;
  const handOver = handOverTo([tab], () => isOnScreen);
  repeatQuestion(currentChat().key, { handOver });
  await settle();
  // The tab gets the words that the service has put into its refusal, "a cat", and not the user's
  // whole sentence.
  expect(takeRequest).toHaveBeenCalledWith('a cat', []);
  // Until the tab has it, a reload finds it here.
  expect(questionsUnderWay(currentChat().key)).toMatchObject([{ text: 'Draw a cat' }]);
  finishTaking();
  await settle();
  expect(questionsUnderWay(currentChat().key)).toEqual([]);
  expect(readChatAddress().chatId).toBe(5);
  // Once the tab has the request, the question disappears from the chat together with its error.
  // Otherwise it could be repeated here as well.
  expect(texts()).toEqual(['Hi', 'Hello']);
  expect(currentChat().send.error).toBeNull();

  const { key } = currentChat();
  const document = { fileId: '1', text: 'Words', textId: 'words', name: 'a', format: 'TXT' };
  returnAttachments(key, { document });
  isOnScreen = true;
  sendMessage(currentChat().key, 'Draw a cat', { handOver });
  await settle();
  expect(readChatAddress().chatId).toBe(-2);
  // The document that was attached to the question isn't lost on the way to the other tab: it lies
  // in this chat's composer again.
  expect(readAttachments(key).document).toEqual(document);
});

/**
 * Throws instead of returning undefined, so callers get a message without further checks, and a
 * wrong index is reported by its number.
 */
const questionAt = (index: number) => {
  const message = currentChat().messages[index];
  if (!message) throw new Error(`No message ${index}`);
  return message;
};

test('an edited message takes the place of everything from it on, unless the service refuses', async () => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': HELLO,
    'DELETE /message/': () => refuse(500),
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  editQuestion(currentChat().key, questionAt(0));
  // An edit of blanks alone must do nothing. If it were sent, the list of deletions further down
  // would have three entries instead of two.
  sendEdited(currentChat().key, ' ');
  sendEdited(currentChat().key, 'Hey');
  // It may have been done all the same, and is looked into.
  await settle(2000);
  expect(texts()).toEqual(['Hi', 'Hello']);
  // The deletion was refused and the messages are still there, so the edit stays open as well. The
  // next `sendEdited` relies on that and doesn't open it again.
  expect(questionAt(0).isEditing).toBe(true);
  expect(sent('POST /message/streaming')).toEqual([]);

  answers['DELETE /message/'] = {};
  sendEdited(currentChat().key, 'Hey');
  await settle(1000);
  // One entry for the refused attempt and one for the successful one. Both name the edited
  // question and the answer below it, as everything from the edited message on is replaced.
  expect(sent('DELETE /message/')).toEqual([
    { chatId: 5, messageIds: [1, 2] },
    { chatId: 5, messageIds: [1, 2] },
  ]);
  expect(texts()).toEqual(['Hey', 'Hello']);
  // The title is the user's own.
  expect(currentChat().title).toBe('Old');

  // Of its only question a chat has its name.
  updateChat(currentChat().key, { title: 'Hey' });
  // Now the deletion goes through but the new question fails. The old messages can't come back, so
  // the new text stays in the chat, where it can be repeated, and isn't put into the composer.
  answers['POST /message/streaming'] = () => refuse(503);
  answers['GET /message/chat/5'] = [];
  editQuestion(currentChat().key, questionAt(0));
  sendEdited(currentChat().key, 'Good day');
  await settle(10_000);
  expect([texts(), drafts(), currentChat().title]).toEqual([['Good day'], [], 'Good day']);

  answers['POST /message/streaming'] = HELLO;
  // A repetition takes its text from the failed question. What the user has begun to write
  // meanwhile must be neither sent nor cleared.
  writeDraft(currentChat().key, 'A next thought');
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect([texts(), drafts()]).toEqual([['Good day', 'Hello'], ['A next thought']]);
});

// The check for remaining requests comes before the deletion. In the other order the old question
// and its answer would be gone, with no new answer to take their place. A check that fails
// altogether counts as a no.
test.each([
  ['no requests are left', { leftAnswersCount: 0, extraRequestsCount: 0 }],
  ['too few requests are left', { leftAnswersCount: 9, extraRequestsCount: 0 }],
  ['the service is down', () => refuse(503)],
])('an edit deletes nothing when %s', async (_, count) => {
  const { sent } = fakeService({
    'GET /user/answers-count/v2': count,
    'POST /message/context/calculate': { requestLengthCoefficient: 3, decreasedRequestCount: 30 },
  });
  await visitChat(5);
  editQuestion(currentChat().key, questionAt(0));
  sendEdited(currentChat().key, 'Hey');
  await settle(1000);
  expect(sent('DELETE /message/')).toEqual([]);
  expect(texts()).toEqual(['Hi', 'Hello']);
  expect(questionAt(0).isEditing).toBe(true);
  expect(toastStore.getState().shown).toHaveLength(1);
});

test('an answer that got lost on its way is shown once the service has it, and not asked for again', async () => {
  const question = { id: 3, type: 'user', text: 'More' };
  // What each look finds besides the old messages: the question alone twice, then also its answer.
  // The question's presence alone must not end the wait.
  const stored = [[question], [question], [question, { id: 4, type: 'assistant', text: 'Here' }]];
  const { sent } = fakeService({
    'POST /message': () => refuse(504),
    'GET /message/chat/5': () => [...(OLD_CHAT.messages ?? []), ...(stored.shift() ?? [])],
  });
  userStore.setState(({ user }) => ({ user: user && { ...user, settings: {} } }));
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // The gateway has given up, but the question is stored and may still be answered. Eight seconds
  // in, the chat therefore shows neither an error nor a way to pay again; the answer is there
  // within twelve.
  await settle(8000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: true, error: null });
  await settle(4000);
  expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Here']);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
  expect(sent('POST /message')).toHaveLength(1);
});

/**
 * The pair that most of the following cases add to the old chat. Their ids follow on from 1 and 2.
 */
const MORE = { id: 3, type: 'user', text: 'More' };
/**
 * Begins with the same letters as the half answer "Hel", so it can be recognised as the whole of
 * it. Change one of the two texts and the cases about halves no longer test what they say.
 */
const WHOLE = { id: 4, type: 'assistant', text: 'Hello there' };

/** The answer breaks off after its first letters, and the service has only the question. */
async function askInHalf() {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => stream(chunk('Hel'), new Error('gone')),
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), MORE],
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  return { answers, sent };
}

// Pressing "Repeat" on half an answer doesn't ask at once: it makes the chat busy and waits for
// the first answer. When that is found it replaces the half, with no deletion and still one
// request.
test('half an answer gives way to the whole: the composer is free until then, and a repetition waits', async () => {
  const { answers, sent } = await askInHalf();
  expect([texts().at(-1), isBusy(currentChat())]).toEqual([`Hel${NOTICE}`, false]);
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect(isBusy(currentChat())).toBe(true);
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), MORE, WHOLE];
  await settle(10_000);
  expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
  expect([sent('DELETE /message/'), sent('POST /message/streaming').length]).toEqual([[], 1]);
});

// The wait that "Repeat" begins lasts 60 seconds, and it counts as whole only if the line was
// there. When the browser is offline for the last ten seconds, the service may have stored the
// answer unseen, so the second press looks again instead of paying.
test.each([
  ['asks anew after a whole wait in vain', true, 2, ['More', 'Hello']],
  ['goes on looking when the line was gone meanwhile', false, 1, ['More', `Hel${NOTICE}`]],
])('"Repeat", pressed again, %s', async (_, isWhole, payments, expected) => {
  const { answers, sent } = await askInHalf();
  answers['POST /message/streaming'] = HELLO;
  repeatQuestion(currentChat().key);
  await settle(50_000);
  expect(isBusy(currentChat())).toBe(true);
  vi.stubGlobal('navigator', { onLine: isWhole });
  await settle(10_000);
  vi.stubGlobal('navigator', { onLine: true });
  // In both rows the wait is over and nothing has been asked yet. What differs is only what the
  // next press does.
  expect([isBusy(currentChat()), sent('POST /message/streaming').length]).toEqual([false, 1]);
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect([texts().slice(2), sent('POST /message/streaming').length]).toEqual([expected, payments]);
});

test('an answer is still looked for when "Repeat" could not ask anew', async () => {
  const { answers, sent } = await askInHalf();
  repeatQuestion(currentChat().key);
  await settle(60_000);
  // The wait was whole, so this press would ask anew. But first the service has to say what it has
  // stored, and it can't be reached. The question then stays open, and the answer that turns up
  // later is still found.
  answers['GET /message/chat/5'] = () => refuse(503);
  repeatQuestion(currentChat().key);
  await settle(1000);
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), MORE, WHOLE];
  await settle(10_000);
  expect([texts().at(-1), sent('POST /message/streaming').length]).toEqual(['Hello there', 1]);
});

// For two minutes no look at the job succeeds, and the chat is released. Then a single "running"
// arrives. From there on the job counts as alive, so "Repeat" waits for it and sends no second
// request.
test('a job that says again that it is at work is not paid for twice, however long nothing was heard of it', async () => {
  const answers: Record<string, unknown> = {
    'POST /message': { jobId: 1 },
    'GET /jobs/1': () => refuse(503),
    'GET /message/chat/5': OLD_CHAT.messages,
  };
  const { sent } = fakeService(answers);
  startChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'Think');
  await settle(60_000);
  repeatQuestion(currentChat().key);
  await settle(60_000);
  expect(isBusy(currentChat())).toBe(false);
  answers['GET /jobs/1'] = { status: 'running' };
  await settle(5000);
  repeatQuestion(currentChat().key);
  await settle(5000);
  expect([isBusy(currentChat()), sent('POST /message').length]).toEqual([true, 1]);
});

test('half an answer gives way to the whole also when the next question was stored before it', async () => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => stream(chunk('Hel'), new Error('gone')),
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), MORE],
  };
  fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  answers['POST /message/streaming'] = HELLO;
  sendMessage(currentChat().key, 'And?');
  const next = [
    { id: 5, type: 'user', text: 'And?' },
    { id: 6, type: 'assistant', text: 'Hello' },
  ];
  // The late answer to "More" is stored as message 7, below the next question and its answer.
  // Message 6, "Hello", begins with "Hel" too. It has to be claimed first by the answer that has
  // exactly these words, so that message 7 is left for the half.
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), MORE, ...next, { ...WHOLE, id: 7 }];
  await settle(10_000);
  expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello there', 'And?', 'Hello']);
});

// The counterpart to the case above. Here the first question is no longer open when the second is
// asked, so "Hello there" belongs to "Other", although it begins like the half answer. In the last
// row the stream closed without an error, and the half stands there without a notice.
test.each([
  ['has failed', [{ type: 'streamingError', data: '' }], 5000, `Hel${NOTICE}`],
  ['was waited for in vain', [new Error('gone')], LONGEST_MS + 10_000, `Hel${NOTICE}`],
  ['looked like a whole one', [], LONGEST_MS + 10_000, 'Hel'],
])(
  'half an answer that %s leaves the next one, which begins like it, to its own question',
  async (_, end, waitMs, half) => {
    const other = { id: 5, type: 'user', text: 'Other' };
    const answers: Record<string, unknown> = {
      'POST /message/streaming': () => stream(chunk('Hel'), ...end),
      'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), MORE],
    };
    fakeService(answers);
    await visitChat(5);
    sendMessage(currentChat().key, 'More');
    await settle(waitMs);
    answers['POST /message/streaming'] = () => stream(new Error('gone'));
    sendMessage(currentChat().key, 'Other');
    await settle(1000);
    // Message 6 is the only new answer, and both questions are above it. Only the fact that the
    // wait for the first one has ended decides whose it is.
    answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), MORE, other, { ...WHOLE, id: 6 }];
    await settle(10_000);
    expect(texts().slice(2)).toEqual(['More', half, 'Other', 'Hello there']);
    expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
  },
);

/** The first one is lost; then an answer is stored below the second. */
async function askTwo(...streams: Response[]) {
  // A copy that grows during the case. The service hands out another copy at each look, so that
  // messages the page has already received don't change behind its back.
  const stored = [...(OLD_CHAT.messages ?? []), MORE];
  const { sent } = fakeService({
    'POST /message/streaming': () => streams.shift(),
    'GET /message/chat/5': () => [...stored],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // After a minute the first question is still looked for, but the chat is free for a second one.
  // Both are open from here on, and a single answer is stored for them.
  await settle(60_000);
  sendMessage(currentChat().key, 'Other');
  stored.push({ id: 4, type: 'user', text: 'Other' });
  await settle(5000);
  stored.push({ ...WHOLE, id: 5 });
  await settle(10_000);
  return sent;
}

// "Half" is not how "Hello there" begins, so the answer can't be the rest of it. It goes to the
// earlier question, which is still without one, although it is stored below the later one.
test('half an answer that has failed leaves the late one, which is stored after it, to the earlier question', async () => {
  const sent = await askTwo(stream(new Error('gone')), stream(chunk('Half'), { type: 'streamingError', data: '' }));
  expect(texts().slice(2)).toEqual(['More', 'Hello there', 'Other', `Half${NOTICE}`]);
  expect(sent('POST /message/streaming')).toHaveLength(2);
});

// The same order of events, but "Hel" is how the stored answer begins. The words now outweigh the
// earlier question's claim, and the answer goes to "Other".
test('half an answer that has failed gives way to its own whole, too, while an earlier question is still open', async () => {
  const half = stream(chunk('Hel'), { type: 'streamingError', data: '' });
  // The third stream is there for a repetition that would ask anew. It must stay unused: two
  // requests are expected, and an answer of "Hello" would give the mistake away.
  const sent = await askTwo(stream(new Error('gone')), half, HELLO());
  repeatQuestion(currentChat().key);
  await settle(10_000);
  expect(texts().slice(2)).toEqual(['More', 'Other', 'Hello there']);
  expect([sent('POST /message/streaming').length, sent('DELETE /message/')]).toEqual([2, []]);
});

test.each([
  ['goes back into the composer of the next page where the service has nothing of it', [], ['More']],
  ['is not kept where the service has it', [MORE], []],
])('a question whose answer has failed half way %s', async (_, stored, expected) => {
  fakeService({
    'POST /message/streaming': () => stream(chunk('Hel'), { type: 'streamingError', data: '' }),
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), ...stored],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(10_000);
  // Takes the place of what the browser keeps between pages. A question is kept only as long as
  // the service isn't known to have it, so the list is empty when message 3 is stored.
  const kept = questionsUnderWay(currentChat().key);
  expect(kept.map(({ text }) => text)).toEqual(expected);
  closePage();
  openPage({ chats: [OLD_CHAT], folders: [], settings: { isStreamingActive: true } });
  await visitChat(5);
  // The next page gets the kept question back. Nothing of it is stored, so it must end up in the
  // composer rather than in the chat, and exactly once.
  returnQuestions(currentChat().key, kept);
  await settle(20_000);
  expect([texts(), drafts()]).toEqual([['Hi', 'Hello'], expected]);
});

test('half an answer that has failed is not paid for again once the service has the whole', async () => {
  const stored = [...(OLD_CHAT.messages ?? []), MORE];
  const { sent } = fakeService({
    'POST /message/streaming': () => stream(chunk('Hel'), { type: 'streamingError', data: '' }),
    'GET /message/chat/5': () => [...stored],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(10_000);
  // Stored only after the page has already found out that its question arrived. "Repeat" has to
  // look once more, because what was known ten seconds ago is out of date.
  stored.push(WHOLE);
  await settle(10_000);
  repeatQuestion(currentChat().key);
  await settle(10_000);
  expect([texts().slice(2), sent('POST /message/streaming').length]).toEqual([['More', 'Hello there'], 1]);
});

test('half an answer stays below its question while an earlier one is still open', async () => {
  const stored = [...(OLD_CHAT.messages ?? []), MORE];
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => stream(new Error('gone')),
    'GET /message/chat/5': stored,
  };
  fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(60_000);
  answers['POST /message/streaming'] = () => stream(chunk('Hel'), new Error('gone'));
  answers['GET /message/chat/5'] = [...stored, { id: 5, type: 'user', text: 'And?' }];
  sendMessage(currentChat().key, 'And?');
  await settle(10_000);
  // Checked without waiting. Two earlier questions have ended badly by now, and the new one must
  // still go to the very end while the half stays directly below "And?".
  sendMessage(currentChat().key, 'Then?');
  expect(texts()).toEqual(['Hi', 'Hello', 'More', 'And?', `Hel${NOTICE}`, 'Then?']);
});

// The stream closes properly but without its final result, so nothing but a look at the service
// can say whether "Hel" was all. If the rest is there, it takes the half's place without an error.
// If not, the half stays and the question can be repeated.
test.each([
  ['the service has the rest', [WHOLE], 'Hello there', null],
  ['nobody has the rest', [], 'Hel', { statusCode: 500 }],
])('an answer that ends without its final result may be half of it: %s', async (_, answered, text, error) => {
  fakeService({
    'POST /message/streaming': () => stream(chunk('Hel')),
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), MORE, ...answered],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(7000);
  expect(texts()).toEqual(['Hi', 'Hello', 'More', text]);
  expect(currentChat().send.error).toEqual(error && expect.objectContaining(error));
});

// The last column is the number of looks that succeed. With 1 only the first one does and all
// others are refused, so what that look finds has to be used straight away and can't be left to a
// later confirmation.
test.each([
  ['before the first word', () => new Promise(() => {})],
  ['in the middle', () => stream(chunk('Hel'), new Promise(() => {}))],
  ['in the middle, as the service does next,', () => stream(chunk('Hel'), new Promise(() => {})), 1],
])('a connection that dies without a word %s holds up nothing that the service has', async (_, answer, looks = 9) => {
  let left = looks;
  fakeService({
    'POST /message/streaming': answer,
    'GET /message/chat/5': () => (left-- > 0 ? [...(OLD_CHAT.messages ?? []), MORE, WHOLE] : refuse(503)),
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(60_000);
  expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
  expect([isBusy(currentChat()), questionsUnderWay(currentChat().key)]).toEqual([false, []]);
});

test('a look for the answer that dies with its connection is one of many', async () => {
  // The first look hangs for good and the second one has the answer. Looks that waited for each
  // other without a limit would stop here.
  const looks = [new Promise(() => {})];
  fakeService({
    'POST /message/streaming': () => new Promise(() => {}),
    'GET /message/chat/5': () => looks.shift() ?? [...(OLD_CHAT.messages ?? []), MORE, WHOLE],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(2 * 60_000);
  expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
});

// Neither the answer nor any look comes back, so the page knows nothing at all. That isn't the
// same as knowing that the service has no answer, and it must not be shown as a failure.
test('whoever waits on an open line is not told that no answer comes, though the browser has no line left for a look', async () => {
  fakeService({
    'POST /message/streaming': () => new Promise(() => {}),
    'GET /message/chat/5': () => new Promise(() => {}),
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(3 * PATIENCE_MS);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: true, error: null });
});

/** An answer whose pieces the test writes. */
function openStream() {
  const { readable, writable } = new TransformStream();
  const writer = writable.getWriter();
  return {
    // The readable side can serve one response only. A case that expects a second request needs
    // another stream for it.
    answer: () => new Response(readable, { headers: { 'Content-Type': 'text/event-stream' } }),
    // Not awaited, because the write is finished only when the page reads, and the test would
    // stand still until then. The rejection is swallowed since the page may have given up the
    // stream, and an unhandled one would fail the run.
    write: (piece: object) => void writer.write(new TextEncoder().encode(JSON.stringify(piece))).catch(() => {}),
    end: () => void writer.close().catch(() => {}),
  };
}

test('an answer that has come whole stays whole when its line breaks right after it', async () => {
  // The error comes after the final result. By then the answer is complete, so the break must add
  // neither a notice nor an error.
  fakeService({ 'POST /message/streaming': () => stream(chunk('Hello'), END, new Error('gone')) });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  expect([texts().at(-1), currentChat().send.error]).toEqual(['Hello', null]);
});

// The first "More" never arrives. The second one is stored as message 3, and while both are open
// that copy may be credited to the first. The second then seems to be missing at the service
// although its answer has come, and "Repeat" must not ask on that account.
test('an answer that has come is not paid for again when a lost question in the same words was taken for its own', async () => {
  const { answer, write, end } = openStream();
  // One line for each request in turn: silent, written by the test, and a spare. If the spare is
  // used, the chat shows "Hello" and three requests are counted.
  const lines = [() => new Promise(() => {}), answer, HELLO];
  const stored = [...(OLD_CHAT.messages ?? [])];
  const { sent } = fakeService({
    'POST /message/streaming': () => lines.shift()?.(),
    'GET /message/chat/5': () => [...stored],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(70_000);
  sendMessage(currentChat().key, 'More');
  stored.push(MORE as (typeof stored)[number]);
  // The first one is still looked for.
  await settle(25_000);
  write(chunk('Hello there'));
  stored.push(WHOLE as (typeof stored)[number]);
  end();
  await settle(20_000);
  expect(currentChat().send.error).toBeNull();
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect([texts().slice(2), sent('POST /message/streaming').length]).toEqual([['More', 'More', 'Hello there'], 2]);
});

test('an answer that is still being written is never late: nobody has to pay for it again', async () => {
  const { answer, write, end } = openStream();
  fakeService({
    'POST /message/streaming': answer,
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), MORE],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // Eleven characters, one a minute, take eleven minutes and thus more than `LONGEST_MS`. The
  // limit therefore has to count from the last sign of life and not from the question.
  for (const letter of 'Hello there') {
    write(chunk(letter));
    await settle(60_000);
  }
  write(END);
  end();
  await settle(1000);
  expect(texts().at(-1)).toBe('Hello there');
  expect(currentChat().send).toMatchObject({ isStreamRunning: false, error: null });
});

// Two waits of 58 seconds have brought nothing, and the question's state is "inVain", in which a
// further press would ask anew. The event that follows contains no text, but it proves that the
// service is at work, so the press must lead to waiting again.
test('a line that speaks up after two waits in vain is listened to, and "Repeat" asks nothing anew', async () => {
  const { answer, write } = openStream();
  const { sent } = fakeService({ 'POST /message/streaming': answer, 'GET /message/chat/5': OLD_CHAT.messages });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(58_000);
  repeatQuestion(currentChat().key);
  await settle(58_000);
  expect(questionsUnderWay(currentChat().key)).toMatchObject([{ state: 'inVain' }]);
  write({ type: 'botType', data: 'gpt-5' });
  await settle(1000);
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect([isBusy(currentChat()), sent('POST /message/streaming').length]).toEqual([true, 1]);
});

test('a whole answer that is found while its line wakes up again stays whole', async () => {
  const { answer, write } = openStream();
  // 503 characters, while the line delivers at most "Hel" and 300 more. The two versions can't be
  // confused: if late pieces overwrote or lengthened the stored text, the result would differ.
  const whole = { ...WHOLE, text: `Hel${'o'.repeat(500)}` };
  fakeService({
    'POST /message/streaming': answer,
    'GET /message/chat/5': () => sleep(1000).then(() => [...(OLD_CHAT.messages ?? []), MORE, whole]),
  });
  await visitChat(5);
  await settle(1000);
  sendMessage(currentChat().key, 'More');
  write(chunk('Hel'));
  // Long enough in silence for the page to begin looking. Each look takes a second, and the pieces
  // that follow are spread over one and a half, so that the whole answer is found while they are
  // still coming in.
  await settle(30_100);
  for (let piece = 0; piece < 300; piece += 1) {
    write(chunk('o'));
    await settle(5);
  }
  await settle(1000);
  expect(texts().at(-1)).toBe(whole.text);
});

// The check before the edit takes three seconds and then fails. The first piece arrives after one
// second, in the middle of it. An edit that fails must give the running answer back as it was,
// whether its own question was edited or one above it.
test.each([
  ['its question', 2],
  ['an earlier question', 0],
])('an answer that begins while %s is being edited is not paid for again when the edit fails', async (_, place) => {
  const { answer, write, end } = openStream();
  const { sent } = fakeService({
    'POST /message/streaming': answer,
    'GET /message/chat/5': OLD_CHAT.messages,
    'GET /user/answers-count/v2': () => sleep(3000).then(() => refuse(503)),
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(70_000);
  editQuestion(currentChat().key, questionAt(place));
  sendEdited(currentChat().key, 'Even more');
  await settle(1000);
  write(chunk('Hel'));
  await settle(5000);
  // Pressed while the answer is half written. It has to join the line that is open, so "lo"
  // completes the text and the count of requests stays at one.
  repeatQuestion(currentChat().key);
  await settle(1000);
  write(chunk('lo'));
  write(END);
  end();
  await settle(1000);
  expect([texts().at(-1), sent('POST /message/streaming').length]).toEqual(['Hello', 1]);
});

test.each([
  ['POST /message/streaming', HELLO, 'gpt-4o'],
  ['POST /message', { answer: 'Hello there' }, 'o3-pro'],
])(
  'an answer that comes whole while its question is being edited is there when the edit fails: %s',
  async (request, answer, model) => {
    // The order of events matters here: the edit begins at 70 seconds, the answer comes at 75, the
    // service has stored it at 76, and the check before the edit fails at 85. The answer thus
    // falls into the time in which its question was about to be replaced, and must be there
    // afterwards.
    const stored = [...(OLD_CHAT.messages ?? [])];
    const { sent } = fakeService({
      [request]: () => sleep(75_000).then(() => (typeof answer === 'function' ? answer() : answer)),
      'GET /message/chat/5': () => [...stored],
      'GET /user/answers-count/v2': () => sleep(15_000).then(() => refuse(503)),
    });
    startChats({ chats: [{ ...OLD_CHAT, model }], folders: [] });
    await visitChat(5);
    sendMessage(currentChat().key, 'More');
    await settle(70_000);
    editQuestion(currentChat().key, questionAt(2));
    sendEdited(currentChat().key, 'Even more');
    await settle(6000);
    stored.push(...([MORE, WHOLE] as typeof stored));
    await settle(20_000);
    repeatQuestion(currentChat().key);
    await settle(20_000);
    expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
    expect([isBusy(currentChat()), sent(request).length]).toEqual([false, 1]);
  },
);

// Silence lasts six minutes, a minute longer than `LONGEST_MS`. The first press falls into the
// silence and the second one comes just after its end. Neither may send a second request while the
// first line is open or its answer may still be stored.
test.each([
  ['comes', () => HELLO()],
  ['is lost with its line', () => Promise.reject(new TypeError('gone'))],
  ['breaks off', () => Promise.reject(new TypeError('gone')), [chunk('Hel')]],
])('an answer that is silent for long and then %s is paid for once', async (_, end, begun?: object[]) => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => {
      const rest = sleep(6 * 60_000).then(end);
      // With a first piece the response begins at once and its body stays silent. Without one the
      // response itself is late. The page has to bear both.
      return begun ? stream(...begun, rest as Promise<never>) : rest;
    },
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), MORE],
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  for (const wait of [5 * 60_000 + 10_000, 60_000]) {
    await settle(wait);
    repeatQuestion(currentChat().key);
  }
  await settle(1000);
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), MORE, { id: 4, type: 'assistant', text: 'Hello' }];
  await settle(10_000);
  expect([texts().at(-1), sent('POST /message/streaming').length]).toEqual(['Hello', 1]);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
});

// At 70 seconds the chat shows an error, and "Repeat" begins to wait. Ten seconds later the old
// line delivers a piece, an error and then the whole answer. The whole one wins, and the waiting
// repetition has to end with it instead of asking.
test('an answer that comes whole after its own failure is not paid for again by a repetition that waits', async () => {
  const whole = { type: 'finalResult', data: { mainText: 'Hello', questions: [] } };
  const { sent } = fakeService({
    'POST /message/streaming': () =>
      sleep(80_000).then(() => stream(chunk('Hel'), { type: 'streamingError', data: '' }, whole)),
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(70_000);
  expect(currentChat().send.error).not.toBeNull();
  repeatQuestion(currentChat().key);
  await settle(20_000);
  expect([texts().at(-1), sent('POST /message/streaming').length]).toEqual(['Hello', 1]);
  expect(currentChat().send).toMatchObject({ error: null, hasStreamingError: true });
});

test.each([
  ['', 'POST /message/streaming', HELLO],
  [' about a photo', 'POST /file/recognize', () => ({ text: 'Hello' })],
])('whoever asks%s offline is told at once, and a repetition asks at once', async (about, request, answer) => {
  vi.stubGlobal('navigator', { onLine: false });
  const service = { isLineGone: true };
  const { sent } = fakeService(({ call }) => {
    // Every request fails, the looks at the chat as well. Since the browser itself says that it is
    // offline, the failure is shown within a second and not after a long search.
    if (service.isLineGone) throw new TypeError('Failed to fetch');
    return call === request ? answer() : OLD_CHAT.messages;
  });
  await visitChat(5);
  sendOffered(currentChat().key, 'More', undefined, about ? [keepFile(photo.file)] : []);
  await settle(1000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: { statusCode: 500 } });

  vi.stubGlobal('navigator', { onLine: true });
  service.isLineGone = false;
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello']);
  // The first one went into the void.
  expect(sent(request)).toHaveLength(2);
});

// The browser says "offline" when the question is sent, but the request does leave and is stored.
// Its late end shows that it was on its way for 20 seconds. So being offline at the start is no
// proof that nothing arrived, and the page has to look before it asks again.
test.each<[string, () => unknown, boolean?]>([
  ['a gateway gives up', () => new Response('<h1>', { status: 502 })],
  ['the line breaks', () => Promise.reject(new TypeError('gone'))],
  ['the line is gone again', () => void window.dispatchEvent(new Event('offline')), false],
])(
  'a question that leaves just as the line comes back is paid for once, although %s',
  async (_, end, isBack = true) => {
    vi.stubGlobal('navigator', { onLine: false });
    const stored = [...(OLD_CHAT.messages ?? []), MORE];
    const { sent } = fakeService({
      'POST /message/streaming': () => sleep(20_000).then(end),
      'GET /message/chat/5': () => [...stored],
    });
    await visitChat(5);
    sendMessage(currentChat().key, 'More');
    await settle(100);
    vi.stubGlobal('navigator', { onLine: isBack });
    await settle(25_000);
    repeatQuestion(currentChat().key);
    await settle(5000);
    stored.push(WHOLE as (typeof stored)[number]);
    await settle(10_000);
    expect([texts().at(-1), sent('POST /message/streaming').length]).toEqual(['Hello there', 1]);
  },
);

test.each([
  ['has failed', { status: 'error', data: { message: 'Too hard' } }, ['Think'], { payload: { message: 'Too hard' } }],
  ['is done', { status: 'completed', data: { answer: 'Deep' } }, ['Think', 'Deep'], null],
])('the next page asks the service itself about a slow answer, which %s', async (_, job, expected, error) => {
  const stored = [...(OLD_CHAT.messages ?? []), { id: 3, type: 'user', text: 'Think' }];
  fakeService({ 'GET /message/chat/5': stored, 'GET /jobs/7': job });
  startChats({ chats: [{ ...OLD_CHAT, messages: stored as ServerChat['messages'] }], folders: [] });
  await visitChat(5);
  const { key } = currentChat();
  // The kept question names job 7, so the new page can ask about that job directly. The chat alone
  // would not do: it holds the question without an answer in both rows, whether the job has failed
  // or is done.
  returnQuestions(key, [
    { id: 'a', state: 'sent', text: 'Think', after: 0, sentAt: Date.now(), kind: 'slow', jobId: 7 },
  ]);
  await settle();
  expect(isBusy(currentChat())).toBe(true);
  await settle(4000);
  expect(texts().slice(2)).toEqual(expected);
  expect([isBusy(currentChat()), currentChat().send.error]).toEqual([false, error && expect.objectContaining(error)]);
});

// The first look is answered after five seconds, but with what was stored when it began. In
// between the user deletes both messages. When the outdated list arrives, it must not put them
// back.
test('a late look at the chat brings nothing back that was deleted meanwhile', async () => {
  let stored = [...(OLD_CHAT.messages ?? []), { ...MORE, id: 31 }, { ...WHOLE, id: 32, text: 'Hello' }];
  const delays = [5000];
  const { sent } = fakeService({
    'POST /message/streaming': HELLO,
    'GET /message/chat/5': async () => {
      // Taken before the delay on purpose. Reading `stored` afterwards would return the list
      // without the deleted messages, and the case would pass for the wrong reason.
      const answer = stored;
      await sleep(delays.shift() ?? 0);
      return answer;
    },
    'DELETE /message/': () => {
      stored = OLD_CHAT.messages ?? [];
      return {};
    },
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  // Deleting takes two presses: the first one only marks the message, the second one deletes it.
  // That is why these calls come in pairs throughout.
  pressDelete(currentChat().key, questionAt(2));
  pressDelete(currentChat().key, questionAt(2));
  await settle(1000);
  expect(texts()).toEqual(['Hi', 'Hello']);
  await settle(10_000);
  expect(texts()).toEqual(['Hi', 'Hello']);
  expect(sent('DELETE /message/')).toHaveLength(1);
});

test('an answer that the service keeps in other words never stands there twice', async () => {
  const answer = { id: 4, type: 'assistant', text: 'Good day' };
  fakeService({
    'POST /message/streaming': HELLO,
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), MORE, answer],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  // Looked at twice, since a later look must not add the stored wording as a second answer either.
  // The text that the user has read stays, and the id of the stored one is learned from its place
  // next to the same question.
  for (const wait of [1000, 10_000]) {
    await settle(wait);
    expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello']);
  }
  expect(questionAt(3).messageId).toBe(4);
});

test('what was asked on another device stands here once an answer has come', async () => {
  const elsewhere = { id: 30, type: 'user', text: 'On the phone' };
  const { messages = [] } = OLD_CHAT;
  fakeService({
    'POST /message/streaming': HELLO,
    'GET /message/chat/5': [...messages, elsewhere, { ...MORE, id: 31 }, { ...WHOLE, id: 32, text: 'Hello' }],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  // The question from the other device has the id 30 and comes before "More" with 31, so it is
  // placed above it, although this page received it last.
  expect(texts()).toEqual(['Hi', 'Hello', 'On the phone', 'More', 'Hello']);
});

const PHOTO_FILE = { type: 'IMAGE', name: 'a.png', uploadUrl: '/a.png' };

test('so is one about a photo, which the service keeps together with its question', async () => {
  const entries = [
    { id: 3, type: 'user', text: 'Where?', files: [PHOTO_FILE] },
    { id: 4, type: 'assistant', text: 'At sea' },
  ];
  // The first two looks find nothing at all. For a text that would suggest that the question never
  // arrived, but a photo's question is stored only along with its answer, so the page has to keep
  // looking.
  const stored = [[], [], entries];
  const { sent } = fakeService({
    'POST /file/recognize': () => refuse(504),
    'GET /message/chat/5': () => [...(OLD_CHAT.messages ?? []), ...(stored.shift() ?? entries)],
  });
  await visitChat(5);
  returnAttachments(currentChat().key, { pictures: [keepFile(photo.file)] });
  sendMessage(currentChat().key, 'Where?');
  await settle(12_000);
  expect(texts()).toEqual(['Hi', 'Hello', 'Where?', 'At sea']);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: null });
  expect(sent('POST /file/recognize')).toHaveLength(1);
});

test('photos that were long on their way are late only as long after they have arrived', async () => {
  fakeService({ 'POST /file/recognize': () => new Promise(() => {}), 'GET /message/chat/5': OLD_CHAT.messages });
  line.uploadMs = 4 * 60_000;
  // `line` is shared by all tests. The reset is registered right after the change, so it also
  // takes place when an expectation below fails.
  onTestFinished(() => void Object.assign(line, { uploadMs: 0 }));
  await visitChat(5);
  sendOffered(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(line.uploadMs);
  // The photo takes four minutes to upload. The wait for the answer counts from this moment and
  // not from the press on "Send", or most of it would be over before the service had anything to
  // answer.
  const arrivedAt = Date.now();
  await settle(1000);
  // From this the next page counts.
  expect(questionsUnderWay(currentChat().key)).toMatchObject([{ sentAt: arrivedAt }]);
});

test('photos arrive on a slow line, too', async () => {
  // The reply takes twice as long as `LONGEST_MS`. The answer must still be accepted when it comes
  // at last, without a second upload.
  const { sent } = fakeService({
    'POST /file/recognize': () => sleep(10 * 60_000).then(() => ({ text: 'At sea' })),
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  await visitChat(5);
  sendOffered(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(11 * 60_000);
  expect([texts().at(-1), sent('POST /file/recognize').length]).toEqual(['At sea', 1]);
});

// The upload is cut after 60 seconds, or the line is reported gone after 59. The photo can't have
// arrived whole, so unlike a question whose request has left, this one needs no search and can be
// repeated straight away.
test.each([
  ['breaks off', () => {}],
  ['is given up, since the line is gone,', () => void window.dispatchEvent(new Event('offline'))],
])('photos whose upload %s can be sent again at once', async (_, breakOff) => {
  const { sent } = fakeService({
    'POST /file/recognize': { text: 'At sea' },
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  Object.assign(line, { uploadMs: 60_000, isCut: true });
  onTestFinished(() => void Object.assign(line, { uploadMs: 0, isCut: false }));
  await visitChat(5);
  sendOffered(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(59_000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: true, error: null });
  breakOff();
  await settle(1000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: { statusCode: 500 } });
  Object.assign(line, { uploadMs: 0, isCut: false });
  repeatQuestion(currentChat().key);
  await settle(1000);
  // An upload that was cut never became a request at the service, so only the repetition is
  // counted.
  expect([texts(), sent('POST /file/recognize').length]).toEqual([['Hi', 'Hello', 'Where?', 'At sea'], 1]);
});

// Here the browser reports a cut upload, yet the service has the photo and its answer. The failure
// alone must not be the last word: a look at the chat still has to follow.
test('photos that have arrived are found, though the browser had not said so when the line broke', async () => {
  const answers: Record<string, unknown> = { 'GET /message/chat/5': OLD_CHAT.messages };
  const { sent } = fakeService(answers);
  Object.assign(line, { uploadMs: 1000, isCut: true });
  onTestFinished(() => void Object.assign(line, { uploadMs: 0, isCut: false }));
  await visitChat(5);
  sendOffered(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(2000);
  answers['GET /message/chat/5'] = [
    ...(OLD_CHAT.messages ?? []),
    { id: 3, type: 'user', text: 'Where?', files: [PHOTO_FILE] },
    { id: 4, type: 'assistant', text: 'At sea' },
  ];
  await settle(10_000);
  expect([texts().at(-1), sent('POST /file/recognize')]).toEqual(['At sea', []]);
});

// The answer is found after a few seconds, while the upload still hangs. When the upload ends with
// a failure minutes later, its question is long settled and must not be opened again.
test('photos that were answered while their line was silent do not come back when it ends', async () => {
  const answers: Record<string, unknown> = { 'GET /message/chat/5': OLD_CHAT.messages };
  fakeService(answers);
  Object.assign(line, { uploadMs: LONGEST_MS, isCut: true });
  onTestFinished(() => void Object.assign(line, { uploadMs: 0, isCut: false }));
  await visitChat(5);
  const { key } = currentChat();
  sendOffered(key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(2000);
  answers['GET /message/chat/5'] = [
    ...(OLD_CHAT.messages ?? []),
    { id: 3, type: 'user', text: 'Where?', files: [PHOTO_FILE] },
    { id: 4, type: 'assistant', text: 'At sea' },
  ];
  await settle(LONGEST_MS);
  expect([texts().at(-1), questionsUnderWay(key)]).toEqual(['At sea', []]);
});

// The line breaks after six minutes, but the photo had arrived. The time in which an answer may
// still be stored has to count from there, so "Repeat" waits, and the answer is found without a
// second upload.
test('photos that have only just arrived when the line breaks are still looked for, and not paid for twice', async () => {
  const answers: Record<string, unknown> = {
    'POST /file/recognize': () => sleep(6 * 60_000).then(() => Promise.reject(new TypeError('gone'))),
    'GET /message/chat/5': OLD_CHAT.messages,
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendOffered(currentChat().key, 'Where?', undefined, [keepFile(photo.file)]);
  await settle(6 * 60_000 + 10_000);
  repeatQuestion(currentChat().key);
  await settle(10_000);
  answers['GET /message/chat/5'] = [
    ...(OLD_CHAT.messages ?? []),
    { id: 3, type: 'user', text: 'Where?', files: [PHOTO_FILE] },
    { id: 4, type: 'assistant', text: 'At sea' },
  ];
  await settle(10_000);
  expect([texts().at(-1), sent('POST /file/recognize').length]).toEqual(['At sea', 1]);
});

test('what the page offers to say leaves alone what the user edits or attaches in the composer', async () => {
  vi.stubGlobal('navigator', { userAgent: 'iPhone' });
  const { sent } = fakeService({ 'POST /message/streaming': HELLO });
  await visitChat(5);
  const uploading = { name: 'report', format: 'PDF' };
  returnAttachments(currentChat().key, { uploading });
  editQuestion(currentChat().key, questionAt(0));
  // The offered text is sent as a question of its own. The open edit isn't sent with it, so
  // nothing is deleted, and the upload in the composer stays the very same object.
  sendOffered(currentChat().key, 'Continue');
  await settle(1000);
  expect(sent('DELETE /message/')).toEqual([]);
  expect(texts()).toEqual(['Hi', 'Hello', 'Continue', 'Hello']);
  expect(readAttachments(currentChat().key).uploading).toBe(uploading);
});

test('a failed question is deleted here alone, and never takes a stored message along', async () => {
  const { sent } = fakeService({
    'POST /message/streaming': () => refuse(500),
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'Lost');
  await settle(10_000);
  pressDelete(currentChat().key, questionAt(2));
  expect(questionAt(2).isMarkedToDelete).toBe(true);
  pressDelete(currentChat().key, questionAt(2));
  await settle();
  expect(texts()).toEqual(['Hi', 'Hello']);
  // "Lost" was not stored, so it has no id at the service. No request may go out for it, and above
  // all none with the ids of the messages above it.
  expect(sent('DELETE /message/')).toEqual([]);
});

test('a failed question that the service stores a moment later is deleted there, too', async () => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => refuse(500),
    'GET /message/chat/5': OLD_CHAT.messages,
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  // At the time of the failure the question wasn't stored. It appears a second later, and the page
  // has to go on looking to learn the id 3. Otherwise the deletion would stay on this page, and
  // the question would come back with the next load.
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), MORE];
  await settle(60_000);
  pressDelete(currentChat().key, questionAt(2));
  pressDelete(currentChat().key, questionAt(2));
  await settle(1000);
  expect(texts()).toEqual(['Hi', 'Hello']);
  expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [3] }]);
});

// Two messages read "More": the service's message 3, answered by 4, and the failed one at the end,
// which has no id. Whoever deletes or edits the last one must not reach message 3 by way of the
// same words.
test.each([
  [
    'deleted',
    (key: string) => {
      pressDelete(key, questionAt(4));
      pressDelete(key, questionAt(4));
    },
  ],
  [
    'put into other words',
    (key: string) => {
      editQuestion(key, questionAt(4));
      sendEdited(key, 'Even more');
    },
  ],
])('a failed question that is %s leaves alone the one in the same words that stands above it', async (_, act) => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => refuse(500),
    'GET /message/chat/5': OLD_CHAT.messages,
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  const { key } = currentChat();
  sendMessage(key, 'More');
  await settle(10_000);
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), MORE, WHOLE];
  await showStored(key);
  expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello there', 'More']);
  act(key);
  await settle(1000);
  expect(texts().slice(0, 4)).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
  expect(sent('DELETE /message/')).toEqual([]);
});

const photo = { url: 'blob:photo', file: new File(['x'], 'photo.png', { type: 'image/png' }) };
// jsdom has no `createObjectURL`, so it is supplied for all tests of this module. The address is
// the same each time, which lets a case compare a message's pictures with `photo.url`.
URL.createObjectURL = () => photo.url;

// The job's failure says nothing about the question, which the service has stored all the same.
// The page has to learn its id 3, so that it isn't shown twice and its deletion goes to the right
// message.
test('a question whose job has failed stands there once, and its deletion reaches the service', async () => {
  const { sent } = fakeService({
    'POST /message': { jobId: 1 },
    'GET /jobs/1': { status: 'error', data: { message: 'No' } },
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), MORE],
  });
  startChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(10_000);
  expect([texts(), currentChat().send.error]).toMatchObject([['Hi', 'Hello', 'More'], { statusCode: 500 }]);
  pressDelete(currentChat().key, questionAt(2));
  pressDelete(currentChat().key, questionAt(2));
  await settle(1000);
  expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [3] }]);
});

// What is stored counts for more than what was reported. The service said 500, but the answer is
// in the chat, so the user sees it without an error that would invite him to pay again.
test('an answer that the service has kept in spite of its own failure stands there without an error', async () => {
  fakeService({
    'POST /message/streaming': () => refuse(500, { message: 'No' }),
    'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), MORE, { id: 4, type: 'assistant', text: 'Here' }],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(10_000);
  expect([texts(), currentChat().send.error]).toEqual([['Hi', 'Hello', 'More', 'Here'], null]);
});

test('a question that the service stores only after its failure stands there once', async () => {
  const stored: unknown[] = [...(OLD_CHAT.messages ?? [])];
  fakeService({
    'POST /message/streaming': () => refuse(500, { message: 'No' }),
    'GET /message/chat/5': () => [...stored],
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  expect(currentChat().send.error?.payload).toEqual({ message: 'No' });
  stored.push(MORE);
  await settle(20_000);
  expect([texts(), questionsUnderWay(currentChat().key)]).toEqual([['Hi', 'Hello', 'More'], []]);
  // The question has been found and is no longer kept as open, but it still has no answer. The
  // reason for the failure must therefore stay visible.
  expect(currentChat().send.error?.payload).toEqual({ message: 'No' });
});

test('a question that has failed while nobody could look for it is deleted at the service, too', async () => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => refuse(500, { message: 'No' }),
    'GET /message/chat/5': () => refuse(503),
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(20_000);
  // Until now every look was refused, so the page doesn't know that the question is stored. The
  // deletion itself has to look for it first, and finds message 3.
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), MORE];
  pressDelete(currentChat().key, questionAt(2));
  pressDelete(currentChat().key, questionAt(2));
  await settle(1000);
  expect([texts(), sent('DELETE /message/')]).toEqual([['Hi', 'Hello'], [{ chatId: 5, messageIds: [3] }]]);
});

// The failure arrives in steps. The job says "No", then the service is asked for three seconds
// whether it has the question, and in that time an edit begins that fails after five. Afterwards
// the job's own message must be shown, and a repetition must start a second job.
test('a question whose job fails while it is being edited can be repeated when the edit fails, too', async () => {
  const answers: Record<string, unknown> = {
    'POST /message': { jobId: 1 },
    'GET /jobs/1': { status: 'running' },
    'GET /message/chat/5': () => sleep(3000).then(() => OLD_CHAT.messages),
    'GET /user/answers-count/v2': () => sleep(5000).then(() => refuse(503)),
  };
  const { sent } = fakeService(answers);
  startChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  const { key } = currentChat();
  sendMessage(key, 'More');
  await settle(7000);
  vi.stubGlobal('navigator', { onLine: false });
  await settle(1000);
  vi.stubGlobal('navigator', { onLine: true });
  answers['GET /jobs/1'] = { status: 'error', data: { message: 'No' } };
  // The service is being asked whether it has the question.
  await settle(3000);
  editQuestion(key, questionAt(2));
  sendEdited(key, 'Even more');
  await settle(10_000);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: { payload: { message: 'No' } } });
  repeatQuestion(key);
  await settle(10_000);
  expect(sent('POST /message')).toHaveLength(2);
});

test('a question that failed is gone for good once the user has deleted it', async () => {
  let stored: unknown = [...(OLD_CHAT.messages ?? []), { id: 3, type: 'user', text: 'More' }];
  const { sent } = fakeService({
    'POST /message/streaming': () => stream(chunk('Hel'), new Error('gone')),
    'GET /message/chat/5': () => stored,
    'DELETE /message/': () => {
      stored = OLD_CHAT.messages;
      return {};
    },
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  expect(currentChat().send.error).not.toBeNull();
  pressDelete(currentChat().key, questionAt(2));
  pressDelete(currentChat().key, questionAt(2));
  await settle(1000);
  expect(texts()).toEqual(['Hi', 'Hello']);
  expect(currentChat().send.error).toBeNull();

  // Nothing is left that could be repeated. The press must not bring the deleted question back or
  // send it, so the count stays at one request.
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect(texts()).toEqual(['Hi', 'Hello']);
  expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [3] }]);
  expect(sent('POST /message/streaming')).toHaveLength(1);
});

// The question is deleted at 70 seconds and the line speaks at 80. By then there is no message to
// put an answer under, and a picture that nobody wants any more must not be ordered in the other
// tab.
test.each([
  ['an answer', () => stream(chunk('Late'), END)],
  ['the word that it asks for a picture', () => refuse(400, { type: 'ImageIntentError', message: 'a cat' })],
])('nothing comes of %s to a question that was deleted before the service had it', async (_, late) => {
  fakeService({
    'POST /message/streaming': () => sleep(80_000).then(late),
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  const handOver = vi.fn(async () => undefined);
  await visitChat(5);
  sendMessage(currentChat().key, 'Draw a cat', { handOver });
  await settle(70_000);
  pressDelete(currentChat().key, questionAt(2));
  pressDelete(currentChat().key, questionAt(2));
  await settle(20_000);
  expect(texts()).toEqual(['Hi', 'Hello']);
  expect(handOver).not.toHaveBeenCalled();
});

// Whatever the next look is doing then.
const SECONDS = [0, 1, 2, 3, 4, 5, 6];

// The looks recur and each takes one and a half seconds. Starting the edit at seven different
// seconds makes it fall before, into and after a look, since each of these could drop the search
// in its own way.
test.each(SECONDS)(
  'an open question whose edit fails is still looked for, and a repetition brings its answer: %i',
  async (second) => {
    const stored = [...(OLD_CHAT.messages ?? []), MORE];
    fakeService({
      'POST /message/streaming': () => stream(new Error('gone')),
      'GET /message/chat/5': () => sleep(1500).then(() => [...stored]),
      'DELETE /message/': () => sleep(10_000).then(() => refuse(500, { message: 'No' })),
    });
    await visitChat(5);
    await settle(2000);
    sendMessage(currentChat().key, 'More');
    await settle(60_000 + second * 1000);
    // The answer is stored just before the edit begins. Whatever the page is doing, the edit's
    // deletion fails ten seconds later, and the answer must still be found for the old question.
    stored.push(WHOLE as (typeof stored)[number]);
    editQuestion(currentChat().key, questionAt(2));
    sendEdited(currentChat().key, 'Even more');
    await settle(20_000);
    repeatQuestion(currentChat().key);
    await settle(10_000);
    expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
    expect(isBusy(currentChat())).toBe(false);
  },
);

test.each(SECONDS)('so is one whose answer takes its time: %i', async (second) => {
  const service = { isDown: true };
  // Whether the service is down is decided when a request arrives. A request that began during the
  // failure is therefore still refused after the service has recovered.
  const serve = (answer: unknown) => () => (service.isDown ? sleep(1500).then(() => refuse(503)) : answer);
  fakeService({
    'POST /message': { jobId: 1 },
    'GET /jobs/1': serve({ status: 'completed', data: { answer: 'Deep' } }),
    'GET /user/answers-count/v2': serve({}),
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  startChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  sendMessage(currentChat().key, 'Think');
  await settle(60_000 + second * 1000);
  editQuestion(currentChat().key, questionAt(2));
  sendEdited(currentChat().key, 'Think hard');
  await settle(10_000);
  service.isDown = false;
  repeatQuestion(currentChat().key);
  await settle(10_000);
  expect(texts()).toEqual(['Hi', 'Hello', 'Think', 'Deep']);
  expect(isBusy(currentChat())).toBe(false);
});

// "Second" has already come over the line when the service has only "First" below both questions.
// By its place "First" looks like the answer to "Two". Its words differ from what was received,
// though, so it has to go to "One", which is still without an answer.
test.each(SECONDS)(
  'the late answer to an earlier question is never taken for one that has just come: %i',
  async (second) => {
    const stored = [...(OLD_CHAT.messages ?? [])] as { id: number; type: string; text: string }[];
    const answers = [() => stream(new Error('gone')), () => stream(chunk('Second'), END)];
    fakeService({ 'POST /message/streaming': () => answers.shift()?.(), 'GET /message/chat/5': () => [...stored] });
    await visitChat(5);
    sendMessage(currentChat().key, 'One');
    stored.push({ id: 3, type: 'user', text: 'One' });
    await settle(60_000 + second * 1000);
    sendMessage(currentChat().key, 'Two');
    stored.push({ id: 4, type: 'user', text: 'Two' });
    // Leaves time for the answer to "Two" to arrive whole before "First" is stored. For the next
    // two seconds the service's list is misleading, and a look may fall into that time.
    await settle(600);
    stored.push({ id: 5, type: 'assistant', text: 'First' });
    await settle(2000);
    stored.push({ id: 6, type: 'assistant', text: 'Second' });
    await settle(20_000);
    expect(texts()).toEqual(['Hi', 'Hello', 'One', 'First', 'Two', 'Second']);
  },
);

test('messages whose deletion went through are gone, although the answer to it got lost', async () => {
  let stored = OLD_CHAT.messages;
  const { sent } = fakeService({
    'POST /message/streaming': HELLO,
    'GET /message/chat/5': () => stored,
    'DELETE /message/': () => {
      stored = [];
      // The messages are gone, but the reply says that the request failed. The page must look at
      // the chat before it gives up the edit, and then go on with the new question without
      // deleting again.
      return refuse(504);
    },
  });
  await visitChat(5);
  editQuestion(currentChat().key, questionAt(0));
  sendEdited(currentChat().key, 'Hey');
  await settle(3000);
  expect(texts()).toEqual(['Hey', 'Hello']);
  expect(sent('DELETE /message/')).toHaveLength(1);
});

test('an edit that is given up while it is being sent is not paid for, and its question stays', async () => {
  const { sent } = fakeService({
    'POST /message/streaming': HELLO,
    'GET /user/answers-count/v2': () => sleep(3000).then(() => ({})),
  });
  await visitChat(5);
  editQuestion(currentChat().key, questionAt(0));
  sendEdited(currentChat().key, 'Hey');
  await settle(1000);
  // Comes after one second, while the check before the edit still takes two more. When the check
  // succeeds, the edit has to notice that it was given up, or it would delete the answer and send
  // a question that nobody wants.
  cancelEdit(currentChat().key);
  await settle(10_000);
  expect([texts(), sent('POST /message/streaming')]).toEqual([['Hi', 'Hello'], []]);
  expect([isBusy(currentChat()), questionsUnderWay(currentChat().key)]).toEqual([false, []]);
});

// A photo from this page exists as a file and is uploaded again under `images`. One that the
// service holds is only named by its address under `imageUrls`. In both cases exactly one photo
// has to go along.
test.each([
  ['that was attached on this page', photo.url, (form?: FormData) => form?.getAll('images').length],
  ['that the service holds', 'https://files.example/photo.png', (form?: FormData) => form?.getAll('imageUrls').length],
])('an edited question takes the photo along %s', async (_, url, countPhotos) => {
  const { requests } = fakeService({ 'POST /file/recognize': { text: 'At sea' } });
  // The page must hold the file itself, because the message contains no more than its address.
  keepFile(photo.file);
  await visitChat(5);
  updateChat(currentChat().key, ({ messages }) => ({
    messages: messages.map((message, index) => (index === 0 ? { ...message, images: [url], imageUrl: url } : message)),
  }));
  editQuestion(currentChat().key, questionAt(0));
  sendEdited(currentChat().key, 'Where?');
  await settle(1000);
  expect(texts()).toEqual(['Where?', 'At sea']);
  expect(questionAt(0).images).toEqual([url]);
  const asked = requests.filter(({ call }) => call === 'POST /file/recognize');
  expect(asked.map(({ form }) => countPhotos(form))).toEqual([1]);
});

// The chat turns out to be gone when the question is sent. Everything that belonged to it moves
// into a new chat's composer: the open edit, the question, and what was being written.
test('what was asked in a chat that is gone begins the next one', async () => {
  const gone = () => refuse(404, { message: 'There is no such chat.' });
  fakeService({ 'POST /message/streaming': gone, 'GET /message/chat/5': gone });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  writeDraft(currentChat().key, 'And then');
  writeDraft('edit 7', 'Half an edit');
  // Says that the edit belongs to chat 5. The text in the draft store alone doesn't tell that.
  writeEntry({ windowId: windowId(), name: 'edit 7', savedAt: 1, draft: { text: 'Half an edit', editedIn: 5 } });
  await settle(1000);
  expect(currentChat().id).toBe(0);
  // The order is that of the conversation: first the edit of an older message, then the question
  // that has just failed, then the text that was still unsent.
  expect(draftStore.getState().texts[currentChat().key]).toBe('Half an edit\nMore\nAnd then');
});

test('an open edit outlasts what is sent beside it, and takes that along', async () => {
  const { sent } = fakeService({ 'POST /message/streaming': HELLO, 'GET /message/chat/5': OLD_CHAT.messages });
  await visitChat(5);
  editQuestion(currentChat().key, questionAt(0));
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  // Sending beside an open edit must neither close it nor mark the new messages. When the edit is
  // sent at last, everything below it goes, including the question and the answer that came in
  // between.
  expect(currentChat().messages.map(({ isEditing }) => Boolean(isEditing))).toEqual([true, false, false, false]);
  sendEdited(currentChat().key, 'Hey');
  await settle(1000);
  expect(texts()).toEqual(['Hey', 'Hello']);
  expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [1, 2] }]);
});

/**
 * A stored question and its answer with consecutive ids, so `pairOf(5, ...)` stands for the
 * messages 5 and 6.
 */
const pairOf = (id: number, question: string, answer: string) => [
  { id, type: 'user', text: question },
  { id: id + 1, type: 'assistant', text: answer },
];

// The history fails to load, so the page can't know that "Go on" was asked before as message 1. If
// its question was answered, the ids must be 5 and 6. If it was refused, nothing may be deleted,
// not even when a pair in the same words was stored after the old ones.
test.each([
  ['answered', HELLO, pairOf(5, 'Go on', 'Hello'), [5, 6]],
  ['refused', () => refuse(403, { message: 'No', type: 'NoAccessError' }), [], []],
  [
    'refused right after it',
    () => refuse(403, { message: 'No', type: 'NoAccessError' }),
    pairOf(5, 'Go on', 'Hello'),
    [],
  ],
])(
  'where no history could be loaded, deleting what was %s spares an earlier one like it',
  async (_, answer, stored, messageIds) => {
    const answers: Record<string, unknown> = {
      'POST /message/streaming': answer,
      'GET /message/chat/5': () => refuse(500),
      'GET /user': {},
      'DELETE /message/': {},
    };
    const { sent } = fakeService(answers);
    updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
    await visitChat(5);
    const { key } = currentChat();
    sendMessage(key, 'Go on');
    const asked = questionAt(0);
    // The history is put above the question once it loads, and the question may get its stored id
    // by then. It is therefore looked up by its own id each time, not by its place or through the
    // object from the beginning.
    const findAsked = () => currentChat().messages.find(({ id }) => id === asked.id);
    await settle(400);
    // Three exchanges at most: an old one in the same words, another one, and perhaps the one that
    // was asked here. The middle one shows that the first can't have been the question just sent.
    answers['GET /message/chat/5'] = [...pairOf(1, 'Go on', 'Hello'), ...pairOf(3, 'Why?', 'So'), ...stored];
    await settle(5000);
    pressDelete(key, asked);
    pressDelete(key, findAsked() ?? asked);
    await settle(1000);
    expect(findAsked()).toBeUndefined();
    expect(sent('DELETE /message/')).toEqual(messageIds.length > 0 ? [{ chatId: 5, messageIds }] : []);
  },
);

test.each([
  ['half an answer', () => stream(chunk('Hel'), new Error('gone')), [{ ...MORE, id: 5 }], ['More', `Hel${NOTICE}`]],
  ['a question that never arrived', () => new Promise(() => {}), [], ['More']],
])('where the history comes late, %s is not taken for an earlier one', async (_, answer, stored, expected) => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': answer,
    'GET /message/chat/5': () => refuse(500),
  };
  fakeService(answers);
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  sendMessage(key, 'More');
  await settle(400);
  // The trap lies in the old answers: both "Hello" and "Help" begin with "Hel", and the first
  // question reads "More" as well. The half answer and the lost question must still stand at the
  // end, on their own.
  answers['GET /message/chat/5'] = [...pairOf(1, 'More', 'Hello'), ...pairOf(3, 'Why?', 'Help'), ...stored];
  await settle(6000);
  await loadMessages(key);
  await settle(40_000);
  expect(texts()).toEqual(['More', 'Hello', 'Why?', 'Help', ...expected]);
});

test('where no history could be loaded, a lost question makes room for its edit at the service, too', async () => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => stream(new Error('gone')),
    'GET /message/chat/5': () => refuse(500),
  };
  const { sent } = fakeService(answers);
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  sendMessage(key, 'More');
  await settle(60_000);
  editQuestion(key, questionAt(0));
  await settle();
  // The page learns only now, while the edit is being sent, that message 3 is its lost question.
  // The edit has to look for it before it asks, or the old wording would stay at the service
  // beside the new one.
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), MORE];
  sendEdited(key, 'Even more');
  await settle(1000);
  expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [3] }]);
});

// The words are the same in both rows, so the photo has to decide. A stored question without a
// photo isn't the one that had one, which then returns with it. A stored one with a photo settles
// "b", and "a", which had none, returns without any.
test.each([
  ['about a photo comes back with it, though its words alone were answered', ['b'], undefined, 1],
  ['comes back alone, though one about a photo was answered', ['a', 'b'], [{ name: 'a.png', uploadUrl: '/a.png' }], 0],
])('a lost question %s', async (_, ids, files, photoCount) => {
  const [question, answer] = pairOf(3, 'Go on', 'So');
  fakeService({ 'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), { ...question, files }, answer] });
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  await loadMessages(key);
  const attached = { pictures: [keepFile(new File(['a'], 'a.png')).id], document: null };
  const left = ids.map((id) => ({ id, text: 'Go on', attached: id === 'b' ? attached : undefined }));
  returnQuestions(
    key,
    left.map((asked) => ({ ...asked, state: 'sent', after: 2, sentAt: 0 })),
  );
  await settle(60_000);
  // Four messages are the two old ones and the stored pair. A question that was wrongly kept in
  // the chat would make it five.
  expect([texts().length, draftStore.getState().texts[key]]).toEqual([4, 'Go on']);
  expect(readAttachments(key).pictures).toHaveLength(photoCount);
});

test('what an earlier version has kept unsent goes back, though the same was asked before', async () => {
  fakeService({ 'GET /message/chat/5': OLD_CHAT.messages });
  await visitChat(5);
  const { key } = currentChat();
  // The kept question has nothing but an id and a text: no state, no time, and no hint at the
  // message that stood above it. Message 1 has the same words but is an old one with an answer, so
  // the text must go into the composer and not be taken as settled.
  await giveBack(key, JSON.parse('{ "underWay": [{ "id": "a", "text": "Hi" }] }'));
  await settle(1000);
  expect([texts(), draftStore.getState().texts[key]]).toEqual([['Hi', 'Hello'], 'Hi']);
});

test('questions that another page has left stand where the service has them, also while one is being edited', async () => {
  const stored = [...(OLD_CHAT.messages ?? []), { ...MORE, text: 'One' }, { ...MORE, id: 4, text: 'Two' }];
  fakeService({ 'GET /message/chat/5': stored });
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  await loadMessages(key);
  editQuestion(key, questionAt(3));
  // Left in another order than the service has them. "One" and "Two" must take the places of the
  // messages 3 and 4, while "Three", which isn't stored, goes to the end.
  const left = ['Two', 'One', 'Three'].map((text) => ({ id: text, text, after: 2, sentAt: Date.now() }));
  returnQuestions(
    key,
    left.map((asked) => ({ ...asked, state: 'lost' })),
  );
  await settle(1000);
  expect(texts()).toEqual(['Hi', 'Hello', 'One', 'Two', 'Three']);
  // The message under edit takes on the id of the restored question. Its edit must survive that
  // change, together with its id at the service.
  expect(questionAt(3)).toMatchObject({ id: 'Two', messageId: 4, isEditing: true });
});

test('a question whose photos the browser has lost is not asked again where the service has answered it', async () => {
  const stored = [{ ...MORE, files: [PHOTO_FILE] }, WHOLE];
  fakeService({ 'GET /message/chat/5': [...(OLD_CHAT.messages ?? []), ...stored] });
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  await loadMessages(key);
  // The picture can't be found in the browser any more. The question must still count as one that
  // had a photo; otherwise the stored question with its file would not be recognised, and the user
  // would be asked to send it again.
  const attached = { pictures: ['lost'], document: null };
  returnQuestions(key, [{ id: 'a', state: 'sent', text: 'More', attached, after: 2, sentAt: Date.now() }]);
  await settle(1000);
  expect(texts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
  expect([isBusy(currentChat()), questionsUnderWay(key)]).toEqual([false, []]);
});

test('a lost question that was asked where no history could be loaded is not taken for an old one like it', async () => {
  fakeService({
    'GET /message/chat/5': [...pairOf(1, 'Go on', 'So'), ...pairOf(3, 'Why?', 'So'), ...pairOf(5, 'How?', 'So')],
  });
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  await loadMessages(key);
  // Has no `after`, so the place of the question is unknown. In `resumeRestoredQuestions` only the
  // last four messages count for one such question: `known.at(-5)` is message 2 here, which rules
  // out the old "Go on" with the id 1. The text goes back into the composer.
  returnQuestions(key, [{ id: 'a', state: 'sent', text: 'Go on', sentAt: 0 }]);
  await settle(1000);
  expect([texts().length, draftStore.getState().texts[key]]).toEqual([6, 'Go on']);
});

test('a lost question that is being put into other words stays with them', async () => {
  fakeService({ 'GET /message/chat/5': OLD_CHAT.messages });
  await visitChat(5);
  const { key } = currentChat();
  const lost = ['One', 'Two'].map((text) => ({ id: text, state: 'lost' as const, text, after: 0, sentAt: Date.now() }));
  returnQuestions(key, lost);
  await settle(1000);
  // An unsent edit is filed under the question's own id. If "One" went into the composer while it
  // is being reworded, the new words would belong to nothing. "Two" has no such draft and goes
  // back.
  writeDraft('edit One', 'Another');
  await settle(60_000);
  expect(texts()).toEqual(['Hi', 'Hello', 'One']);
  expect(draftStore.getState().texts).toMatchObject({ [key]: 'Two', 'edit One': 'Another' });
});

test('a question of an earlier page for which "Repeat" was pressed is asked again once its wait is over', async () => {
  const { sent } = fakeService({
    'GET /message/chat/5': OLD_CHAT.messages,
    'POST /file/recognize': { text: 'At sea' },
  });
  await visitChat(5);
  const { key } = currentChat();
  const attached = { pictures: ['https://files.example/photo.png'], document: null };
  const left = {
    id: 'a',
    state: 'sent',
    text: 'Where?',
    attached,
    after: 2,
    sentAt: Date.now(),
    kind: 'quick',
  } as const;
  returnQuestions(key, [left]);
  // Pressed 20 seconds before the wait is over. The press is remembered, the question is sent when
  // the time is up without another press, and for that reason it must not go into the composer.
  await settle(LONGEST_MS - 20_000);
  repeatQuestion(key);
  await settle(40_000);
  expect([texts().slice(2), drafts()]).toEqual([['Where?', 'At sea'], []]);
  expect(sent('POST /file/recognize')).toHaveLength(1);
});

test('a question that an earlier page has left stays away once it is deleted, also in the middle of a look', async () => {
  let stored = [...(OLD_CHAT.messages ?? []), MORE];
  // Each look takes ten seconds, so one may be under way when the question is deleted. Finding the
  // question missing at the end of it must not be taken for a loss, which would put the deleted
  // text into the composer.
  fakeService({
    'GET /message/chat/5': () => sleep(10_000).then(() => stored),
    'DELETE /message/': () => {
      stored = OLD_CHAT.messages ?? [];
      return {};
    },
  });
  await visitChat(5);
  const { key } = currentChat();
  returnQuestions(key, [{ id: 'a', state: 'sent', text: 'More', after: 2, sentAt: Date.now() }]);
  await settle(80_000);
  pressDelete(key, questionAt(2));
  pressDelete(key, questionAt(2));
  await settle(20_000);
  expect([texts(), drafts()]).toEqual([['Hi', 'Hello'], []]);
});

test('of several questions that a page has left, those that the service lacks go back in their order', async () => {
  const { sent } = fakeService({ 'GET /message/chat/5': OLD_CHAT.messages });
  await visitChat(5);
  const { key } = currentChat();
  const left = [
    { id: 'a', state: 'lost' as const, text: 'One', after: 0 },
    { id: 'b', state: 'sent' as const, text: 'Two', after: 0 },
    { id: 'c', state: 'preparing' as const, text: 'Three' },
  ];
  // Three questions in three different states, one of which was not even sent. Nothing is stored
  // of any of them, so all go back. Each is put above the text that is there already, so the last
  // must go first to give "One", "Two", "Three".
  await giveBack(key, { underWay: left });
  await settle(60_000);
  expect(draftStore.getState().texts[key]).toBe('One\nTwo\nThree');
  expect(texts()).toEqual(['Hi', 'Hello']);
  expect(questionsUnderWay(key)).toEqual([]);
  // A page that comes back sends nothing on its own. Whether a question is asked again is left to
  // the user.
  expect(sent('POST /message/streaming')).toEqual([]);
});

// The time allowed depends on what was asked and of which model. The age of the question when the
// page opens is counted towards it, so that a reload doesn't start the wait anew.
test.each([
  { what: 'a text', model: 'gpt-5', hasPhoto: false, waitMs: 10_000 },
  { what: 'a photo', model: 'gpt-5', hasPhoto: true, waitMs: LONGEST_MS },
  { what: 'a photo for a slow model', model: 'o3-pro', hasPhoto: true, waitMs: 4 * LONGEST_MS },
])('the wait for $what that never arrived counts from when it left', async ({ model, hasPhoto, waitMs }) => {
  const { sent } = fakeService({ 'GET /message/chat/5': OLD_CHAT.messages });
  await visitChat(5);
  const { key } = currentChat();
  const pictures = hasPhoto ? ['https://files.example/photo.png'] : [];
  const kind = model === 'gpt-5' ? 'quick' : 'slow';
  // Leaves a question as if it had been sent `ageMs` ago on an earlier page.
  const leave = (text: string, ageMs: number) =>
    returnQuestions(key, [
      {
        id: text,
        state: 'sent',
        text,
        attached: { pictures, document: null },
        after: 0,
        sentAt: Date.now() - ageMs,
        kind,
      },
    ]);

  leave('Of yesterday', 24 * 60 * 60 * 1000);
  await settle();
  expect([drafts(), texts(), isBusy(currentChat())]).toEqual([['Of yesterday'], ['Hi', 'Hello'], false]);
  expect(readAttachments(key).pictures).toMatchObject(pictures.map((url) => ({ url })));
  // A day is longer than any of the waits, so one look is enough to decide. It can't be left out,
  // since the question might have been answered in the meantime.
  expect(sent('GET /message/chat/5')).toHaveLength(1);

  leave('Of just now', 5000);
  // The question is 5,000 ms old already, so this ends one millisecond before its time is up. For
  // a text: 5,000 + 4,999 = 9,999 of 10,000 ms. It must still be open here and be decided by the
  // next millisecond.
  await settle(waitMs - 5001);
  // With a wait of more than a minute the user has been told meanwhile that no answer has come.
  // The question then stays in the chat as "refused". After a shorter wait nothing was said, and
  // it goes back into the composer, above the text that lies there.
  const isTold = waitMs > 60_000;
  expect(questionsUnderWay(key)).toMatchObject([{ state: isTold ? 'lost' : 'sent' }]);
  await settle(1);
  // Whoever has been told that it takes long finds it where he can repeat it.
  expect(drafts()).toEqual([isTold ? 'Of yesterday' : 'Of just now\nOf yesterday']);
  expect(texts().slice(2)).toEqual(isTold ? ['Of just now'] : []);
  expect(questionsUnderWay(key)).toMatchObject(isTold ? [{ text: 'Of just now', state: 'refused' }] : []);
});

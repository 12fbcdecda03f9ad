// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { keepFile } from '~/attachments/keptFiles';
import { sleep } from '~/foundation/format/sleep';
import { errorTypeOf } from '~/foundation/http/httpError';
import { errorResponse, fakeService, streamResponse } from '~/foundation/http/testing/fakeService';
import { userStore } from '~/foundation/shell/user';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { editDraftKeyOf, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { modelsStore } from '~/models/modelsStore';
import { keyOfChat } from '../chatKeys';
import { isBusy, updateChat } from '../chatStore';
import { cancelEdit, editQuestion, sendEdited } from '../conversation/editQuestion';
import { repeatQuestion } from '../conversation/repeatQuestion';
import { sendMessage } from '../conversation/sendMessage';
import { initializeChats } from '../list/receiveChats';
import { currentChat } from '../openedChat';
import { MAX_CHECK_MS } from '../questions/questionStates';
import { questionsUnderWay } from '../questions/questionsUnderWay';
import {
  chunk,
  DELAYS_IN_SECONDS,
  END_OF_ANSWER,
  NEXT_ANSWER,
  NEXT_QUESTION,
  OLD_CHAT,
  openPageWithOldChat,
  openStream,
  photo,
  streamHello,
} from '../testing/oldChatFixture';
import { closePage, questionAt, settle, shownTexts, unsentTexts, visitChat } from '../testing/pageFixture';

/**
 * Stands in for the kinds of models that the test below doesn't use, because `lists` needs an
 * entry for each kind.
 */
const NO_MODELS = { actual: [], all: [] };

beforeEach(openPageWithOldChat);
// The stores outlive a single test. One test below fills `lists` with a model and its plans, and
// without this reset the later tests would be checked against them too.
afterEach(() => {
  closePage();
  modelsStore.setState({ lists: undefined });
});

test('an edited question replaces the old one and all messages after it, unless the service refuses', async () => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': streamHello,
    'DELETE /message/': () => errorResponse(500),
  };
  const { sent } = fakeService(answers);
  await visitChat(5);
  editQuestion(currentChat().key, questionAt(0));
  // A blank edit must do nothing. The deletions counted below prove it: there are two, one for
  // each time "Hey" is sent, and none for this call.
  sendEdited(currentChat().key, ' ');
  sendEdited(currentChat().key, 'Hey');
  // The service may have deleted the messages in spite of the error, so the client loads the chat's messages again.
  await settle(2000);
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  // The old messages are deleted before the new question is sent. So when the deletion fails, no
  // question has been sent, and the edit stays open for another try.
  expect(questionAt(0).isEditing).toBe(true);
  expect(sent('POST /message/streaming')).toEqual([]);

  answers['DELETE /message/'] = {};
  sendEdited(currentChat().key, 'Hey');
  await settle(1000);
  // Editing the first question deletes it together with the answer after it, hence the ids 1 and
  // 2. The second entry is the retry, which asks for the same ids because the first attempt
  // deleted nothing.
  expect(sent('DELETE /message/')).toEqual([
    { chatId: 5, messageIds: [1, 2] },
    { chatId: 5, messageIds: [1, 2] },
  ]);
  expect(shownTexts()).toEqual(['Hey', 'Hello']);
  // The chat keeps this title, because the user has chosen it.
  expect(currentChat().title).toBe('Old');

  // This chat is named after its only question.
  updateChat(currentChat().key, { title: 'Hey' });
  // Now the deletion succeeds but the new question fails. The edited text must stay in the chat as
  // a question that can be repeated, and not return to the composer. The title still equals the
  // old question, so it changes along with it from "Hey" to "Good day".
  answers['POST /message/streaming'] = () => errorResponse(503);
  answers['GET /message/chat/5'] = [];
  editQuestion(currentChat().key, questionAt(0));
  sendEdited(currentChat().key, 'Good day');
  await settle(10_000);
  expect([shownTexts(), unsentTexts(), currentChat().title]).toEqual([['Good day'], [], 'Good day']);

  answers['POST /message/streaming'] = streamHello;
  // "Repeat" sends the text of the failed question, not the text in the composer. This draft must
  // therefore still be unsent after the answer has come.
  writeDraft(currentChat().key, 'A next thought');
  repeatQuestion(currentChat().key);
  await settle(1000);
  expect([shownTexts(), unsentTexts()]).toEqual([['Good day', 'Hello'], ['A next thought']]);
});

test('an edited question is sent even if its chat has no title', async () => {
  fakeService({ 'POST /message/streaming': streamHello });
  // A title of null can't be compared with the old question like a text. The edit must cope with
  // that, and the chat is then named after the new question.
  initializeChats({ chats: [{ ...OLD_CHAT, title: null }], folders: [] });
  await visitChat(5);
  editQuestion(currentChat().key, questionAt(0));
  sendEdited(currentChat().key, 'Hey');
  await settle(1000);
  expect([shownTexts(), currentChat().title]).toEqual([['Hey', 'Hello'], 'Hey']);
});

/**
 * Builds the service's response about the remaining requests: first those of the plan, then those
 * bought in addition.
 */
const left = (leftAnswersCount: number, extraRequestsCount = 0) => ({
  'GET /user/answers-count/v2': { leftAnswersCount, extraRequestsCount },
});

// A row holds the expected error type, the responses that differ from the normal case, and
// sometimes a longer text. With 9 and 9 requests there are 18 in total, but neither part is enough
// alone, and the two are not added up. The text of 2501 characters is just one over the limit of
// 2500. An outage has no error type, so that row expects `undefined`.
test.each<[string, string | undefined, Record<string, unknown>, string?]>([
  ['no requests are left', 'SubscriptionNotLeftAnswerCountError', left(0)],
  ['too few requests are left', 'SubscriptionNotLeftAnswerCountError', left(9)],
  ['only the plan and the bought requests together are enough', 'SubscriptionNotLeftAnswerCountError', left(9, 9)],
  ['too few requests are left for a long text', 'SubscriptionNotLeftAnswerCountError', left(19), 'x'.repeat(6001)],
  [
    'the text is longer than the plan allows',
    'MaximumLengthMessageError',
    { 'GET /user': { maxMessageContextLengthBySubscription: 2500 } },
    'x'.repeat(2501),
  ],
  ['the plan no longer includes the model', 'CanNotChangeGPTModel', { 'GET /user': { subscription: undefined } }],
  ['the service is down', undefined, { 'GET /user/answers-count/v2': () => errorResponse(503) }],
])('an edit deletes nothing when %s', async (_, type, answers, text = 'Hey') => {
  const plans = { free: false, standard: true, premium: true, zezir: true, business: true };
  const list = { actual: [], all: [{ model: 'gpt-5', title: 'GPT', developerCompany: 'A', intelligence: 1, plans }] };
  modelsStore.setState({
    lists: { chat: list, image: NO_MODELS, video: NO_MODELS, assistant: NO_MODELS, realtime: NO_MODELS },
  });
  const user = { ...userStore.getState().user, subscription: { type: 'standard' } };
  // `GET /user` comes after `...answers` so that a row's user fields are merged into the full user
  // instead of replacing it. The row with `subscription: undefined` thus removes only the
  // subscription, and rows without this entry spread `undefined`, which adds nothing.
  const { sent } = fakeService({
    'POST /message/context/calculate': { requestLengthCoefficient: 3, decreasedRequestCount: 30 },
    ...answers,
    'GET /user': { ...user, ...(answers['GET /user'] as object) },
  });
  await visitChat(5);
  editQuestion(currentChat().key, questionAt(0));
  sendEdited(currentChat().key, text);
  await settle(1000);
  // Deleted messages don't come back, so an edit has to pass every check before the first
  // deletion. A refusal leaves the messages and the open edit as they were, and shows a single
  // toast.
  expect(sent('DELETE /message/')).toEqual([]);
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  expect(questionAt(0).isEditing).toBe(true);
  expect(toastStore.getState().shown).toHaveLength(1);
  expect(errorTypeOf(currentChat().send.error)).toBe(type);
});

test.each(['/user/answers-count/v2', '/message/chat/5'])(
  'an edit returns to the user when GET %s hangs',
  async (path) => {
    const answers: Record<string, unknown> = { 'POST /message/streaming': streamHello };
    const { sent } = fakeService(answers);
    await visitChat(5);
    // The request hangs only from here on, so the chat has been opened normally before. The
    // promise never settles, so the edit has to end by its own time limit.
    answers[`GET ${path}`] = () => new Promise(() => {});
    sendMessage(currentChat().key, 'And?');
    await settle(5000);
    editQuestion(currentChat().key, questionAt(2));
    sendEdited(currentChat().key, 'And you?');
    // After this time the edit gives up. Nothing was deleted, the new text is back in the draft of
    // question 2, and the chat is free for another try.
    await settle(MAX_CHECK_MS);
    expect(sent('DELETE /message/')).toEqual([]);
    expect(toastStore.getState().shown).toHaveLength(1);
    expect(readDraft(editDraftKeyOf(questionAt(2)))).toBe('And you?');
    expect(isBusy(currentChat())).toBe(false);
  },
);

test.each([
  ['its question', 2],
  ['an earlier question', 0],
])('an answer that begins while %s is being edited is not requested again when the edit fails', async (_, place) => {
  const { answer, write, end } = openStream();
  // The edit first asks for the remaining requests, and this fails after three seconds. That
  // leaves a gap in which the old question's answer can begin while the edit is under way.
  const { sent } = fakeService({
    'POST /message/streaming': answer,
    'GET /message/chat/5': OLD_CHAT.messages,
    'GET /user/answers-count/v2': () => sleep(3000).then(() => errorResponse(503)),
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  await settle(70_000);
  editQuestion(currentChat().key, questionAt(place));
  sendEdited(currentChat().key, 'Even more');
  await settle(1000);
  // The first piece arrives one second into the edit, about two seconds before the edit fails. The
  // stream has to stay connected to its question meanwhile, or "Hel" would be lost.
  write(chunk('Hel'));
  await settle(5000);
  // The edit has failed by now, but half of the answer is here and the stream is still open.
  // Pressing "Repeat" must not send the question again. The rest, "lo", then completes the same
  // answer.
  repeatQuestion(currentChat().key);
  await settle(1000);
  write(chunk('lo'));
  write(END_OF_ANSWER);
  end();
  await settle(1000);
  expect([shownTexts().at(-1), sent('POST /message/streaming').length]).toEqual(['Hello', 1]);
});

test.each([
  ['POST /message/streaming', streamHello, 'gpt-4o'],
  ['POST /message', { answer: 'Hello there' }, 'o3-pro'],
])(
  'a complete answer that arrives while its question is being edited is shown when the edit fails: %s',
  async (request, answer, model) => {
    const stored = [...(OLD_CHAT.messages ?? [])];
    // Counted from the sending, the edit begins after 70 seconds, the complete answer arrives
    // after 75, and the edit fails after 85. So the answer comes while the edit still holds the
    // question, and must be shown once the edit has failed.
    const { sent } = fakeService({
      [request]: () => sleep(75_000).then(() => (typeof answer === 'function' ? answer() : answer)),
      'GET /message/chat/5': () => [...stored],
      'GET /user/answers-count/v2': () => sleep(15_000).then(() => errorResponse(503)),
    });
    // The model decides which request is used: "o3-pro" sends `POST /message` and gets the answer
    // in one piece, while "gpt-4o" streams it.
    initializeChats({ chats: [{ ...OLD_CHAT, model }], folders: [] });
    await visitChat(5);
    sendMessage(currentChat().key, 'More');
    await settle(70_000);
    editQuestion(currentChat().key, questionAt(2));
    sendEdited(currentChat().key, 'Even more');
    await settle(6000);
    // The service lists the answer only after its response has been sent, so a load shortly before
    // this finds neither the question nor the answer.
    stored.push(...([NEXT_QUESTION, NEXT_ANSWER] as typeof stored));
    await settle(20_000);
    repeatQuestion(currentChat().key);
    await settle(20_000);
    expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
    expect([isBusy(currentChat()), sent(request).length]).toEqual([false, 1]);
  },
);

test('a question can be repeated if first its job and then its edit has failed', async () => {
  const answers: Record<string, unknown> = {
    'POST /message': { jobId: 1 },
    'GET /jobs/1': { status: 'running' },
    'GET /message/chat/5': () => sleep(3000).then(() => OLD_CHAT.messages),
    'GET /user/answers-count/v2': () => sleep(5000).then(() => errorResponse(503)),
  };
  const { sent } = fakeService(answers);
  initializeChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
  await visitChat(5);
  const { key } = currentChat();
  sendMessage(key, 'More');
  await settle(7000);
  vi.stubGlobal('navigator', { onLine: false });
  await settle(1000);
  vi.stubGlobal('navigator', { onLine: true });
  // From now on the job is known to have failed, so no answer can come from it any more.
  answers['GET /jobs/1'] = { status: 'error', data: { message: 'No' } };
  // The client learns that the job has failed. It waits a moment before it checks whether the service has stored the
  // question. The user edits the question during this wait.
  await settle(3000);
  editQuestion(key, questionAt(2));
  sendEdited(key, 'Even more');
  await settle(10_000);
  // The chat shows the error of the job, "No", and not the 503 that ended the edit. The failed
  // edit gives the question back its earlier state.
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, error: { payload: { message: 'No' } } });
  repeatQuestion(key);
  await settle(10_000);
  // Two requests are right here, unlike in the tests above. The job has failed for good, so
  // "Repeat" has to start a new one.
  expect(sent('POST /message')).toHaveLength(2);
});

// The client checks for an answer at intervals, and an edit can begin at any point between or
// during these checks. The delays shift the beginning of the edit through these points.
test.each(DELAYS_IN_SECONDS)(
  'a question without an answer can be repeated after its edit has failed. Edited after %i more seconds',
  async (second) => {
    const stored = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION];
    fakeService({
      'POST /message/streaming': () => streamResponse(new Error('gone')),
      'GET /message/chat/5': () => sleep(1500).then(() => [...stored]),
      'DELETE /message/': () => sleep(10_000).then(() => errorResponse(500, { message: 'No' })),
    });
    await visitChat(5);
    await settle(2000);
    sendMessage(currentChat().key, 'More');
    await settle(60_000 + second * 1000);
    // The answer is stored just before the edit begins. Every streaming request in this test
    // breaks, so "Hello there" can reach the page only through the stored messages.
    stored.push(NEXT_ANSWER as (typeof stored)[number]);
    editQuestion(currentChat().key, questionAt(2));
    sendEdited(currentChat().key, 'Even more');
    // The deletion takes ten seconds before it fails. This wait outlasts it, so the edit is over
    // when "Repeat" is pressed.
    await settle(20_000);
    repeatQuestion(currentChat().key);
    await settle(10_000);
    expect(shownTexts()).toEqual(['Hi', 'Hello', 'More', 'Hello there']);
    expect(isBusy(currentChat())).toBe(false);
  },
);

test.each(DELAYS_IN_SECONDS)(
  'a question to a slow model can be repeated after its edit has failed. Edited after %i more seconds',
  async (second) => {
    const service = { isDown: true };
    // Returns a handler that looks at `isDown` at each request, so one assignment brings back both
    // the job and the remaining requests. While the service is down, a response takes 1.5 seconds,
    // so an edit can also begin while a request is open.
    const serve = (answer: unknown) => () => (service.isDown ? sleep(1500).then(() => errorResponse(503)) : answer);
    fakeService({
      'POST /message': { jobId: 1 },
      'GET /jobs/1': serve({ status: 'completed', data: { answer: 'Deep' } }),
      'GET /user/answers-count/v2': serve({}),
      'GET /message/chat/5': OLD_CHAT.messages,
    });
    initializeChats({ chats: [{ ...OLD_CHAT, model: 'o3-pro' }], folders: [] });
    await visitChat(5);
    sendMessage(currentChat().key, 'Think');
    await settle(60_000 + second * 1000);
    editQuestion(currentChat().key, questionAt(2));
    sendEdited(currentChat().key, 'Think hard');
    await settle(10_000);
    service.isDown = false;
    // The stored messages never contain the answer here. "Deep" can only come from the state of
    // job 1, which the client must still be able to ask for after the failed edit.
    repeatQuestion(currentChat().key);
    await settle(10_000);
    expect(shownTexts()).toEqual(['Hi', 'Hello', 'Think', 'Deep']);
    expect(isBusy(currentChat())).toBe(false);
  },
);

test('an edit continues if the old messages are deleted and only the response is lost', async () => {
  let stored = OLD_CHAT.messages;
  const { sent } = fakeService({
    'POST /message/streaming': streamHello,
    'GET /message/chat/5': () => stored,
    'DELETE /message/': () => {
      // The messages are gone before the error is returned. The client can find this out only by
      // loading the messages again, and must then go on with the edit instead of reporting a
      // failure.
      stored = [];
      return errorResponse(504);
    },
  });
  await visitChat(5);
  editQuestion(currentChat().key, questionAt(0));
  sendEdited(currentChat().key, 'Hey');
  await settle(3000);
  expect(shownTexts()).toEqual(['Hey', 'Hello']);
  // The deletion isn't requested a second time, because the loaded messages already show that
  // nothing is left to delete.
  expect(sent('DELETE /message/')).toHaveLength(1);
});

test('an edit that is cancelled while it is being sent costs nothing and changes nothing', async () => {
  const { sent } = fakeService({
    'POST /message/streaming': streamHello,
    'GET /user/answers-count/v2': () => sleep(3000).then(() => ({})),
  });
  await visitChat(5);
  editQuestion(currentChat().key, questionAt(0));
  sendEdited(currentChat().key, 'Hey');
  await settle(1000);
  // The check of the remaining requests takes three seconds, and the edit is cancelled after one.
  // When the response comes, the edit must notice this and neither delete nor send anything.
  cancelEdit(currentChat().key);
  await settle(10_000);
  expect([shownTexts(), sent('POST /message/streaming')]).toEqual([['Hi', 'Hello'], []]);
  // No question may be left under way either, or the client would go on looking for an answer to a
  // question that was never sent.
  expect([isBusy(currentChat()), questionsUnderWay(currentChat().key)]).toEqual([false, []]);
});

// A photo attached on this page is sent as a file in `images`, while a stored one is sent as its
// address in `imageUrls`. Each row counts the entries in its own field.
test.each([
  ['that was attached on this page', photo.url, (form?: FormData) => form?.getAll('images').length],
  [
    'that is stored on the service',
    'https://files.example/photo.png',
    (form?: FormData) => form?.getAll('imageUrls').length,
  ],
])('an edited question keeps the photo %s', async (_, url, countPhotos) => {
  const { requests } = fakeService({ 'POST /file/recognize': { text: 'At sea' } });
  // The first row needs the file itself, because the edit sends the photo's content again and the
  // message holds only its address.
  keepFile(photo.file);
  await visitChat(5);
  updateChat(currentChat().key, ({ messages }) => ({
    messages: messages.map((message, index) => (index === 0 ? { ...message, images: [url], imageUrl: url } : message)),
  }));
  editQuestion(currentChat().key, questionAt(0));
  sendEdited(currentChat().key, 'Where?');
  await settle(1000);
  expect(shownTexts()).toEqual(['Where?', 'At sea']);
  expect(questionAt(0).images).toEqual([url]);
  const asked = requests.filter(({ call }) => call === 'POST /file/recognize');
  // The list has one entry for each request, and its value is the number of photos. So `[1]` means
  // one request with one photo, neither dropped nor sent twice.
  expect(asked.map(({ form }) => countPhotos(form))).toEqual([1]);
});

test('an edit stays open while another question is sent, and then also replaces that question', async () => {
  const { sent } = fakeService({
    'POST /message/streaming': streamHello,
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  await visitChat(5);
  editQuestion(currentChat().key, questionAt(0));
  sendMessage(currentChat().key, 'More');
  await settle(1000);
  // Sending another question adds two messages, and the edit of the first one stays open beside
  // them.
  expect(currentChat().messages.map(({ isEditing }) => Boolean(isEditing))).toEqual([true, false, false, false]);
  sendEdited(currentChat().key, 'Hey');
  await settle(1000);
  expect(shownTexts()).toEqual(['Hey', 'Hello']);
  // The page drops all four messages, but the service's list here ends with message 2. So only 1
  // and 2 are named in the deletion.
  expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [1, 2] }]);
});

test('if the messages could not be loaded, an edit still deletes its old version on the service', async () => {
  const answers: Record<string, unknown> = {
    'POST /message/streaming': () => streamResponse(new Error('gone')),
    'GET /message/chat/5': () => errorResponse(500),
  };
  const { sent } = fakeService(answers);
  // The chat is set back to a state without messages, and loading them fails. The new question is
  // therefore the first message on the page, although it is the third on the service.
  updateChat(keyOfChat(5), { messages: [], hasLoadedMessages: false });
  await visitChat(5);
  const { key } = currentChat();
  sendMessage(key, 'More');
  await settle(60_000);
  editQuestion(key, questionAt(0));
  await settle();
  // Only now can the client learn that its question has the id 3. The edit has to load the
  // messages before it deletes, or the old version would stay on the service.
  answers['GET /message/chat/5'] = [...(OLD_CHAT.messages ?? []), NEXT_QUESTION];
  sendEdited(key, 'Even more');
  await settle(1000);
  // Only the question's old version is deleted. "Hi" and "Hello" come before it and must stay,
  // even though the page didn't show them when the edit began.
  expect(sent('DELETE /message/')).toEqual([{ chatId: 5, messageIds: [3] }]);
});

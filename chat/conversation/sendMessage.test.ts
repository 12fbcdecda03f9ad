// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readAttachments, setAttachmentsIfNone } from '~/attachments/attachments';
import { errorResponse, fakeService, type SentRequest } from '~/foundation/http/testing/fakeService';
import { browserTabId } from '~/foundation/shell/browserTabs';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { clearComposer, draftStore, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { deletePrompt, promptStore } from '~/prompts/promptStore';
import { changeModel } from '../changes/chatChanges';
import { readChatAddress } from '../chatAddress';
import { keyOfChat } from '../chatKeys';
import { chatWithId } from '../chatStore';
import type { ChatTab } from '../chatTab';
import { writeEntry } from '../drafts/draftEntries';
import { initializeChats } from '../list/receiveChats';
import { currentChat, newChatOf } from '../openedChat';
import { questionsUnderWay } from '../questions/questionsUnderWay';
import { answerLinkQuestion } from '../sending/linkQuestion';
import { createHandOver } from '../sending/mediaRequest';
import { OLD_CHAT, openPageWithOldChat, streamHello } from '../testing/oldChatFixture';
import { closePage, questionAt, settle, shownTexts, unsentTexts, visitChat } from '../testing/pageFixture';
import { editQuestion } from './editQuestion';
import { repeatQuestion } from './repeatQuestion';
import { sendMessage, sendWithoutComposer } from './sendMessage';

// Drives the sending of messages through a fake service and then checks what the chat, the
// composer, the address and the stored questions contain. Each test starts on a page with chat 5,
// which already holds "Hi" and "Hello", and the page is closed afterwards. A test first sets the
// replies of the service, then sends without awaiting the promise, and lets time pass with
// `settle`. The promise would resolve only after the complete answer or a failure, but several
// tests must look at the state in between, or change it. `currentChat()` is read again after each
// step, because sending can replace the open chat.
beforeEach(openPageWithOldChat);
afterEach(closePage);

/**
 * The reply to the creation of a chat. From then on the chat has the id 9, so tests look for it
 * under this id.
 */
const CREATED = { 'POST /message/context': { id: 9, category: 'coding' } };

test('the first message creates a chat, and the answer grows in it', async () => {
  const { sent } = fakeService({ ...CREATED, 'POST /message/streaming': streamHello });
  // The key is taken before the chat exists on the service. Comparing it later shows that creation
  // changes the id to 9, but keeps the key, by which the rest of the page finds the chat.
  const { key } = currentChat();
  sendMessage(currentChat().key, 'Hi there');
  // Checked before any time passes: the question must be on screen at once, not only when the
  // service has replied.
  expect(shownTexts()).toEqual(['Hi there']);
  await settle(1000);

  expect(window.location.search).toBe('?chat_id=9');
  expect(currentChat()).toMatchObject({ id: 9, key, title: 'Hi there', category: 'coding' });
  expect(shownTexts()).toEqual(['Hi there', 'Hello']);
  expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, isStreamRunning: false, error: null });
  // The id 9 in this request proves that the client waits for the creation of the chat before it
  // asks for an answer.
  expect(sent('POST /message/streaming')).toEqual([{ text: 'Hi there', chatId: 9, linksToParse: [], from: 1 }]);
  // The chat that was new has become chat 9, so outside of folders there must be another new chat,
  // still empty.
  expect(newChatOf(0)?.messages).toEqual([]);
});

test('a new chat stays in its folder, and a user who has opened another chat stays there', async () => {
  const { sent } = fakeService({ ...CREATED, 'POST /message/streaming': streamHello });
  await visitChat(0, 3);
  sendMessage(currentChat().key, 'Hi');
  // The user leaves before the service has replied. The reply must then update chat 9 in the
  // background and mark it as unread, instead of opening it.
  await visitChat(5);
  await settle(1000);

  expect(sent('POST /message/context')).toEqual([{ title: 'Hi', chatModel: 'o3', folderId: 3 }]);
  expect(currentChat().id).toBe(5);
  expect(chatWithId(9)).toMatchObject({ folderId: 3, hasUnreadMessage: true });
});

test('a question for a folder that was deleted on another device returns to the composer of the new chat outside of folders', async () => {
  fakeService({ 'POST /message/context': () => errorResponse(404, { message: 'There is no such folder.' }) });
  await visitChat(0, 3);
  sendMessage(currentChat().key, 'A long letter');
  await settle(1000);
  expect(currentChat()).toMatchObject({ folderId: 0, messages: [] });
  expect(readDraft(currentChat().key)).toBe('A long letter');
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual(['There is no such folder.']);
  // The client doesn't remove the folder, because the status 404 may have come from a server between the client and the
  // service.
  expect(newChatOf(3).folderId).toBe(3);
});

test.each([
  ['on this page', true],
  ['on another device', false],
])('after the prompt of a folder was deleted %s, the user can ask questions in the folder', async (_, isHere) => {
  const promt = { id: 4, text: 'Answer in verse' };
  // Refuses a chat only if the request names the prompt. So a chat with the id 9 can only come
  // from a request without `promtId`.
  const create = ({ body }: SentRequest) =>
    body.promtId ? errorResponse(404, { message: 'No such prompt' }) : { id: 9 };
  fakeService({
    'POST /message/context': create,
    'GET /promt': { promts: [] },
    'POST /message/streaming': streamHello,
  });
  initializeChats({ chats: [], folders: [{ id: 3, name: 'Work', promtId: promt.id, promt }] });
  promptStore.setState({ prompts: [promt] });
  await visitChat(0, 3);
  if (isHere) await deletePrompt(promt.id);
  sendMessage(currentChat().key, 'Hi');
  await settle(1000);
  // After a deletion on another device, the client still knows the prompt, so the first request
  // names it and fails. The text returns to the composer and the folder stays open. The second
  // attempt succeeds only if the client has dropped the prompt after that failure.
  if (!isHere) {
    expect([currentChat().folderId, readDraft(currentChat().key)]).toEqual([3, 'Hi']);
    // `sendMessage` gets its text as an argument and doesn't empty the draft, so the returned "Hi"
    // has to be cleared here, as if the user had sent it from the composer.
    clearComposer(currentChat().key);
    sendMessage(currentChat().key, 'Hi');
    await settle(1000);
  }
  expect([currentChat(), shownTexts()]).toMatchObject([{ id: 9, folderId: 3 }, ['Hi', 'Hello']]);
  expect(newChatOf(3).promptId).toBeNull();
});

test('a refused question and an unsent text are still there when the user comes back to the chats', async () => {
  const answers: Record<string, unknown> = { ...CREATED, 'POST /message/streaming': streamHello };
  fakeService(answers);
  sendMessage(currentChat().key, 'Hi');
  await settle(1000);
  const { key } = currentChat();
  // Changes the table that the fake service already uses, so the first question is answered and
  // the next one is refused.
  answers['POST /message/streaming'] = () => errorResponse(403, { message: 'Buy a plan' });
  await visitChat(5);
  sendMessage(currentChat().key, 'A long thought');
  await settle(1000);

  // Receives the chat list again, as when the user comes back. The refused question exists only on
  // this page, so it would be lost if the list simply replaced the loaded chats. Chat 9 must also
  // keep its key.
  initializeChats({ chats: [OLD_CHAT, { id: 9, title: 'Hi', model: 'gpt-5' }], folders: [] });
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'A long thought']);
  expect(currentChat().send).toMatchObject({ question: { text: 'A long thought' }, error: { statusCode: 403 } });
  expect(chatWithId(9)?.key).toBe(key);
});

test.each([
  ['shown in a toast', 503, { error: null }, 1],
  ['shown in the chat, with the possible actions', 401, { error: { statusCode: 401 } }, 0],
])(
  'if a chat can not be created, text and files return to the composer, without a "Repeat", and the reason is %s',
  async (_, status, shown, toasts) => {
    fakeService({ 'POST /message/context': () => errorResponse(status) });
    const document = { fileId: '1', text: 'Words', textId: 'words', name: 'a', format: 'TXT' };
    setAttachmentsIfNone(currentChat().key, { document });
    sendMessage(currentChat().key, 'Read this');
    // The service may have created the chat although the response was lost, so the client looks for the chat first.
    await settle(5000);
    expect(shownTexts()).toEqual([]);
    expect(unsentTexts()).toEqual(['Read this']);
    expect(readAttachments(currentChat().key).document).toEqual(document);
    expect(toastStore.getState().shown).toHaveLength(toasts);
    // Without a stored `question` there is nothing to repeat. The text is back in the composer, so
    // a "Repeat" would offer it twice.
    expect(currentChat().send).toMatchObject({ isAwaitingAnswer: false, question: null, ...shown });
  },
);

test('while an answer is awaited, a second message returns to the composer', async () => {
  // This promise never resolves, so the chat goes on awaiting its answer for the rest of the test.
  const { sent } = fakeService({ 'POST /message/streaming': () => new Promise(() => {}) });
  await visitChat(5);
  sendMessage(currentChat().key, 'One');
  await settle();
  sendMessage(currentChat().key, 'Two');
  await settle();
  expect(sent('POST /message/streaming')).toHaveLength(1);
  expect(unsentTexts()).toEqual(['Two']);
  // Only the first question counts as sent. The exact comparison of the time works because no
  // `settle` above is given a time to pass.
  expect(questionsUnderWay(currentChat().key)).toMatchObject([{ text: 'One', sentAt: Date.now() }]);
});

test.each([
  ['yes', true, ['https://a.com', 'https://b.ru']],
  ['no', false, []],
  ['no choice within 30 seconds', undefined, []],
])('the service reads the links of a message only if the user agrees: %s', async (_, consent, linksToParse) => {
  const { sent } = fakeService({ 'POST /message/streaming': streamHello });
  await visitChat(5);
  sendMessage(currentChat().key, 'a.com b.ru a.com');
  await settle();
  // The links are shown in full and without duplicates: "a.com b.ru a.com" gives two lines, not
  // three. Until the user decides, nothing may be sent to the model.
  expect(shownTexts().at(-1)).toBe('consider_pages_content\nhttps://a.com\nhttps://b.ru');
  expect(sent('POST /message/streaming')).toEqual([]);
  if (consent === undefined) await settle(30_000);
  else answerLinkQuestion(keyOfChat(5), consent);
  await settle(1000);
  expect(sent('POST /message/streaming')).toMatchObject([{ linksToParse }]);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'a.com b.ru a.com', 'Hello']);
});

/**
 * Creates a service that accepts each choice of a model. While `isLineGone` is true, the responses to these choices are
 * lost.
 */
function serviceWithModel() {
  // The tests share this object with the fake service: they set `isLineGone` and read
  // `askedModels`, which records the service's model at the moment of each question.
  const service = { model: OLD_CHAT.model, isLineGone: true, askedModels: [] as string[] };
  fakeService(({ call, body }) => {
    if (call === 'GET /message/chat/5') return OLD_CHAT.messages;
    if (call === 'POST /message/change-context-model') {
      // The model is stored before the error is thrown. So the service already uses the new model,
      // while the client can't know whether its request arrived.
      service.model = String(body.chatModel ?? service.model);
      if (service.isLineGone) throw new TypeError('Failed to fetch');
    }
    if (call !== 'POST /message/streaming') return {};
    service.askedModels.push(service.model);
    return streamHello();
  });
  return service;
}

test.each([
  ['during the request to change the model', 0, 3000],
  ['while the connection is still lost', 3000, 3000],
])(
  'a question that is sent %s stays, and "Repeat" sends it to the model that the chat shows',
  async (_, askedAfter, lineBackAfter) => {
    const service = serviceWithModel();
    await visitChat(5);
    changeModel(currentChat().key, 'o3');
    await settle(askedAfter);
    sendMessage(currentChat().key, 'Who answers?');
    await settle(lineBackAfter);
    expect(service.askedModels).toEqual([]);
    expect(currentChat()).toMatchObject({
      model: 'gpt-5',
      send: { isAwaitingAnswer: false, error: expect.anything() },
    });

    service.isLineGone = false;
    repeatQuestion(currentChat().key);
    await settle(1000);
    // The lost request had set the service to "o3", but the chat shows "gpt-5". So the client must
    // have set the model back before it repeated the question. Otherwise this list would contain
    // "o3".
    expect(service.askedModels).toEqual(['gpt-5']);
    expect(shownTexts()).toEqual(['Hi', 'Hello', 'Who answers?', 'Hello']);
  },
);

test('a model does not answer if the choice of this model was lost while the user was asked about links', async () => {
  const service = serviceWithModel();
  await visitChat(5);
  sendMessage(currentChat().key, 'Read https://example.com');
  await settle();
  changeModel(currentChat().key, 'o3');
  // Long enough for the change of the model to fail, but shorter than the 30 seconds after which
  // the question about links would end by itself.
  await settle(3000);
  service.isLineGone = false;
  answerLinkQuestion(keyOfChat(5), false);
  await settle(1000);
  expect([currentChat().model, service.askedModels]).toEqual(['gpt-5', ['gpt-5']]);
});

test('a request for a picture goes to the tab that makes pictures, if there is one', async () => {
  fakeService({
    'POST /message/streaming': () => errorResponse(400, { type: 'ImageIntentError', message: 'a cat' }),
    'GET /message/chat/5': OLD_CHAT.messages,
  });
  await visitChat(5);
  sendMessage(currentChat().key, 'Draw a cat');
  await settle();
  expect(currentChat().send.error?.payload).toMatchObject({ type: 'ImageIntentError' });

  // Keeps the takeover unfinished until the test calls `finishTaking`, so that the state in the
  // middle of it can be checked.
  let finishTaking = () => {};
  const taking = new Promise<void>((resolve) => {
    finishTaking = resolve;
  });
  const takeRequest = vi.fn(() => taking);
  const tab = { id: -2, requestType: 'ImageIntentError', kind: 'image', takeRequest } as unknown as ChatTab;
  let isOnScreen = false;
  // The second argument is a function, so the assignment to `isOnScreen` further down still has an
  // effect. While it returns false, the address stays at chat 5. Once it returns true, the tab
  // with the id -2 opens.
  const handOver = createHandOver([tab], () => isOnScreen);
  repeatQuestion(currentChat().key, { handOver });
  await settle();
  expect(takeRequest).toHaveBeenCalledWith('a cat', []);
  // The question stays stored until the tab for pictures has taken it over. Otherwise a reload could lose the question.
  expect(questionsUnderWay(currentChat().key)).toMatchObject([{ text: 'Draw a cat' }]);
  finishTaking();
  await settle();
  expect(questionsUnderWay(currentChat().key)).toEqual([]);
  expect(readChatAddress().chatId).toBe(5);
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  expect(currentChat().send.error).toBeNull();

  const { key } = currentChat();
  const document = { fileId: '1', text: 'Words', textId: 'words', name: 'a', format: 'TXT' };
  setAttachmentsIfNone(key, { document });
  isOnScreen = true;
  sendMessage(currentChat().key, 'Draw a cat', { handOver });
  await settle();
  expect(readChatAddress().chatId).toBe(-2);
  // `sendMessage` takes the attachments out of the composer before it submits the question. The
  // tab is given only the request, so the document must be back in the composer of chat 5.
  expect(readAttachments(key).document).toEqual(document);
});

test('a suggested text that is sent leaves alone what the user edits or attaches in the composer', async () => {
  // On phones an edit takes place in the composer itself, which is where a suggested text could
  // overwrite it. The user agent must be set before `editQuestion` runs.
  vi.stubGlobal('navigator', { userAgent: 'iPhone' });
  const { sent } = fakeService({ 'POST /message/streaming': streamHello });
  await visitChat(5);
  const uploading = { name: 'report', format: 'PDF' };
  setAttachmentsIfNone(currentChat().key, { uploading });
  editQuestion(currentChat().key, questionAt(0));
  sendWithoutComposer(currentChat().key, 'Continue');
  await settle(1000);
  // Sending the edit would replace the messages below it, so a deletion here would mean that
  // "Continue" was taken for the edited text.
  expect(sent('DELETE /message/')).toEqual([]);
  expect(shownTexts()).toEqual(['Hi', 'Hello', 'Continue', 'Hello']);
  expect(readAttachments(currentChat().key).uploading).toBe(uploading);
});

test('the texts of a chat that is gone move to the composer of the new chat that opens, even in a folder', async () => {
  initializeChats({ chats: [{ ...OLD_CHAT, folderId: 3 }], folders: [{ id: 3, name: 'Work' }] });
  const gone = () => errorResponse(404, { message: 'There is no such chat.' });
  fakeService({ 'POST /message/streaming': gone, 'GET /message/chat/5': gone });
  await visitChat(5);
  sendMessage(currentChat().key, 'More');
  writeDraft(currentChat().key, 'And then');
  writeDraft('edit 7', 'Half an edit');
  // The name "edit 7" doesn't tell which chat the edit belongs to. `editedIn` does, and so the
  // edit can move along with the other texts of chat 5.
  writeEntry({ windowId: browserTabId(), name: 'edit 7', savedAt: 1, draft: { text: 'Half an edit', editedIn: 5 } });
  await settle(1000);
  expect(currentChat()).toMatchObject({ id: 0, folderId: 3 });
  // All three texts are kept, each on its own line: the edit, then the question that failed, then
  // what was written after it.
  expect(draftStore.getState().texts[currentChat().key]).toBe('Half an edit\nMore\nAnd then');
});

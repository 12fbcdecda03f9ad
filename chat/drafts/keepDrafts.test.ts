// @vitest-environment jsdom
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { readAttachments, setAttachmentsIfNone } from '~/attachments/attachments';
import { keepFile, photoAt } from '~/attachments/keptFiles';
import { errorResponse, fakeService, streamResponse } from '~/foundation/http/testing/fakeService';
import { browserTabId } from '~/foundation/shell/browserTabs';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { editDraftKeyOf, prefillDraft, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { changeModel } from '../changes/chatChanges';
import { deleteChats } from '../changes/deleteChats';
import { keyOfChat } from '../chatKeys';
import { markOrDeleteMessage } from '../conversation/deleteMessages';
import { editQuestion, sendEdited } from '../conversation/editQuestion';
import { repeatQuestion } from '../conversation/repeatQuestion';
import { sendMessage } from '../conversation/sendMessage';
import { initializeChats } from '../list/receiveChats';
import { currentChat } from '../openedChat';
import { openNewChat } from '../openNewChat';
import { ANSWER_TIMEOUT_MS, REPEAT_SEARCH_MS } from '../questions/questionStates';
import { loadChats } from '../screen/startUp';
import { loadConversation } from '../sending/restoredQuestions';
import { closePage, openPage, settle, visitChat } from '../testing/pageFixture';
import type { ServerChat, ServerMessage } from '../types';
import { readEntries, readEntry, writeEntry } from './draftEntries';
import { keepDrafts, restoreDraft } from './keepDrafts';
import { applyKeptDraft, mergeDrafts } from './wholeDraft';

afterEach(closePage);

test.each([
  { when: 'the composer is empty', key: '1', shown: 'Left' },
  { when: 'the composer already has a text', key: '2', before: 'Begun', shown: 'Begun' },
  { when: 'the user types a text in the meantime', key: '3', meanwhile: 'Begun', shown: 'Begun' },
])('the draft of a closed browser tab is never mixed with another text: $when', async ({ key, shown, ...typed }) => {
  // Window and name together identify the entry, so the same object serves to write it here and to
  // look it up at the end.
  const left = { windowId: 'closed', name: key };
  writeEntry({ ...left, savedAt: 1, draft: { text: 'Left' } });
  // The client calls this function to find out whether the other browser tab is still open.
  const query = async () => {
    // The text is typed while `restoreDraft` is waiting for the answer about open tabs. A look at
    // the composer before that wait alone would miss it, so the composer has to be checked again
    // afterwards.
    if (typed.meanwhile) writeDraft(key, typed.meanwhile);
    return { held: [] };
  };
  vi.stubGlobal('navigator', { locks: { query } });
  writeDraft(key, typed.before ?? '');
  await restoreDraft(key);
  expect(readDraft(key)).toBe(shown);
  // The stored entry may only disappear once its text is in the composer. In the other two cases
  // it has to stay, because it is then the only copy of "Left".
  expect(readEntry(left)?.draft.text).toBe(shown === 'Left' ? undefined : 'Left');
});

const address = 'https://files.example/cat.png';

test('of the drafts of two closed browser tabs, only one is restored, with its photo, even if it is requested twice at once', async () => {
  vi.stubGlobal('navigator', { locks: { query: async () => ({ held: [] }) } });
  const attached = { pictures: [address], document: null };
  // The entries differ in `savedAt`, and the expected text "Left 2" shows that the one saved last
  // wins.
  for (const savedAt of [1, 2]) {
    writeEntry({ windowId: `closed${savedAt}`, name: '12', savedAt, draft: { text: `Left ${savedAt}`, attached } });
  }
  // The second call starts while the first is still waiting. If both applied an entry, the photo
  // would appear twice, or the text "Left 1" would be added to the composer.
  await Promise.all([restoreDraft('12'), restoreDraft('12')]);
  expect([readDraft('12'), readAttachments('12').pictures.length]).toEqual(['Left 2', 1]);
});

test('a chat that is still being created loses nothing to the next new chat, and does not take its photo', async () => {
  // The promise never resolves, so the service never confirms the new chat, and "Asked" stays a
  // question under way for the whole test.
  fakeService({ 'POST /message/context': () => new Promise(() => {}) });
  openPage({});
  keepDrafts();
  sendMessage(currentChat().key, 'Asked');
  await settle();
  // From here on there are two new chats outside any folder: the one being created and the empty
  // one now open. Both belong in the entry `new 0`, so neither may overwrite what the other has
  // there.
  openNewChat();
  prefillDraft('A prompt', currentChat().key);
  setAttachmentsIfNone(currentChat().key, { pictures: [photoAt(address)] });
  // `pagehide` has to store the drafts synchronously, as the entry is read on the next line
  // without any waiting.
  window.dispatchEvent(new Event('pagehide'));
  const kept = readEntry({ windowId: browserTabId(), name: 'new 0' })?.draft;
  expect(kept).toMatchObject({
    underWay: [{ text: 'Asked' }],
    attached: { pictures: [address] },
  });
  // The stored draft isn't marked as prefilled (`isOffered`), because it also contains the question "Asked" and a
  // photo. Otherwise another prefilled text could replace them.
  expect(kept?.isOffered).toBeUndefined();
});

test('a question whose chat was never created returns with its photo, beside the draft and the photo of the next chat', async () => {
  openPage({ folders: [{ id: 3, name: 'Work' }] });
  // New chats share the id 0 and are told apart by their folder: the new chat of folder 3 has the
  // entry `new 3`, which is written below.
  await visitChat(0, 3);
  const photo = (url: string) => ({ pictures: [url], document: null });
  // The numbers behind the address tell the photos apart: 1 belongs to the question, 2 to the
  // draft, and 3 is already in the composer before anything is restored.
  const underWay = [{ id: '1', state: 'preparing' as const, text: 'Asked', attached: photo(`${address}?1`) }];
  const draft = { text: 'Begun', underWay, attached: photo(`${address}?2`) };
  writeEntry({ windowId: browserTabId(), name: 'new 3', savedAt: 1, draft });
  // This photo comes from a chat that was deleted.
  setAttachmentsIfNone(currentChat().key, { pictures: [photoAt(`${address}?3`)] });
  await restoreDraft(currentChat().key);
  // The question comes before the draft, because it was written first. The photos below follow the
  // same order, and the one that was already in the composer comes last.
  expect(readDraft(currentChat().key)).toBe('Asked\nBegun');
  const addresses = readAttachments(currentChat().key).pictures.map(({ url }) => url);
  expect(addresses).toEqual([1, 2, 3].map((number) => `${address}?${number}`));
});

test('the model that the user has picked for a new chat stays with the text, also after a reload', async () => {
  fakeService({});
  const folders = [{ id: 5, name: 'Work', model: 'o3' }];
  openPage({ folders });
  keepDrafts();
  await visitChat(0, 5);
  writeDraft(currentChat().key, 'Begun');
  await settle(1000);
  // The folder has another model than this one, which is the user's default model.
  await changeModel(currentChat().key, 'gpt-5');
  // The lists arrive again with the folder's model `o3`. This must not reset the model that the
  // user has picked for the new chat that is open.
  initializeChats({ chats: [], folders });
  expect(currentChat().model).toBe('gpt-5');
  await settle(1000);

  // The empty defaults let a missing entry fail at the last expectation, with the wrong model and
  // text, instead of with an error on this line.
  const { draft = {} } = readEntry({ name: 'new 5' }) ?? {};
  closePage();
  openPage({ folders });
  await visitChat(0, 5);
  // The new page starts with the folder's model. So if `gpt-5` appears after the next step, it can
  // only come from the stored draft.
  expect(currentChat().model).toBe('o3');
  await applyKeptDraft(currentChat().key, draft);
  expect([currentChat().model, readDraft(currentChat().key)]).toEqual(['gpt-5', 'Begun']);
});

test('the files for a chat that is still being created and for the next new chat are restored together', async () => {
  openPage({ folders: [{ id: 5, name: 'Work' }] });
  await visitChat(0, 5);
  // The text also ends the photo's address, so that the expectations can show which draft each
  // photo came from, and that "One" precedes "Two" in both lists.
  const begun = (name: string) => ({ text: name, attached: { pictures: [`${address}?${name}`], document: null } });
  await applyKeptDraft(currentChat().key, mergeDrafts(begun('One'), begun('Two')));
  expect(readDraft(currentChat().key)).toBe('One\nTwo');
  const addresses = readAttachments(currentChat().key).pictures.map(({ url }) => url);
  expect(addresses).toEqual([`${address}?One`, `${address}?Two`]);
});

test('if the files of refused questions can not be attached together, the user is told so', async () => {
  openPage({ folders: [{ id: 4, name: 'Work' }] });
  await visitChat(0, 4);
  // The file is empty and gets its own `text` method, which supplies the content "Growth". The
  // document below refers to this kept file by `textId`, so its text can be found when the
  // question is restored.
  const textId = keepFile(Object.assign(new File([], 'report'), { text: async () => 'Growth' })).id;
  const document = { name: 'report', format: 'PDF', fileId: '7', textId };
  // One question has a document and the other a picture, which the composer can't hold together.
  // Both texts are restored nevertheless, and only the attachments conflict.
  const underWay = [
    { id: '1', state: 'refused' as const, text: 'On paper', attached: { pictures: [], document } },
    { id: '2', state: 'refused' as const, text: 'In sight', attached: { pictures: [address], document: null } },
  ];
  writeEntry({ windowId: browserTabId(), name: 'new 4', savedAt: 1, draft: { underWay } });
  await restoreDraft(currentChat().key);
  expect(readDraft(currentChat().key)).toBe('On paper\nIn sight');
  // The attachment of the later question remains, and the document gives way to it.
  expect(readAttachments(currentChat().key)).toMatchObject({ pictures: [{ url: address }], document: null });
  // The list has to match in length too, so the user gets exactly one message about the conflict.
  expect(toastStore.getState().shown).toMatchObject([{ title: 'cannot_upload_document_with_images' }]);
});

test('an unsent edit moves to the new chat if its own chat is gone when the user returns to the chats', async () => {
  // Each request for chat 6 itself is answered with 404, and the list of chats is empty. Both ways
  // of looking for the chat thus agree that it is gone.
  fakeService({
    'GET /message/contexts/6': () => errorResponse(404),
    'GET /message/context/6': () => errorResponse(404),
    'GET /message/chat/6': () => errorResponse(404),
    'GET /message/contexts/0': { chats: [] },
    'GET /folder': [],
  });
  openPage({ chats: [{ id: 6, title: 'Old', model: 'gpt-5', messages: [{ id: 60, type: 'user', text: 'Hi' }] }] });
  keepDrafts();
  await visitChat(6);
  for (const message of currentChat().messages) editQuestion(currentChat().key, message);
  await settle();
  writeDraft('edit 60', 'Half an edit');
  // The edit has to be stored before the chats are loaded again, so `keepDrafts` gets time to
  // notice the change.
  await settle(2000);
  await loadChats(6);
  await settle();
  // The id 0 stands for a new chat. The edit was begun under the key `edit 60`, but its text has
  // to end up under the key of this chat.
  expect([currentChat().id, readDraft(currentChat().key)]).toEqual([0, 'Half an edit']);
});

test('an unsent edit is deleted with its chat, even if the user has left it for another edit', async () => {
  fakeService({ 'GET /message/contexts/8': { chats: [] } });
  const asked = [80, 81].map((id) => ({ id, type: 'user' as const, text: `Question ${id}` }));
  openPage({ chats: [{ id: 8, title: 'Old', model: 'gpt-5', messages: asked }] });
  keepDrafts();
  await visitChat(8);
  // Opening the second edit leaves the first one unsent, so entries for both messages, 80 and 81,
  // have to exist at the same time.
  for (const message of currentChat().messages) {
    editQuestion(currentChat().key, message);
    writeDraft(`edit ${message.messageId}`, 'Half an edit');
    await settle(2000);
  }
  // The prefix covers `edit 80` and `edit 81`. Such names contain the id of the message, not of
  // the chat, so `dropDrafts` can match them only by `editedIn`: `Number('edit 80')` is NaN.
  const kept = () => readEntries().filter(({ name }) => name.startsWith('edit 8')).length;
  expect(kept()).toBe(2);
  deleteChats([keyOfChat(8)], { isFinal: true });
  await settle(2000);
  expect(kept()).toBe(0);
});

test('if the page closes while the open chat is being deleted, only what the user has typed since is kept', async () => {
  // The service never answers the deletion. What is checked below therefore can't depend on its
  // success or failure, only on what happens as soon as it is requested.
  fakeService({ 'DELETE /message/context': () => new Promise(() => {}) });
  openPage({ chats: [{ id: 77, title: 'Old', model: 'gpt-5', messages: [] }] });
  keepDrafts();
  const keptText = () => readEntry({ name: '77' })?.draft.text;
  writeDraft(keyOfChat(77), 'Old');
  await settle(1000);
  expect(keptText()).toBe('Old');
  deleteChats([keyOfChat(77)], { isFinal: true });
  // The composer still contains "Old" at this point. Saving on `pagehide` must not write the entry
  // again that the deletion has just removed.
  window.dispatchEvent(new Event('pagehide'));
  expect(keptText()).toBeUndefined();
  // This text differs from the one at the time of the deletion, so it counts as new and is stored
  // although the chat is still being deleted.
  writeDraft(keyOfChat(77), 'Old and new');
  window.dispatchEvent(new Event('pagehide'));
  expect(keptText()).toBe('Old and new');
});

test.each([
  { name: 'a phone', userAgent: 'iPhone', isTablet: false },
  { name: 'a tablet with a real keyboard', userAgent: 'Macintosh', isTablet: true },
])('on $name, a deletion and the latest words do not wait when the page is hidden', async (device) => {
  const { sent } = fakeService();
  openPage({ chats: [87, 88].map((id) => ({ id, title: 'Old', model: 'gpt-5', messages: [] })) });
  keepDrafts();
  // Without `isFinal`, the request isn't sent at once. This is what the test needs: a deletion
  // that is still waiting when the page is hidden.
  deleteChats([keyOfChat(87)]);
  writeDraft(keyOfChat(88), 'Half a sentence');
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const hide = () => document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
  // The page is first hidden with the default browser data of the test environment, before the
  // device is imitated. The deletion has to keep waiting there, which shows that the later request
  // is due to the device.
  hide();
  await settle(0);
  expect(sent('DELETE /message/context')).toHaveLength(0);
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(device.userAgent);
  // Each media query gets the same answer, so `isTablet` decides them all. The tablet needs this,
  // because its user agent is that of a desktop computer.
  vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: device.isTablet } as MediaQueryList);
  vi.spyOn(document.documentElement, 'clientWidth', 'get').mockReturnValue(1024);
  // A key press shows that a real keyboard is in use. This alone must not make the tablet count as
  // a desktop computer, where the deletion would go on waiting.
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'e', code: 'KeyE' }));
  hide();
  await settle(0);
  expect(sent('DELETE /message/context')).toHaveLength(1);
  expect(readEntry({ name: '88' })?.draft.text).toBe('Half a sentence');
  // The spies sit on objects that all tests in this file share, such as `navigator` and
  // `document`. Left in place, they would make later pages hidden as well.
  vi.restoreAllMocks();
});

/** Closes the page and opens a new one. The new page finds the stored drafts as those of a closed browser tab. */
async function openNextPage(chat: ServerChat): Promise<void> {
  // The entries are read before the old page closes and written back once the new one is open, but
  // before its chat is visited.
  const left = readEntries();
  closePage();
  openPage({ chats: [chat] });
  for (const { draft, ...entry } of left) {
    // Gives the questions new ids. With the old ids, the closed page would go on polling for their answers, because
    // both pages run in the same process here.
    const underWay = draft.underWay?.map((question) => ({ ...question, id: `next ${question.id}` }));
    // `windowId` comes last, so it replaces the owner that `entry` brings along. Otherwise the new
    // page would not see the entry as one of another, closed tab.
    writeEntry({ ...entry, draft: { ...draft, underWay }, windowId: 'closed' });
  }
  await visitChat(chat.id);
  const { key } = currentChat();
  // Neither call is awaited, so the restoring of the draft and the loading of the conversation
  // overlap. The result must not depend on which of them finishes first.
  void restoreDraft(key);
  void loadConversation(key);
  await settle(10_000);
}

// `isThere` tells whether the service still has the question when the connection is back. If so,
// the question is shown in the chat and the composer stays empty. Otherwise the composer gets the
// new text, or "Hi" for a repeated question.
test.each([
  { what: 'repeated question', edit: undefined, composer: 'Hi' },
  { what: 'repeated question', edit: undefined, isThere: true, composer: '' },
  { what: 'edit', edit: 'Hey', composer: 'Hey' },
  { what: 'edit that has just been sent', edit: 'Hey', afterMs: 100, composer: 'Hey' },
  { what: 'edit without a change', edit: 'Hi', composer: 'Hi' },
  { what: 'edit', edit: 'Hey', isThere: true, composer: '' },
])(
  'if the connection breaks while a question is being replaced, the next page has its text: $what, still there: $isThere',
  async ({ edit, isThere = false, afterMs = 10_000, composer }) => {
    const chat: ServerChat = { id: 7, title: 'Old', model: 'gpt-5' };
    const question = { id: 70, type: 'user' as const, text: 'Hi' };
    let stored: (typeof question)[] = [];
    let isLineGone = false;
    fakeService(({ call }) => {
      // The first deletion breaks the connection and fails itself. Since `||=` keeps the value,
      // all later requests fail too, until the test sets the variable back.
      isLineGone ||= call === 'DELETE /message/';
      if (isLineGone) throw new TypeError('Failed to fetch');
      if (call === 'GET /message/chat/7') return stored;
      if (call !== 'POST /message/streaming') return {};
      // The service stores the question but then reports an error instead of an answer, so there
      // is a stored question that can be repeated or edited.
      stored = [question];
      return streamResponse({ type: 'streamingError', data: '' });
    });
    openPage({ chats: [chat], settings: { isStreamingActive: true } });
    keepDrafts();
    await visitChat(7);
    sendMessage(currentChat().key, 'Hi');
    await settle(10_000);
    const { key, messages } = currentChat();
    if (edit) {
      for (const message of messages) editQuestion(key, message);
      await settle();
      writeDraft('edit 70', edit);
      // The call isn't awaited, because the connection breaks while it runs. With `afterMs` at
      // 100, the page even ends when the sending has barely begun.
      void sendEdited(key, edit);
    } else void repeatQuestion(key);
    await settle(afterMs);
    isLineGone = false;
    // The client can't know whether its failed deletion reached the service. Both outcomes are set
    // up here, before the next page asks for the messages.
    stored = isThere ? [question] : [];
    await openNextPage({ ...chat, messages: stored });
    expect(readDraft(currentChat().key)).toBe(composer);
    expect(currentChat().messages.map(({ text }) => text)).toEqual(isThere ? ['Hi'] : []);
  },
);

test('a question returns to the composer if the response to its deletion was lost before it could be sent again, even after the polling has ended', async () => {
  const question = { id: 100, type: 'user' as const, text: 'Hi' };
  let stored: (typeof question)[] = [];
  let isLineGone = false;
  fakeService(({ call }) => {
    // Unlike in the test above, the deletion takes effect here: the service loses the question,
    // and only the response fails to arrive. The text "Hi" then exists only in the browser.
    if (call === 'DELETE /message/') [isLineGone, stored] = [true, []];
    if (isLineGone) throw new TypeError('Failed to fetch');
    if (call === 'GET /message/chat/10') return stored;
    if (call !== 'POST /message/streaming') return {};
    stored = [question];
    return streamResponse(new Error('gone'));
  });
  const chat: ServerChat = { id: 10, title: 'Old', model: 'gpt-5' };
  openPage({ chats: [chat], settings: { isStreamingActive: true } });
  keepDrafts();
  await visitChat(10);
  const { key } = currentChat();
  sendMessage(key, 'Hi');
  // The first wait goes beyond the time limit for an answer, the second beyond the one for the
  // search that a repetition starts. The extra 15 seconds make sure that each limit has passed
  // before "Repeat" is used again.
  for (const wait of [ANSWER_TIMEOUT_MS, REPEAT_SEARCH_MS]) {
    await settle(wait + 15_000);
    void repeatQuestion(key);
  }
  await settle(10_000);
  // Confirms that the deletion was really requested. Otherwise the question would never have been
  // in danger, and the last expectation would prove nothing.
  expect(isLineGone).toBe(true);
  isLineGone = false;
  // The page stays open for ten more minutes with a working connection, so its polling comes to an
  // end. The question has to remain stored even then.
  await settle(10 * 60_000);
  await openNextPage(chat);
  expect(readDraft(currentChat().key)).toBe('Hi');
});

// The last column lists the expected text and photos of the composer. An edit with only a new
// photo keeps the unchanged text "Hi" of its question.
test.each([
  ['typed', (edit: string) => writeDraft(edit, 'Half an edit'), ['Half an edit']],
  [
    'attached',
    (edit: string) => setAttachmentsIfNone(edit, { pictures: [photoAt(address)] }),
    ['Hi', photoAt(address)],
  ],
])('"Repeat" keeps what the user has %s in an unsent edit of the question', async (_, begin, left) => {
  fakeService(({ call }) => (call === 'POST /message' ? errorResponse(500, { message: 'No' }) : []));
  openPage({ chats: [{ id: 11, title: 'Old', model: 'gpt-5' }] });
  await visitChat(11);
  const { key } = currentChat();
  sendMessage(key, 'Hi');
  await settle(10_000);
  for (const question of currentChat().messages) {
    editQuestion(key, question);
    begin(editDraftKeyOf(question));
    // A single call only marks the message, and a second one would delete it. The question
    // therefore still exists when "Repeat" is used.
    markOrDeleteMessage(key, question);
  }
  void repeatQuestion(key);
  await settle(10_000);
  expect(currentChat().messages.map(({ text }) => text)).toEqual(['Hi']);
  // The edit is looked up under the key of the chat, not of the edit: it has moved to the
  // composer, while "Hi" has been asked again.
  expect([readDraft(key), ...readAttachments(key).pictures]).toEqual(left);
});

test('while a message has no service id, its edit does not take the draft of the chat, and its photo is stored there', async () => {
  // The service refuses the question, so the message never gets an id from it, and there is no id
  // after which an entry for its edit could be named.
  fakeService(({ call }) => (call === 'POST /message' ? errorResponse(403, { message: 'No' }) : []));
  openPage({ chats: [{ id: 14, title: 'Old', model: 'gpt-5' }] });
  keepDrafts();
  await visitChat(14);
  const { key } = currentChat();
  sendMessage(key, 'Hi');
  await settle(10_000);
  // This draft belongs to the composer of chat 14. The edit uses the entry name of that chat, so
  // it could take this text by mistake, but it has to show "Hi".
  writeEntry({ windowId: 'closed', name: '14', savedAt: 1, draft: { text: 'Left' } });
  const edits = currentChat().messages.map(editDraftKeyOf);
  for (const question of currentChat().messages) editQuestion(key, question);
  for (const edit of edits) setAttachmentsIfNone(edit, { pictures: [photoAt(address)] });
  await settle(2000);
  expect(edits.map(readDraft)).toEqual(['Hi']);
  const { text, attached } = readEntry({ name: '14' })?.draft ?? {};
  // The draft is stored without a text, because the edit hasn't changed the text "Hi", and the browser stores the
  // question "Hi" anyway.
  expect([text, attached]).toEqual(['', expect.objectContaining({ pictures: [address] })]);
});

test('an unsent edit moves to the composer, with the photo of its message, if the message is gone', async () => {
  fakeService({ 'GET /message/chat/11': [] });
  // The photo belongs to the message itself, not to anything the user has added. It has to come
  // along when the edit moves, as the message can no longer supply it.
  const file = { type: 'FILE', name: 'a.png', uploadUrl: address };
  const messages = [{ id: 110, type: 'user' as const, text: 'Hi', file }];
  openPage({ chats: [{ id: 11, title: 'Old', model: 'gpt-5', messages }] });
  keepDrafts();
  await visitChat(11);
  const { key } = currentChat();
  for (const message of currentChat().messages) editQuestion(key, message);
  writeDraft('edit 110', 'Half an edit');
  await settle(2000);
  // The user leaves the chats and returns, so the chats are loaded again.
  initializeChats({ chats: [{ id: 11, title: 'Old', model: 'gpt-5' }], folders: [] });
  // The drafts are saved once more between the arrival of the new list and the loading of the
  // messages. The edit must survive this moment, in which its message is already missing from the
  // chat.
  window.dispatchEvent(new Event('pagehide'));
  await loadConversation(key);
  await settle();
  expect([readDraft(key), ...readAttachments(key).pictures]).toEqual(['Half an edit', photoAt(address)]);
});

// The owner is given as a function, because `browserTabId` should be called only when the test
// runs, not when the table is built.
test.each([
  [
    'of an earlier page is restored once, even if its chat is loaded twice at once',
    21,
    browserTabId,
    ['Half an edit', photoAt(address)],
  ],
  ['of a browser tab that is still open stays there', 22, () => 'other', ['']],
])('an unsent edit %s', async (_, chatId, owner, left) => {
  // Open tabs are recognized by the locks they hold. The name `window_other` makes the tab `other`
  // count as open, so its edit has to stay where it is.
  vi.stubGlobal('navigator', { locks: { query: async () => ({ held: [{ name: 'window_other' }] }) } });
  onTestFinished(() => void vi.unstubAllGlobals());
  fakeService({ [`GET /message/chat/${chatId}`]: [] });
  openPage({ chats: [{ id: chatId, title: 'Old', model: 'gpt-5' }] });
  // The pictures stand directly in the draft here, not in `attached` as in the other tests. The
  // photo has to be restored from this form too.
  const draft = { text: 'Half an edit', editedIn: chatId, pictures: [address] };
  writeEntry({ windowId: owner(), name: `edit ${chatId}0`, savedAt: 1, draft });
  await visitChat(chatId);
  const { key } = currentChat();
  await Promise.all([loadConversation(key), loadConversation(key)]);
  await settle(2000);
  expect([readDraft(key), ...readAttachments(key).pictures]).toEqual(left);
});

test('an edit with a new photo and an unchanged text also moves to the composer if its message is gone', async () => {
  fakeService({ 'GET /message/chat/23': [] });
  openPage({ chats: [{ id: 23, title: 'Old', model: 'gpt-5' }] });
  const attached = { pictures: [address], document: null };
  // `isOffered` says that the text "Hi" is not the user's own change. Such a draft could pass for
  // untouched, but the photo makes it worth keeping.
  const draft = { text: 'Hi', isOffered: true, editedIn: 23, attached };
  writeEntry({ windowId: browserTabId(), name: 'edit 230', savedAt: 1, draft });
  await visitChat(23);
  const { key } = currentChat();
  await loadConversation(key);
  await settle(2000);
  expect([readDraft(key), ...readAttachments(key).pictures]).toEqual(['Hi', photoAt(address)]);
});

test('the unsent edit of a closed browser tab is restored, although the user has edited the same message here', async () => {
  // The query reads this variable anew at each call, so the test can close the other tab later by
  // emptying the list.
  let held = [{ name: 'window_other' }];
  vi.stubGlobal('navigator', { locks: { query: async () => ({ held }) } });
  onTestFinished(() => void vi.unstubAllGlobals());
  fakeService({ 'GET /message/chat/24': [] });
  openPage({ chats: [{ id: 24, title: 'Old', model: 'gpt-5', messages: [{ id: 240, type: 'user', text: 'Hi' }] }] });
  keepDrafts();
  await visitChat(24);
  const { key } = currentChat();
  writeEntry({ windowId: 'other', name: 'edit 240', savedAt: 1, draft: { text: 'Half an edit', editedIn: 24 } });
  // This tab now has an edit of its own for message 240, with the unchanged text "Hi". It must not
  // hide the entry of the same name that the other tab has stored.
  for (const message of currentChat().messages) editQuestion(key, message);
  await settle(2000);
  held = [];
  initializeChats({ chats: [{ id: 24, title: 'Old', model: 'gpt-5' }], folders: [] });
  await loadConversation(key);
  await settle(3000);
  expect(readDraft(key)).toBe('Half an edit');
});

test('an unsent edit from an earlier page is deleted with its message', async () => {
  fakeService({ 'GET /message/chat/9': [] });
  openPage({ chats: [{ id: 9, title: 'Old', model: 'gpt-5', messages: [{ id: 90, type: 'user', text: 'Hi' }] }] });
  // The edit exists only as a stored entry. It is never opened on this page, so the deletion has
  // to find it in the storage.
  writeEntry({ windowId: browserTabId(), name: 'edit 90', savedAt: 1, draft: { text: 'Half an edit', editedIn: 9 } });
  await visitChat(9);
  const { key } = currentChat();
  for (const message of currentChat().messages) markOrDeleteMessage(key, message);
  // The first round only marks the message, and this one deletes it. The messages are read again,
  // because marking may have replaced the objects.
  for (const message of currentChat().messages) markOrDeleteMessage(key, message);
  await settle();
  await loadConversation(key);
  await settle(2000);
  // The user has deleted the message on this page, so its edit goes too. If a message disappears
  // in another way, its edit moves to the composer, as tested above.
  expect([currentChat().messages, readDraft(key)]).toEqual([[], '']);
});

test('after a reload, an answer that was still growing stays with its question, although an earlier one is open', async () => {
  const stored: ServerMessage[] = [];
  const answers = [
    () => streamResponse(new Error('gone')),
    () => streamResponse({ type: 'chunk', data: 'Hel' }, new Promise(() => {})),
  ];
  fakeService(({ call, body }) => {
    // A copy is returned, so that messages added later don't appear in a list that the client has
    // already received.
    if (call === 'GET /message/chat/8') return [...stored];
    if (call !== 'POST /message/streaming') return {};
    // The id is computed before the message is added, so the questions get the ids 81 and 82. The
    // answer added later follows with 83.
    stored.push({ id: 81 + stored.length, type: 'user', text: String(body.text) });
    return answers.shift()?.();
  });
  const chat: ServerChat = { id: 8, title: 'Old', model: 'gpt-5' };
  openPage({ chats: [chat], settings: { isStreamingActive: true } });
  keepDrafts();
  await visitChat(8);
  for (const text of ['One', 'Two']) {
    sendMessage(currentChat().key, text);
    await settle(60_000);
  }
  await openNextPage({ ...chat, messages: [...stored] });
  // The service completes the answer only after the new page has loaded the chat, so the page has
  // to find it by asking again.
  stored.push({ id: 83, type: 'assistant', text: 'Hello' });
  await settle(10_000);
  // "Hello" has to appear once and after "Two", although "One" is still waiting for an answer as
  // well.
  expect(currentChat().messages.map(({ text }) => text)).toEqual(['One', 'Two', 'Hello']);
});

// @vitest-environment jsdom
import { afterEach, expect, test } from 'vitest';
import { readAttachments, setAttachmentsIfNone } from '~/attachments/attachments';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService, type SentRequest } from '~/foundation/http/testing/fakeService';
import { browserTabId } from '~/foundation/shell/browserTabs';
import { userStore } from '~/foundation/shell/user';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { countdownStore, undoDeletion } from '~/foundation/ui/toasts/undoCountdown';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import type { Prompt } from '~/prompts/types';
import { readChatAddress } from '../chatAddress';
import { keyOfChat } from '../chatKeys';
import { addMessage, chatStore, chatWithId, updateChat, updateMessage } from '../chatStore';
import { sendMessage } from '../conversation/sendMessage';
import { rememberDeletions } from '../deletionsUnderWay';
import { readEntries, readEntry, removeEntry, writeEntry } from '../drafts/draftEntries';
import { chooseCategory, chooseFilter, loadMoreChats } from '../list/loadChats';
import { initializeChats } from '../list/receiveChats';
import { listView } from '../list/shownChats';
import { createMessage } from '../newMessage';
import { currentChat, newChatOf } from '../openedChat';
import { questionsUnderWay } from '../questions/questionsUnderWay';
import { loadChats } from '../screen/startUp';
import { closePage, openPage, settle, visitChat } from '../testing/pageFixture';
import type { Chat, ServerChat } from '../types';
import { changeModel, changePrompt, moveChat, pinChat, renameChat } from './chatChanges';
import { deleteChats } from './deleteChats';
import { deleteFolder } from './folders';

/**
 * Builds a chat in the shape in which the service sends it. `fields` is spread last, so it can
 * replace the defaults, for example the empty list of messages.
 */
const chat = (id: number, fields: Partial<ServerChat> = {}): ServerChat => ({
  id,
  title: `Chat ${id}`,
  model: 'gpt-5',
  messages: [],
  ...fields,
});
/**
 * The ids rise from `first` without gaps: `chatsFrom(15, 10)` gives the chats 15 to 24. The same
 * `fields` go to each of them.
 */
const chatsFrom = (first: number, count: number, fields?: Partial<ServerChat>) =>
  Array.from({ length: count }, (_, index) => chat(first + index, fields));

/**
 * Follows the filter in the address, so the result changes when a test chooses another filter.
 * Chats in folders aren't part of it under the filter "all"; `filed` gives those.
 */
const listed = () => listView(readChatAddress().filter).chats.map(({ id }) => id);
/**
 * One inner array for each folder, so `[[]]` means a folder without chats, while `[]` means that
 * there is no folder.
 */
const filed = () => listView('all').folders.map(({ chats }) => chats.map(({ id }) => id));
const PAGES = 'POST /message/contexts';

afterEach(() => {
  closePage();
  // Entries that one test leaves behind would turn up in the next: the test about drafts in a
  // deleted folder compares the names of all entries there are.
  readEntries().forEach(removeEntry);
});

test('pinned chats come first, and a chat that was just pinned or moved comes first among its kind', async () => {
  fakeService({});
  openPage({ chats: [chat(1, { isPinned: true }), chat(2), chat(3), chat(4)], folders: [{ id: 7, name: 'Work' }] });
  await pinChat(keyOfChat(3), true);
  expect(listed()).toEqual([3, 1, 2, 4]);
  await pinChat(keyOfChat(1), false);
  // The same ids as before, for another reason: chat 1 has left the pinned chats, of which only 3
  // remains, and now leads the unpinned ones, before 2 and 4.
  expect(listed()).toEqual([3, 1, 2, 4]);
  await pinChat(keyOfChat(3), false);
  await moveChat(keyOfChat(4), 7);
  expect([listed(), filed()]).toEqual([[3, 1, 2], [[4]]]);
  // Folder 0 stands for no folder. Chat 4 returns to the front of the list and not to its former
  // place at the end.
  await moveChat(keyOfChat(4), 0);
  expect([listed(), filed()]).toEqual([[4, 3, 1, 2], [[]]]);
});

test('the open chat stays open when it is moved, and returns to its folder when the service refuses', async () => {
  const answers = { 'POST /message/change-context-model': () => errorResponse(500, { message: 'No' }) };
  fakeService(answers);
  openPage({ chats: [chat(1), chat(2)], folders: [{ id: 7, name: 'Work' }] });
  await visitChat(2);
  // Isn't awaited yet, because the next line checks what the page shows before the service has
  // answered: the chat lies in the folder, and the address has followed it.
  const moving = moveChat(keyOfChat(2), 7);
  expect([filed(), readChatAddress().folderId, currentChat().id]).toEqual([[[2]], 7, 2]);
  await moving;
  expect([filed(), readChatAddress().folderId, currentChat().id]).toEqual([[[]], 0, 2]);
});

test('Back opens the previous chat, even while an answer grows', async () => {
  openPage({ chats: [chat(1), chat(2)] });
  await visitChat(1);
  await visitChat(2);
  // Imitates a growing answer in chat 2 while the browser goes back to chat 1: the URL has already changed, but the
  // client's own 'popstate' listeners haven't run yet. The client must not open chat 2 again.
  const grow = () => updateChat(keyOfChat(2), { hasUnreadMessage: true });
  // With `capture`, this listener runs before the client's own ones on the window, though it is
  // added after them. `once` removes it again, so that it can't disturb later tests.
  window.addEventListener('popstate', grow, { once: true, capture: true });
  window.history.back();
  await settle(100);
  expect(readChatAddress().chatId).toBe(1);
});

test('a new title or model is undone when the service refuses it', async () => {
  fakeService({ 'POST /message/change-context-model': () => errorResponse(403, { message: 'No' }) });
  openPage({ chats: [chat(1)] });
  await visitChat(1);
  // Both changes start before either is awaited, so the next line sees the new values while the
  // service has yet to answer.
  const changes = [renameChat(keyOfChat(1), 'New'), changeModel(currentChat().key, 'o3')];
  expect(currentChat()).toMatchObject({ title: 'New', model: 'o3' });
  await Promise.all(changes);
  expect(currentChat()).toMatchObject({ title: 'Chat 1', model: 'gpt-5', isSaving: false });
  // Two changes have failed with the same message, and the user is told once.
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual(['No']);
});

const PROMPT = { id: 9, text: 'Be brief' } as Prompt;

// Each change is a function, because the chat it applies to exists only after `openPage` has run
// inside the test.
test.each<[string, () => Promise<void>, Partial<Chat>]>([
  ['title', () => renameChat(keyOfChat(1), 'New'), { title: 'New' }],
  ['model', () => changeModel(keyOfChat(1), 'o3'), { model: 'o3' }],
  ['folder', () => moveChat(keyOfChat(1), 7), { folderId: 7 }],
  ['pin', () => pinChat(keyOfChat(1), true), { isPinned: true }],
  ['prompt', () => changePrompt(keyOfChat(1), PROMPT), { promptId: 9, prompt: PROMPT }],
])('a new %s stays when only the response is lost', async (_, change, expected) => {
  let isLost = true;
  // Throws for the first request, as `fetch` does when the connection breaks, and accepts those
  // after it. The client can't tell whether a request without a response has reached the service.
  const loseFirst = () => {
    if (!isLost) return {};
    isLost = false;
    throw new TypeError('Failed to fetch');
  };
  const { sent } = fakeService({ 'POST /message/change-context-model': loseFirst });
  openPage({ chats: [chat(1)], folders: [{ id: 7, name: 'Work' }] });
  await change();
  expect(chatWithId(1)).toMatchObject(expected);
  expect(toastStore.getState().shown.filter(({ status }) => status === 'error')).toEqual([]);
  const [first, again] = sent('POST /message/change-context-model');
  // The client has sent the change a second time with the same content. That does no harm even if
  // the first request did arrive, since it names the new value and not a difference.
  expect(again).toEqual(first);
});

test('the service ends up with the model that was chosen last, and two refused changes restore the saved model', async () => {
  // Each request puts its own `resolve` here, so a call answers the request that came last.
  let answerSlowly = () => {};
  // This object is altered further down while the fake service is in use, which lets the service
  // accept the first changes and refuse the later ones.
  const answers: Record<string, unknown> = {
    'POST /message/change-context-model': () => new Promise<void>((resolve) => (answerSlowly = resolve)),
  };
  const { sent } = fakeService(answers);
  openPage({ chats: [chat(1)] });
  const models = () => sent('POST /message/change-context-model').map(({ chatModel }) => chatModel);
  const place = keyOfChat(1);
  const changes = [changeModel(place, 'o3'), changeModel(place, 'o4')];
  await settle();
  // The second change waits until the first is answered. Sent side by side, the two could reach
  // the service in the wrong order, and it would keep "o3".
  expect(models()).toEqual(['o3']);
  answerSlowly();
  await settle();
  answerSlowly();
  await Promise.all(changes);
  expect(models()).toEqual(['o3', 'o4']);

  answers['POST /message/change-context-model'] = () => errorResponse(500, { message: 'No' });
  // This needs the record that `changeField` shares between overlapping changes of a field. It
  // holds "o4" from the first call on, so the second call doesn't take the shown but unsaved "o5"
  // for the saved value. When "o5" fails, the chat already shows "o6" and is left alone; when "o6"
  // fails, it gets "o4".
  await Promise.all([changeModel(place, 'o5'), changeModel(place, 'o6')]);
  expect(chatWithId(1)?.model).toBe('o4');
});

test('a page of chats is added without undoing what has changed during the request', async () => {
  const { sent } = fakeService({
    [PAGES]: async () => {
      // Runs while the page of chats is under way. The answer below then brings a copy of chat 2
      // without messages, which must not wipe out the one just changed.
      updateMessage(keyOfChat(2), currentChat().messages[0]?.id ?? '', { text: 'Written meanwhile' });
      return { chats: [...chatsFrom(15, 10), chat(2)], hasMoreChats: false };
    },
  });
  openPage({ chats: [chat(1), chat(2, { messages: [{ id: 1, type: 'user', text: 'Hi' }] }), ...chatsFrom(3, 13)] });
  await visitChat(2);
  expect(chatStore.getState().lists.all?.hasMore).toBe(true);
  await loadMoreChats();
  // The offset is 13 though 15 chats are loaded, so the new page overlaps with the two last ones
  // that the client has.
  expect(sent(PAGES)).toEqual([{ offset: 13, takeCount: 15 }]);
  // The page held the chats 1 to 15 and receives 15 to 24 and chat 2. Chats 2 and 15 come twice
  // but are listed once, which makes 24.
  expect(listed()).toEqual(Array.from({ length: 24 }, (_, index) => index + 1));
  expect(currentChat().messages.map(({ text }) => text)).toEqual(['Written meanwhile']);
  expect(chatStore.getState().lists.all?.hasMore).toBe(false);
});

/**
 * Answers like a service that cuts its list into pages of 15. With 35 chats, offset 13 ends at 28
 * and there are more; offset 20 ends at 35 and there are none.
 */
const pageOf =
  (chats: ServerChat[]) =>
  ({ body }: SentRequest) => {
    const offset = Number(body.offset);
    return { chats: chats.slice(offset, offset + 15), hasMoreChats: chats.length > offset + 15 };
  };

test('the list is complete, even if chats were moved, unpinned or created before its last page loaded', async () => {
  const old = chatsFrom(101, 20);
  // The order of the chats on the service. Only a new message changes it. Moving or unpinning a chat doesn't.
  const order = [...chatsFrom(1, 15), ...old];
  fakeService({ [PAGES]: pageOf(order) });
  const pinned = chat(120, { isPinned: true });
  openPage({
    chats: [pinned, ...chatsFrom(1, 14)],
    folders: [{ id: 7, name: 'Work', chats: old.slice(0, 3).map((chat) => ({ ...chat, folderId: 7 })) }],
  });
  // These steps bring chats into the list that stand further down on the service. It then holds
  // 18: 120, 1 to 14, and 101 to 103. If the client took that number as its offset, it would begin
  // at chat 104 and never get chat 15, which the service has in fifteenth place.
  for (const { id } of old.slice(0, 3)) await moveChat(String(id), 0);
  await pinChat('120', false);
  while (chatStore.getState().lists.all?.hasMore) await loadMoreChats();
  // Compared as sets, since only completeness matters here and not the order.
  expect(new Set(listed())).toEqual(new Set(order.map(({ id }) => id)));
});

// Each row gives the chats that the page holds and the first and last id of those deleted
// elsewhere. In the second row, chat 23 doesn't follow on from the first page, so it must not
// count as a sign that the chats before it are loaded.
test.each([
  ['the first page', chatsFrom(1, 15), [3, 8]],
  ['the first page and the chat in the address', [...chatsFrom(1, 15), chat(23)], [3, 10]],
  ['two pages', chatsFrom(1, 30), [10, 18]],
  ['two pages, and only the last chats are left', chatsFrom(1, 30), [1, 38]],
])(
  'no chat is missing after others were deleted on another device. Loaded before: %s',
  async (_, held, [first = 0, last = 0]) => {
    // Deletions move later chats forward. With 3 to 8 gone, chat 16 is the tenth on the service
    // instead of the sixteenth, and a page from offset 13 would begin with chat 20. So the client
    // must notice the gap and go back for 16 to 19.
    const left = chatsFrom(1, 40).filter(({ id }) => id < first || id > last);
    fakeService({ [PAGES]: pageOf(left) });
    openPage({ chats: held });
    while (chatStore.getState().lists.all?.hasMore) await loadMoreChats();
    // Loading pages only adds chats. Those that were loaded before their deletion stay in the
    // list, in their old places, and what the service still has follows without duplicates.
    expect(listed()).toEqual([...new Set([...held, ...left].map(({ id }) => id))]);
  },
);

// The numbers tell how many chats vanish from the front of the service's list and how many new
// ones are put there. In the last row, 12 go and 4 come, so the remaining chats move forward by 8.
test.each([
  ['deleted', 3, 0],
  ['added', 0, 20],
  ['deleted and added', 12, 4],
])(
  'when chats are %s on another device between two pages, all others are loaded with only a few more requests',
  async (_, gone, added) => {
    const old = chatsFrom(1, 90);
    let order = old;
    // Reads `order` anew for each request. Passing `pageOf(order)` itself would tie the service to
    // the first order, and the change below would have no effect.
    const { sent } = fakeService({ [PAGES]: (request: SentRequest) => pageOf(order)(request) });
    openPage({ chats: old.slice(0, 15) });
    await loadMoreChats();
    order = [...chatsFrom(101, added), ...old.slice(gone)];
    while (chatStore.getState().lists.all?.hasMore) await loadMoreChats();
    // New chats have ids above 100 and are left out, because the test doesn't demand them. The
    // deleted ones still count: at most 12 vanish, and the page had loaded 15 before.
    expect(listed().filter((id) => id <= 90)).toEqual(old.map(({ id }) => id));
    // After the first 15 chats, 75 are left, which takes at least five requests of 15. The limit
    // allows for overlaps and a few steps back, but not for starting over again and again.
    expect(sent(PAGES).length).toBeLessThan(10);
  },
);

test('choosing a subject loads its chats from the service, each time it is chosen', async () => {
  let answer = chatsFrom(30, 2);
  fakeService({ [PAGES]: () => ({ chats: answer, hasMoreChats: false }) });
  // The page doesn't know yet that chat 30 belongs to the subject "coding".
  openPage({ chats: [chat(30), chat(31, { category: 'coding' })] });
  await chooseCategory('coding');
  expect(listed()).toEqual([30, 31]);
  answer = chatsFrom(31, 2);
  await chooseCategory('coding');
  // Chat 30 is gone, because the service no longer names it. Choosing a subject replaces its list,
  // whereas loading more chats only adds to one.
  expect(listed()).toEqual([31, 32]);
});

test('a subject shows only its own chats, and the filter "all" shows all chats again and can load more', async () => {
  const coding = { category: 'coding' };
  const { sent } = fakeService({ [PAGES]: { chats: [chat(2, coding), chat(40, coding)], hasMoreChats: false } });
  openPage({ chats: [chat(1), chat(2, coding), ...chatsFrom(3, 13)] });
  await visitChat(1);
  const choosing = chooseCategory('coding');
  // Before the service answers, the list shows the chats that the page already knows to belong to
  // the subject.
  expect(listed()).toEqual([2]);
  await choosing;
  expect(listed()).toEqual([2, 40]);
  // Chat 1 isn't in the subject's list, but choosing a subject doesn't close the open chat.
  expect(currentChat().id).toBe(1);

  await chooseFilter('all');
  // Chat 40, which came with the subject, isn't among the 15. It isn't counted in the offset of
  // the next request either, which is 13 as it would be without it.
  expect(listed()).toHaveLength(15);
  await loadMoreChats();
  expect(sent(PAGES)).toEqual([
    { offset: 0, category: 'coding' },
    { offset: 13, takeCount: 15 },
  ]);
});

test('the new chat of the same folder opens when a chat of the folder is deleted, or when all chats are shown', async () => {
  openPage({ folders: [{ id: 7, name: 'Work', chats: [chat(2), chat(3)] }] });
  await visitChat(2, 7);
  // Isn't awaited: the address must leave the chat at once, not when the deletion is final. Chat 0
  // in the address stands for the new chat.
  deleteChats([keyOfChat(2)]);
  expect(readChatAddress()).toMatchObject({ chatId: 0, folderId: 7 });
  await visitChat(3, 7);
  await chooseFilter('all');
  expect(readChatAddress()).toMatchObject({ chatId: 0, folderId: 7 });
});

test('a new default model is used for the next question, except in a folder with a model of its own', async () => {
  fakeService({});
  openPage({ folders: [{ id: 7, name: 'Work', model: 'gpt-5' }] });
  await changeModel(newChatOf(0).key, 'o3');
  // Replaces the user object without touching the default model. The model chosen for the new chat
  // must survive that, so the client has to compare the model and not the object.
  userStore.setState(({ user }) => ({ user: user && { ...user, name: 'Ann' } }));
  expect(newChatOf(0).model).toBe('o3');
  userStore.setState(({ user }) => ({ user: user && { ...user, currentChatModelWeb: 'o4' } }));
  expect([newChatOf(0).model, newChatOf(7).model]).toEqual(['o4', 'gpt-5']);
});

test('the filter for assistants opens the first one of the list, even if another one was loaded before and a chat in a folder was open', async () => {
  const assistantChat = (id: number) =>
    chat(id, { assistant: { chatContextId: id, id, name: 'Ann', model: 'gpt-4o' } });
  fakeService({ 'POST /message/assistants': { chats: [50, 51].map(assistantChat), hasMoreChats: false } });
  // Chat 51 is already loaded. If the client opened the first assistant's chat that it knows, it
  // would be this one, while the service's list begins with 50.
  openPage({ chats: [chat(1), assistantChat(51)], folders: [{ id: 7, name: 'Work', chats: [chat(2)] }] });
  await visitChat(2, 7);
  await chooseFilter('assistant');
  expect([listed(), currentChat().id]).toEqual([[50, 51], 50]);
  await chooseFilter('all');
  expect([listed(), currentChat().id]).toEqual([[1], 0]);
});

test('deleting chats can be undone for five seconds', async () => {
  const answers: Record<string, unknown> = {};
  const { sent } = fakeService(answers);
  openPage({ chats: chatsFrom(1, 4) });
  await visitChat(2);
  // The two calls are separate deletions with a countdown each, so the first can be undone while
  // the second goes on.
  deleteChats([keyOfChat(1), keyOfChat(2)]);
  deleteChats([keyOfChat(3)]);
  expect([listed(), currentChat().id]).toEqual([[4], 0]);
  undoDeletion(countdownStore.getState().running[0]?.id ?? '');
  expect(listed()).toEqual([1, 2, 4]);

  // Early enough to count, since the request is sent only when the countdown has ended. The
  // refusal then brings chat 3 back to its old place.
  answers['DELETE /message/context'] = () => errorResponse(403);
  await settle(5000);
  expect(sent('DELETE /message/context')).toEqual([{ chatId: [3] }]);
  expect(listed()).toEqual([1, 2, 3, 4]);

  answers['DELETE /message/context'] = {};
  deleteChats([keyOfChat(3)]);
  await settle(5000);
  // After a successful deletion, the chat is gone from the store as well, and not merely hidden
  // from the list.
  expect([listed(), chatWithId(3) !== undefined]).toEqual([[1, 2, 4], false]);
});

test('what the user types and attaches in the open chat during its deletion moves to the new chat', async () => {
  fakeService({ 'DELETE /message/context': () => sleep(1000) });
  openPage({ chats: chatsFrom(1, 2) });
  await visitChat(1);
  for (const id of [1, 2]) writeDraft(keyOfChat(id), 'Old');
  deleteChats([1, 2].map(keyOfChat), { isFinal: true });
  // With `isFinal`, there is no countdown. The chats stay listed, and the open one is marked as
  // saving, until the service answers.
  expect([listed(), currentChat()]).toMatchObject([[1, 2], { id: 1, isSaving: true }]);
  writeDraft(keyOfChat(1), 'Old and new');
  const document = { fileId: '1', text: 'Words', textId: 'words', name: 'a', format: 'TXT' };
  setAttachmentsIfNone(keyOfChat(1), { document });
  await settle(1000);
  const { id, key } = currentChat();
  // Only the open chat's draft has moved. The text "Old" of chat 2, which didn't change during the
  // deletion, has gone with its chat.
  expect([listed(), id, readDraft(key), readAttachments(key).document]).toEqual([[], 0, 'Old and new', document]);
});

test('after a failed deletion, a draft that another browser tab has changed meanwhile stays as it is', async () => {
  fakeService({ 'DELETE /message/context': () => sleep(1000).then(() => errorResponse(403)) });
  openPage({ chats: chatsFrom(1, 2) });
  const place = { windowId: 'other', name: '1' };
  writeEntry({ ...place, draft: { text: 'Old' } });
  deleteChats([keyOfChat(1)], { isFinal: true });
  await settle(500);
  // Comes halfway through the request. When the deletion fails after a second, putting back the
  // draft as it was at the start would overwrite these newer words.
  writeEntry({ ...place, draft: { text: 'Old and new' } });
  await settle(1000);
  expect(readEntry(place)?.draft.text).toBe('Old and new');
});

test('a deletion that was in progress before a reload can be repeated, and if it fails, the chat is shown again', async () => {
  const { sent } = fakeService({ 'DELETE /message/context': () => sleep(1000).then(() => errorResponse(403)) });
  const chats = [chat(1)];
  openPage({ chats });
  // Leaves the note that a page makes of deletions under way, as if it had been reloaded in the
  // middle of one.
  rememberDeletions([1]);
  deleteChats([keyOfChat(1)], { isFinal: true });
  // The user opens another page and returns, so the chats are loaded again.
  initializeChats({ chats, folders: [] });
  expect(listed()).toEqual([]);
  await settle(1000);
  expect([sent('DELETE /message/context'), listed()]).toEqual([[{ chatId: [1] }], [1]]);
});

test('chats can be deleted together even if another device has already deleted some of them', async () => {
  const left = new Set([2, 3]);
  const { requests, sent } = fakeService(({ call, body }) => {
    // Chat 1 and the folder are already gone on the service. To the client, "not found" must mean
    // that there is nothing left to delete, and not a failure to report.
    if (call === 'GET /message/chat/1' || call === 'DELETE /folder') return errorResponse(404, { message: 'Unknown' });
    if (call !== 'DELETE /message/context') return {};
    // This fake service deletes either all of the requested chats or none.
    const ids = body.chatId as number[];
    if (!ids.every((id) => left.has(id))) return errorResponse(404, { message: 'There is no such chat.' });
    for (const id of ids) left.delete(id);
    return {};
  });
  openPage({ chats: chatsFrom(1, 4), folders: [{ id: 7, name: 'Work' }] });
  deleteChats([1, 2, 3].map(keyOfChat));
  await settle(5000);
  await deleteFolder(7);
  expect([listed(), filed(), [...left]]).toEqual([[4], [], []]);
  expect(toastStore.getState().shown).toEqual([]);

  // The service refuses to delete chat 4, and still has this chat. So the client must show the chat again.
  deleteChats([keyOfChat(4)]);
  await settle(5000);
  // Three requests in all: one for the chats 1 to 3, which fails because of chat 1, one for the
  // remaining 2 and 3, and one for chat 4.
  expect([listed(), sent('DELETE /message/context').length]).toEqual([[4], 3]);
  expect(requests.at(-1)?.call).toBe('GET /message/chat/4');
});

test('deleting a folder also deletes its chats and removes the folder from the address', async () => {
  fakeService({});
  openPage({ chats: [chat(1)], folders: [{ id: 7, name: 'Work', chats: [chat(2)] }] });
  await visitChat(0, 7);
  await deleteFolder(7);
  await settle();
  expect([chatWithId(2) !== undefined, readChatAddress().folderId]).toEqual([false, 0]);
  // The browser's Back opens the deleted folder's address again.
  await visitChat(0, 7);
  expect([currentChat().folderId, readChatAddress().folderId]).toEqual([0, 0]);
});

test('the draft of a chat is deleted with its folder, even if the list has not loaded the chat', async () => {
  fakeService({
    'GET /message/contexts/96': { chats: [chat(1), chat(96, { folderId: 7 })] },
    'GET /message/contexts/97': { chats: [chat(1), chat(97)] },
    'GET /message/contexts/98': errorResponse(500),
    'GET /message/contexts/99': new Promise(() => {}),
    'DELETE /folder': {},
  });
  openPage({ folders: [{ id: 7, name: 'Work' }] });
  // The four lookups end differently: chat 96 lies in the folder, 97 lies outside it, the lookup
  // of 98 fails, and that of 99 is never answered.
  for (const name of ['96', '97', '98', '99'])
    writeEntry({ windowId: browserTabId(), savedAt: 1, name, draft: { text: 'Half a thought' } });
  const deletion = deleteFolder(7);
  await settle(2000);
  await deletion;
  // Only the draft of chat 96 is deleted, as only there has the service confirmed the folder. In
  // doubt, words are kept, and the silent lookup of 99 must not hold up the deletion for ever.
  expect(readEntries().map(({ name }) => name)).toEqual(['97', '98', '99']);
});

test('the question and the draft of a new chat are kept when its folder is deleted', async () => {
  fakeService({
    'POST /message/context': () => sleep(100).then(() => errorResponse(404, { message: 'No such folder' })),
  });
  openPage({ folders: [{ id: 7, name: 'Work' }] });
  await visitChat(0, 7);
  const { key } = currentChat();
  sendMessage(key, 'Asked');
  writeDraft(key, 'Typed');
  const document = { fileId: '1', text: 'Words', textId: 'words', name: 'a', format: 'TXT' };
  setAttachmentsIfNone(key, { document });
  await deleteFolder(7);
  await settle(100);
  // The key is read again, since the new chat of the deleted folder has given way to another one.
  // The refused question is put before the words typed after it.
  const rest = currentChat().key;
  expect([readDraft(rest), readAttachments(rest).document]).toEqual(['Asked\nTyped', document]);
  expect(toastStore.getState().shown).toHaveLength(1);
});

test('the list does not change while an answer grows', async () => {
  openPage({ chats: [chat(1, { messages: [{ id: 1, type: 'assistant', text: 'a' }] }), chat(2)] });
  await visitChat(1);
  const before = listView('all');
  const [message] = currentChat().messages;
  updateMessage(currentChat().key, message?.id ?? '', { text: 'ab' });
  expect(currentChat().messages[0]?.text).toBe('ab');
  // `toBe` asks for the very same object and not just an equal one, so whatever compares the list
  // by identity sees no change with each piece of an answer.
  expect(listView('all')).toBe(before);
});

test('two copies of a chat are merged, and a missing chat does not prevent the others from loading', async () => {
  const one = { id: 1, type: 'user', text: 'one' } as const;
  const two = { id: 2, type: 'assistant', text: 'two' } as const;
  const { requests } = fakeService({
    'GET /message/contexts/99': () => errorResponse(404),
    'GET /message/contexts/0': { chats: [chat(5, { folderId: 7, messages: [one] }), chat(6, { folderId: 8 })] },
    'GET /folder': [{ id: 7, name: 'Work', chats: [chat(5, { messages: [one, two] })] }],
  });
  openPage({});
  await visitChat(99);
  await loadChats();
  expect(requests.map(({ call }) => call)).toContain('GET /message/contexts/99');
  // Chat 6 names folder 8, which the service's folders don't include. It appears in the list
  // outside folders, as it would otherwise be nowhere.
  expect([listed(), filed()]).toEqual([[6], [[5]]]);
  expect(chatWithId(5)?.messages.map(({ text }) => text)).toEqual(['one', 'two']);
});

test('a user who leaves a deleted chat before the page has noticed the deletion stays in the chat opened next', async () => {
  fakeService({
    'GET /message/contexts/99': () => sleep(1000).then(() => errorResponse(404)),
    'GET /message/contexts/undefined': { chats: [chat(5)] },
    'GET /folder': [],
  });
  openPage({});
  await visitChat(99);
  // Isn't awaited, so that the user can move to chat 5 before the error for chat 99 arrives.
  // Handling that late error must not touch the address any more.
  const loading = loadChats();
  await visitChat(5);
  await settle(1000);
  await loading;
  expect(readChatAddress().chatId).toBe(5);
});

test.each([
  [98, 'responds with an error', () => errorResponse(404)],
  [97, 'returns a list without it', () => ({ chats: [] })],
])('drafts of the deleted chat %i move to the new chat when the service %s', async (id, _, answer) => {
  // The first look at the chat gets a 503, which says nothing about whether it exists. Only the
  // 404 of the next look proves that it is gone, so the client has to ask again before it moves
  // the drafts.
  let looks = 0;
  fakeService({
    [`GET /message/contexts/${id}`]: answer,
    [`GET /message/context/${id}`]: () => errorResponse(404),
    [`GET /message/chat/${id}`]: () => {
      looks += 1;
      return errorResponse(looks === 1 ? 503 : 404);
    },
    'GET /message/contexts/0': { chats: [] },
    'GET /folder': [],
  });
  openPage({});
  const photo = (name: string) => `https://files.example/${name}.png`;
  const attached = (name: string) => ({ pictures: [photo(name)], document: null });
  const underWay = [{ id: 'a', state: 'refused' as const, text: 'Asked', attached: attached('asked') }];
  const draft = { text: 'Half a thought', underWay, attached: attached('begun') };
  const own = { windowId: browserTabId(), savedAt: 1 };
  writeEntry({ ...own, name: String(id), draft });
  writeEntry({ ...own, name: `edit ${id}1`, draft: { text: 'Changed', editedIn: id } });
  // An offered text that the user hasn't changed holds no words worth saving, so "As it was" is
  // missing from the draft expected below.
  writeEntry({ ...own, name: `edit ${id}2`, draft: { text: 'As it was', isOffered: true, editedIn: id } });
  await visitChat(id);
  await loadChats();
  await settle(5000);
  expect(readDraft(currentChat().key)).toBe('Changed\nAsked\nHalf a thought');
  expect(readAttachments(currentChat().key).pictures.map(({ url }) => url)).toEqual([photo('asked'), photo('begun')]);
});

test('the draft of a deleted chat moves to the new chat, even if another chat is open', async () => {
  fakeService({
    'GET /message/contexts/93': { chats: [chat(93)] },
    'GET /message/context/94': () => errorResponse(404),
    'GET /message/chat/94': () => errorResponse(404),
    'GET /folder': [],
  });
  openPage({ chats: [chat(93)] });
  writeEntry({ windowId: browserTabId(), savedAt: 1, name: '94', draft: { text: 'Half a thought' } });
  await visitChat(93);
  await loadChats(93);
  await settle(1000);
  // The draft goes to the new chat outside folders. Chat 93, though open, must not receive words
  // that were meant for another chat.
  expect([currentChat().id, readDraft(currentChat().key), readDraft(newChatOf(0).key)]).toEqual([
    93,
    '',
    'Half a thought',
  ]);
});

test('the page checks one after another whether chats with drafts still exist, without loading their messages', async () => {
  const { requests } = fakeService({
    'GET /message/contexts/undefined': { chats: [] },
    'GET /folder': [],
    'GET /message/context/91': () => sleep(1000).then(() => ({ id: 91 })),
    'GET /message/context/92': { id: 92 },
  });
  openPage({});
  for (const name of ['91', '92'])
    writeEntry({ windowId: browserTabId(), savedAt: 1, name, draft: { text: 'Half a thought' } });
  await loadChats();
  await settle(500);
  // Leaves out the first two requests, which load the list and the folders. What remains are the
  // checks.
  const checks = () => requests.map(({ call }) => call).slice(2);
  // Chat 91 takes a second to answer, so after half of it the check of chat 92 must not have
  // begun.
  expect(checks()).toHaveLength(1);
  await settle(500);
  expect(checks().sort()).toEqual(['GET /message/context/91', 'GET /message/context/92']);
});

test('an answer that arrives while the chats are loading again is kept', async () => {
  const question = { id: 950, type: 'user', text: 'Hi' } as const;
  const { requests } = fakeService({
    'GET /message/contexts/95': { chats: [chat(95, { messages: [question] })] },
    'GET /folder': () => sleep(1000).then(() => []),
  });
  openPage({ chats: [chat(95, { messages: [question] })] });
  const loading = loadChats(95);
  await settle(500);
  expect(requests).toHaveLength(2);
  // Falls between the two responses: the list has arrived with the question alone, and the folders
  // are still awaited. Putting the loaded copy in place of the chat would lose this answer.
  addMessage(keyOfChat(95), createMessage({ text: 'Hello', isAssistant: true }));
  await settle(1000);
  await loading;
  expect(chatWithId(95)?.messages.map(({ text }) => text)).toEqual(['Hi', 'Hello']);
});

test('the draft of a chat that is missing in the first list is kept until the chat appears', async () => {
  fakeService({ 'GET /message/contexts/96': { chats: [] }, 'GET /message/chat/96': [], 'GET /folder': [] });
  openPage({});
  const underWay = [{ id: 'a', state: 'sent' as const, text: 'Asked', after: 0, sentAt: Date.now() }];
  writeEntry({ windowId: browserTabId(), savedAt: 1, name: '96', draft: { text: 'Half a thought', underWay } });
  await loadChats(96);
  // The service leaves the chat out of its list but doesn't answer 404 for it. That is no proof of
  // a deletion, so the draft must not move to the new chat.
  expect(readDraft(currentChat().key)).toBe('');
  initializeChats({ chats: [chat(96)], folders: [] });
  await visitChat(96);
  const { key } = currentChat();
  expect([readDraft(key), questionsUnderWay(key).map(({ text }) => text)]).toEqual(['Half a thought', ['Asked']]);
});

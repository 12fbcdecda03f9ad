// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { changeModel, moveChat, renameChat } from '../changes/chatChanges';
import { ensureChat } from '../changes/chatCreation';
import { deleteChats } from '../changes/deleteChats';
import { createFolder, deleteFolder } from '../changes/folders';
import { readChatAddress } from '../chatAddress';
import { keyOfChat } from '../chatKeys';
import { chatStore, chatWithId } from '../chatStore';
import { sendMessage } from '../conversation/sendMessage';
import { currentChat, newChatOf } from '../openedChat';
import { loadChats } from '../screen/startUp';
import { refreshConversation } from '../sending/refreshConversation';
import { createRandom } from '../testing/days/random';
import { closePage, openPage, settle, visitChat } from '../testing/pageFixture';
import type { ServerChat, ServerFolder } from '../types';
import { loadMoreChats } from './loadChats';
import { refreshList, refreshOpenedList } from './refreshList';
import { listView } from './shownChats';

/**
 * `fields` is spread last, so a test can replace any default, even the title made from the id.
 */
const chat = (id: number, fields: Partial<ServerChat> = {}): ServerChat => ({
  id,
  title: `Chat ${id}`,
  model: 'gpt-5',
  messages: [],
  ...fields,
});
/**
 * Both ends are included, and ids fall as the list goes down: `chatsDown(6, 1)` gives chats 6, 5,
 * 4, 3, 2, 1.
 */
const chatsDown = (first: number, last: number) =>
  Array.from({ length: first - last + 1 }, (_, index) => chat(first - index));

const listed = () => listView(readChatAddress().filter).chats.map(({ id }) => id);
/**
 * A folder without chats still appears, as an array with just its name. Tests can thus tell an
 * empty folder, `[['Work']]`, from a folder that is gone, `[]`.
 */
const filed = () => listView('all').folders.map(({ folder, chats }) => [folder.name, ...chats.map(({ id }) => id)]);

interface Book {
  /** The newest chat first. */
  chats: ServerChat[];
  folders?: ServerFolder[];
}

/** Imitates a service that has these chats and folders. */
function serve(book: Book) {
  // The handler reads `book` anew at each request, so a test changes the service by assigning to
  // the book's fields. A `folderId` of null counts like an absent one: both put the chat in the
  // main list.
  const inFolder = (folderId?: number) => book.chats.filter((chat) => (chat.folderId ?? undefined) === folderId);
  // `filter` makes a new array, so sorting it leaves the order of the book alone. The sort is
  // stable: pinned chats come first, and within each group the book's order stays.
  const list = (folderId?: number) =>
    inFolder(folderId).sort((one, other) => Number(other.isPinned ?? false) - Number(one.isPinned ?? false));
  return fakeService(({ call, body }) => {
    const [, id] = /^GET \/message\/(?:chat|contexts)\/(\d+)/.exec(call) ?? [];
    // Without an id in the address, `Number(undefined)` is NaN, which equals no id, so `named` is
    // empty.
    const named = book.chats.filter((chat) => chat.id === Number(id));
    if (id && named.length === 0) return errorResponse(404);
    // A named chat that is also among the first 15 is sent twice, which the code that reads the
    // response has to cope with.
    if (call.startsWith('GET /message/contexts')) return { chats: [...list().slice(0, 15), ...named] };
    if (id) return named[0]?.messages;
    if (call === 'GET /folder') {
      return (book.folders ?? []).map((folder) => ({ ...folder, chats: list(folder.id).slice(0, 15) }));
    }
    // Other requests, such as those that save a change, are answered after half a second and leave
    // the book as it was. A change made on the page therefore never shows up in later responses.
    if (call !== 'POST /message/contexts') return sleep(500);
    const { offset, folderId } = body as { offset: number; folderId?: number };
    const chats = list(folderId);
    // With 20 chats, offset 0 gives 15 chats and `hasMoreChats` true (20 > 15). Offset 15 gives
    // the other 5 and false, as 20 is less than 30.
    const page = { chats: chats.slice(offset, offset + 15), hasMoreChats: chats.length > offset + 15 };
    // The page is put together before the wait, so it shows the book as it was when the request
    // came in. What happens during this second isn't in it.
    return sleep(1000).then(() => page);
  });
}

/** Refreshes the list one minute later. `meanwhile` is called during the request. */
async function comeBack(meanwhile = () => {}): Promise<void> {
  // A refresh is due only when the last one is more than a minute old.
  await settle(61_000);
  const renewal = refreshList();
  // The chat page takes a second to arrive, so after half a second `meanwhile` runs while that
  // request is still open.
  await settle(500);
  meanwhile();
  // Waits long enough for a second request, which the client sends if the first response is empty.
  await settle(13_000);
  // If the refresh throws, this makes the test fail.
  await renewal;
}

afterEach(closePage);

test('after any changes on other devices, the list has the same beginning as on the service, and no chat is missing', async () => {
  for (let seed = 1; seed <= 60; seed += 1) {
    // The seed decides every random choice below, so a failing run can be repeated. The seed and
    // round also stand in the compared arrays, so that a failure names them.
    const { between, pick, is } = createRandom(seed);
    const folders = [{ id: 900, name: 'Work' }];
    const book = { chats: chatsDown(between(1, 50), 1), folders };
    for (const chat of book.chats) if (is(0.2)) chat.folderId = 900;
    serve(book);
    openPage({});
    await loadChats(0);
    const readToEnd = async () => {
      // Each page takes a second to arrive, so five seconds are enough for one step of the loop.
      while (chatStore.getState().lists.all?.hasMore) {
        void loadMoreChats();
        await settle(5000);
      }
    };
    // Some runs begin with the whole list loaded and others with its first page alone, since a
    // refresh has to work with both.
    if (is(0.5)) await readToEnd();
    for (let round = 0; round < 3; round += 1) {
      // Up to 25 changes can push all 15 chats of the first page further down, so that the old and
      // new first pages have nothing in common.
      for (let left = between(0, is(0.2) ? 25 : 4); left > 0 && book.chats.length > 0; left -= 1) {
        const chosen = pick(book.chats);
        const others = book.chats.filter((chat) => chat !== chosen);
        // In order: a chat moves to the top, a chat is created, one is deleted, one is pinned or
        // unpinned, and one moves into or out of the folder. New ids start above 1000, clear of
        // the initial 1 to 50, and `left` stays below 100, so no id occurs twice.
        const changed = pick([
          [{ ...chosen }, ...others],
          [chat(1000 * seed + 100 * round + left), ...book.chats],
          others,
          book.chats.map((chat) => (chat === chosen ? { ...chat, isPinned: !chat.isPinned } : chat)),
          book.chats.map((chat) => (chat === chosen ? { ...chat, folderId: chat.folderId ? null : 900 } : chat)),
        ]);
        book.chats = changed;
      }
      await comeBack();
      const there = book.chats.filter(({ folderId }) => !folderId);
      const first = [...there.filter((chat) => chat.isPinned), ...there.filter((chat) => !chat.isPinned)].slice(0, 15);
      // Only the first page has to match in order. Chats further down may stand elsewhere until
      // the rest is loaded.
      expect([seed, round, ...listed().slice(0, first.length)]).toEqual([seed, round, ...first.map(({ id }) => id)]);
    }
    await readToEnd();
    // Here position doesn't matter, only that each chat outside the folder is listed.
    const missing = book.chats.filter(({ id, folderId }) => !folderId && !listed().includes(id));
    expect([seed, ...missing.map(({ id }) => id)]).toEqual([seed]);
    // Each seed needs a fresh page. After the last seed, `closePage` runs a second time through
    // `afterEach`.
    closePage();
  }
});

test('a refresh keeps the whole list and asks for no single chat, however many chats are pinned', async () => {
  // Chats 21 to 60 are pinned, so the first page holds pinned chats only, and 25 more pinned ones
  // follow it. None of those may be taken for chats that have disappeared.
  const { requests } = serve({ chats: chatsDown(60, 1).map((chat) => ({ ...chat, isPinned: chat.id > 20 })) });
  openPage({});
  await loadChats(0);
  while (chatStore.getState().lists.all?.hasMore) {
    void loadMoreChats();
    await settle(5000);
  }
  const before = listed();
  const asked = requests.length;
  await comeBack();
  expect(listed()).toEqual(before);
  // A lookup of a single chat would appear here as an extra request.
  expect(requests.slice(asked).map(({ call }) => call)).toEqual(['POST /message/contexts', 'GET /folder']);
});

const all = (id: number) => {
  // A chat that isn't in the store gives four undefined values, which is how a deleted chat looks
  // in the comparison below.
  const { title, model, isPinned, folderId } = chatWithId(id) ?? {};
  return [title, model, isPinned, folderId];
};

test('changes and questions from this page are kept if they happen during a refresh', async () => {
  const folders = [{ id: 7, name: 'Work' }];
  const book: Book = { chats: chatsDown(6, 1), folders };
  serve(book);
  openPage(book);
  const elsewhere = { title: 'Theirs', model: 'o3', isPinned: true, folderId: 7 };
  // Chat 6 is gone on the service, chat 5 is unchanged, and chats 4 to 1 differ in all four
  // fields.
  book.chats = [5, 4, 3, 2, 1].map((id) => (id > 4 ? chat(id) : chat(id, elsewhere)));
  await comeBack(() => {
    void renameChat(keyOfChat(4), 'Ours');
    void changeModel(keyOfChat(3), 'gpt-4o');
    void moveChat(keyOfChat(2), 7);
    deleteChats([keyOfChat(1)], { isFinal: true });
    void sendMessage(keyOfChat(5), 'Asked');
  });
  // The merge works field by field: chat 4 keeps its title from this page but takes the model, pin
  // and folder from the service. Chat 1 stays deleted although the response still contains it.
  expect([4, 3, 2, 1].map(all)).toEqual([
    ['Ours', 'o3', true, 7],
    ['Theirs', 'gpt-4o', true, 7],
    ['Theirs', 'o3', true, 7],
    [undefined, undefined, undefined, undefined],
  ]);
  expect([listed(), filed()]).toEqual([[5], [['Work', 2, 4, 3]]]);
});

test('a folder that is being deleted disappears with its open chat, even if a refresh misses the folder first', async () => {
  let isThere = true;
  const deletion = () => {
    // The service drops the folder at once but confirms only after five seconds, so the refresh
    // sees it gone while the deletion is still in progress.
    isThere = false;
    return sleep(5000);
  };
  const folder = { id: 7, name: 'Work', chats: [chat(2)] };
  fakeService({
    'DELETE /folder': deletion,
    'GET /folder': () => (isThere ? [folder] : [{ id: 8, name: 'Home' }]),
    'POST /message/contexts': { chats: [chat(1)], hasMoreChats: false },
    'GET /message/chat/2': () => (isThere ? [] : errorResponse(404)),
  });
  openPage({ chats: [chat(1)], folders: [folder, { id: 8, name: 'Home' }] });
  await visitChat(2, 7);
  await settle(61_000);
  void deleteFolder(7);
  await settle(100);
  void refreshList();
  await settle(10_000);
  expect([listed(), filed()]).toEqual([[1], [['Home']]]);
});

test('the open chat moves below chats with newer messages, even if its own messages load at that time', async () => {
  const messages = [{ id: 1, type: 'user', text: 'Asked' }] as const;
  const book: Book = { chats: [chat(3, { messages: [...messages] }), chat(2), chat(1)] };
  serve(book);
  openPage(book);
  await visitChat(3);
  // Chat 1 is now the newest, which moves the open chat 3 to second place.
  book.chats = [chat(1), ...book.chats.slice(0, 2)];
  await comeBack(() => void refreshConversation(keyOfChat(3)));
  expect(listed()).toEqual([1, 3, 2]);
});

test('a change that was being saved when the refresh began is kept', async () => {
  const book: Book = { chats: [chat(1)] };
  const { sent } = serve(book);
  openPage(book);
  await settle(61_000);
  void renameChat(keyOfChat(1), 'Ours');
  // If the snapshot already holds the new title, comparing it with the store shows no change, and
  // the service's 'Chat 1' would win. The snapshot's `changing` set prevents that.
  void refreshList();
  await settle(3000);
  // The count proves that a refresh took place. Without one, the title would be kept anyway.
  expect([sent('POST /message/contexts').length, all(1)[0]]).toEqual([1, 'Ours']);
});

test('a folder that was deleted on another device disappears with its chats, but no draft is lost', async () => {
  const folders = [{ id: 7, name: 'Work' }];
  const book: Book = { chats: [chat(1), ...[2, 3, 4].map((id) => chat(id, { folderId: 7 }))], folders };
  serve(book);
  openPage({ chats: [chat(1)], folders: [{ id: 7, name: 'Work', chats: [chat(2), chat(3), chat(4)] }] });
  writeDraft(keyOfChat(3), 'Half a thought');
  await visitChat(0, 7);
  writeDraft(currentChat().key, 'A new one');
  // Chat 4 was moved out of the folder before the folder was deleted.
  book.chats = [chat(1), chat(4)];
  book.folders = [];
  await comeBack();
  // The folder stays while its new chat is open, and chat 3 stays in it because of its draft. Chat
  // 2 is gone, and chat 4 has left the folder.
  expect([currentChat().folderId, filed()]).toEqual([7, [['Work', 3]]]);
  await visitChat(1);
  await comeBack();
  // Once the user has left the folder, it disappears, and chat 3 moves to the main list with its
  // draft.
  expect([listed().toSorted(), filed(), readDraft(keyOfChat(3))]).toEqual([[1, 3, 4], [], 'Half a thought']);
  // The draft of the folder's new chat passes to the new chat outside folders.
  expect(readDraft(newChatOf(0).key)).toBe('A new one');
});

test('the list is refreshed at most once a minute, and never while the page is hidden', async () => {
  const book: Book = { chats: [chat(1)] };
  const { sent } = serve(book);
  openPage(book);
  const countLooks = async () => {
    void refreshList();
    void refreshList();
    await settle(2000);
    // The count covers all requests since the test began, so a second 1 below means that nothing
    // more was sent.
    return sent('POST /message/contexts').length;
  };
  expect(await countLooks()).toBe(0);
  await settle(61_000);
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  expect(await countLooks()).toBe(0);
  hidden.mockRestore();
  expect(await countLooks()).toBe(1);
  expect(await countLooks()).toBe(1);
});

test('one empty response from the service removes neither chats nor folders', async () => {
  const folders = [{ id: 7, name: 'Work' }];
  const book: Book = { chats: chatsDown(20, 1), folders };
  serve(book);
  openPage({ chats: book.chats.slice(0, 15), folders });
  void loadMoreChats();
  await settle(2000);
  const there = { ...book };
  // `serve` holds this very object, so its fields are replaced rather than the variable. `there`
  // keeps the old arrays.
  Object.assign(book, { chats: [], folders: [] });
  // The data comes back 2.5 seconds after the refresh began. By then the first answers, both
  // empty, have arrived.
  await comeBack(() => void sleep(2000).then(() => Object.assign(book, there)));
  expect([listed().length, filed()]).toEqual([20, [['Work']]]);
});

test('rows do not move while the user is using the list, even if it was opened before this code loaded', async () => {
  fakeService({
    'GET /folder': [],
    'POST /message/contexts': { chats: [chat(2), chat(1)], hasMoreChats: false },
  });
  openPage({ chats: [chat(1)] });
  await settle(61_000);
  const list = document.createElement('div');
  list.dataset.chatList = '';
  document.body.append(list);
  const move = () => list.dispatchEvent(new Event('pointermove', { bubbles: true }));
  move();
  // One movement a second is enough, because the list counts as in use for two seconds after each.
  const hand = setInterval(move, 1000);
  void refreshList();
  await settle(5000);
  expect(listed()).toEqual([1]);
  clearInterval(hand);
  // The refresh is applied at most 2.5 seconds after the last movement: two seconds until the list
  // counts as unused, plus up to half a second until the next check.
  await settle(3000);
  expect(listed()).toEqual([2, 1]);
});

test('a chat or folder that is created during a refresh appears only once', async () => {
  const made = new Set<number>();
  const make = (id: number) => () => {
    // The service has the chat or folder at once, but the page learns the id three seconds later.
    // A refresh in between returns something that the page can't yet match by id.
    made.add(id);
    return sleep(3000).then(() => ({ id, name: 'Work' }));
  };
  fakeService({
    'POST /message/context': make(9),
    'POST /folder': make(7),
    'POST /message/contexts': () => ({ chats: made.has(9) ? [chat(9), chat(1)] : [chat(1)], hasMoreChats: false }),
    'GET /folder': () => (made.has(7) ? [{ id: 7, name: 'Work' }] : []),
  });
  openPage({ chats: [chat(1)] });
  await settle(61_000);
  void createFolder({ name: 'Work', model: 'gpt-5' });
  await settle(100);
  void refreshList();
  await settle(5000);
  expect(filed()).toEqual([['Work']]);

  // Moves the mouse over the list until the new chat has its id. Until then, the client doesn't apply the refresh,
  // because the rows of the list must not move under the mouse.
  const list = document.createElement('div');
  list.dataset.chatList = '';
  document.body.append(list);
  const hand = setInterval(() => list.dispatchEvent(new Event('pointermove', { bubbles: true })), 1000);
  await refreshOpenedList();
  await settle(61_000);
  void ensureChat(currentChat(), 'Asked');
  await settle(100);
  void refreshList();
  await settle(5000);
  clearInterval(hand);
  await settle(3000);
  // The store holds the created chat under a key other than the one made from its id, so adding
  // chat 9 from the response as well would show it twice.
  expect(listed()).toEqual([9, 1]);
});

test('a folder that is created and deleted during a refresh does not come back', async () => {
  const folder = { id: 7, name: 'Work' };
  fakeService({
    'POST /folder': folder,
    'GET /folder': [folder],
    'POST /message/contexts': () => sleep(3000).then(() => ({ chats: [chat(1)], hasMoreChats: false })),
  });
  openPage({ chats: [chat(1)] });
  await settle(61_000);
  void refreshList();
  void createFolder({ name: 'Work', model: 'gpt-5' });
  await settle(100);
  expect(filed()).toEqual([['Work']]);
  // The refresh is still waiting for the chats, but its folder response already contains folder 7.
  // Applying that as it stands would bring the folder back.
  void deleteFolder(7);
  await settle(5000);
  expect(filed()).toEqual([]);
});

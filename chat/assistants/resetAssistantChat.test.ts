// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeService, type SentRequest } from '~/foundation/http/testing/fakeService';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { keyOfChat } from '../chatKeys';
import { chatStore, findChat } from '../chatStore';
import { sendMessage } from '../conversation/sendMessage';
import { readEntries } from '../drafts/draftEntries';
import { keepDrafts } from '../drafts/keepDrafts';
import { chooseFilter, loadMoreChats } from '../list/loadChats';
import { listView } from '../list/shownChats';
import { currentChat } from '../openedChat';
import { questionsUnderWay } from '../questions/questionsUnderWay';
import { loadMessages } from '../sending/storedMessages';
import { closePage, openPage, settle, shownTexts, visitChat } from '../testing/pageFixture';
import { resetAssistantChat } from './resetAssistantChat';

afterEach(closePage);

const assistant = { chatContextId: 50, id: 4, name: 'Ann', model: 'gpt-4o' };

test('an assistant chat can only be cleared after the answer is complete, and is then open for new questions', async () => {
  // Does nothing until the question reaches the fake service. From then on, calling it delivers
  // the answer, so the test decides how long the chat stays busy.
  let finish = (_answer: object) => {};
  const { sent } = fakeService({
    'POST /assistant/reset': { chatContextId: 51 },
    'POST /message': () => new Promise((resolve) => (finish = resolve)),
  });
  openPage({
    chats: [{ id: 50, title: 'Ann', model: 'gpt-4o', assistant, messages: [{ id: 1, type: 'user', text: 'Hi' }] }],
  });
  await visitChat(50);
  sendMessage(currentChat().key, 'Hello');
  await settle();
  await resetAssistantChat(keyOfChat(50));
  // The chat is still waiting for its answer, so the reset returns before it sends a request.
  expect(sent('POST /assistant/reset')).toEqual([]);

  finish({ answer: 'Good day', chatModel: 'gpt-4o' });
  await settle();
  await resetAssistantChat(keyOfChat(50));
  expect(currentChat()).toMatchObject({ id: 51, messages: [], isSaving: false, send: { isAwaitingAnswer: false } });
  expect(window.location.search).toContain('chat_id=51');
});

test('cleared chats keep their places, and no other chat is missing if the service lists them further down', async () => {
  // Gives the assistant the same id as its chat, so that the fake service can tell from
  // `assistantId` which chat to replace.
  const assistantChat = (id: number) => ({ id, title: 'Ann', model: 'gpt-4o', assistant: { ...assistant, id } });
  let others = Array.from({ length: 20 }, (_, index) => assistantChat(index + 201));
  const cleared: typeof others = [];
  fakeService({
    'POST /assistant/reset': ({ body }: SentRequest) => {
      const id = Number(body.assistantId);
      others = others.filter((chat) => chat.id !== id);
      cleared.push(assistantChat(id + 100));
      return { chatContextId: id + 100 };
    },
    'POST /message/assistants': ({ body }: SentRequest) => {
      // Puts the cleared chats behind the first 13 others. After three resets, chat 216 has moved
      // from the second page to index 12. Continuing at offset 15 would bring 305 and 217 to 220,
      // and 216 would be missing.
      const order = [...others.slice(0, 13), ...cleared, ...others.slice(13)];
      const end = Number(body.offset) + 15;
      return { chats: order.slice(Number(body.offset), end), hasMoreChats: order.length > end };
    },
  });
  openPage({});
  await chooseFilter('assistant');
  const listed = () => listView('assistant').chats.map(({ id }) => id);
  for (const id of [203, 204, 205]) await resetAssistantChat(keyOfChat(id));
  // The new ids 303 to 305 stand where 203 to 205 were, although the service now lists them
  // further down.
  expect(listed().slice(0, 6)).toEqual([201, 202, 303, 304, 305, 206]);
  while (chatStore.getState().lists.assistant?.hasMore) await loadMoreChats();
  expect(listed()).toHaveLength(20);
});

test('after a chat was cleared twice, its draft is stored under the new id, and an old link still opens the chat', async () => {
  const ids = [61, 62];
  fakeService({ 'POST /assistant/reset': () => ({ chatContextId: ids.shift() }) });
  openPage({ chats: [{ id: 60, title: 'Ann', model: 'gpt-4o', assistant }] });
  await visitChat(60);
  // This key has to stay valid through both resets, although the id of the chat changes from 60 to
  // 61 and then to 62.
  const { key } = currentChat();
  keepDrafts();
  writeDraft(key, 'A thought');
  await resetAssistantChat(key);
  await resetAssistantChat(key);
  // Leaving the page makes the kept draft get stored, and its entry must be named after the latest
  // id.
  window.dispatchEvent(new Event('pagehide'));
  expect(readEntries().map(({ name, draft }) => [name, draft.text])).toEqual([['62', 'A thought']]);

  // The old id must lead to the same chat through two replacements, and the address must then show
  // the current id.
  await visitChat(60);
  expect([currentChat().key, window.location.search]).toEqual([key, '?chat_id=62']);
});

test('an answer to an earlier question does not appear in a cleared chat', async () => {
  const job = { status: 'running', data: { answer: 'Good day', chatModel: 'gpt-4o' } };
  fakeService({
    'POST /assistant/reset': { chatContextId: 51 },
    'POST /message': { jobId: 1 },
    'GET /jobs/1': () => job,
  });
  openPage({ chats: [{ id: 50, title: 'Ann', model: 'gpt-4o', assistant }] });
  await visitChat(50);
  const { key } = currentChat();
  sendMessage(key, 'Hello');
  await settle();
  // The reset does nothing while a chat is busy. The second offline ends that state here, although
  // the job is still running on the service.
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  await settle(1000);
  onLine.mockRestore();
  await resetAssistantChat(key);
  // The fake service returns this same object for each request, so from now on the job counts as
  // completed. The answer must not reach the cleared chat, even with five seconds to arrive.
  job.status = 'completed';
  await settle(5000);
  expect([currentChat().id, currentChat().messages, questionsUnderWay(key)]).toEqual([51, [], []]);
});

test.each([
  ["isn't known here yet", async () => {}],
  ['is listed here already', () => chooseFilter('assistant')],
])(
  'a question for a chat that was cleared on another device moves to the new chat of its assistant, which %s',
  async (_, goOn) => {
    // Comes first in the served list and belongs to another assistant, so the new chat must be
    // found by the assistant's id, 4, not by its position.
    const another = { ...assistant, chatContextId: 69, id: 3, name: 'Bea' };
    const cleared = { ...assistant, chatContextId: 71 };
    const served = [another, cleared].map((told) => ({
      id: told.chatContextId,
      title: told.name,
      model: 'gpt-4o',
      assistant: told,
    }));
    fakeService({
      'POST /message': () => errorResponse(404),
      'GET /message/chat/70': () => errorResponse(404),
      'GET /message/chat/71': [{ id: 5, type: 'user', text: 'Asked elsewhere' }],
      'POST /message/assistants': { chats: served },
    });
    openPage({ chats: [{ id: 70, title: 'Ann', model: 'gpt-4o', assistant }] });
    await goOn();
    await visitChat(70);
    void sendMessage(currentChat().key, 'Hello');
    await settle(1000);
    expect(currentChat()).toMatchObject({ id: 71, assistant: { id: 4 } });
    // The question isn't lost: it waits as a draft in chat 71, and the chat with the old id is
    // gone.
    expect([readDraft(currentChat().key), findChat(keyOfChat(70))]).toEqual(['Hello', undefined]);
  },
);

test.each(['before', 'after'])(
  'a cleared chat shows no error of the old one that arrives %s the clearing, and takes new questions',
  async (time) => {
    let fail = (_failure: Response) => {};
    let clear = (_fresh: object) => {};
    fakeService({
      'GET /message/chat/70': () => new Promise((resolve) => (fail = resolve)),
      'POST /assistant/reset': () => new Promise((resolve) => (clear = resolve)),
      'POST /message': { answer: 'Good day', chatModel: 'gpt-4o' },
    });
    openPage({ chats: [{ id: 70, title: 'Ann', model: 'gpt-4o', assistant }] });
    await visitChat(70);
    const { key } = currentChat();
    const load = loadMessages(key);
    const clearing = resetAssistantChat(key);
    await settle();
    // Each step settles one of the two pending requests and returns the promise to wait for.
    // Reversing the steps lets the error of the old chat arrive after the clearing.
    const ends = [
      () => {
        fail(errorResponse(500));
        return load;
      },
      () => {
        clear({ chatContextId: 71 });
        return clearing;
      },
    ];
    for (const end of time === 'before' ? ends : ends.reverse()) await end();
    sendMessage(key, 'Hello');
    await settle();
    // A late error must neither show up nor leave the chat loading, or the new question and its
    // answer would be affected.
    expect(shownTexts()).toEqual(['Hello', 'Good day']);
    expect(currentChat()).toMatchObject({ isLoadingMessages: false, loadFailure: undefined });
  },
);

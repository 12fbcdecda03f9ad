// @vitest-environment jsdom
import { afterEach, expect, test } from 'vitest';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import type { Prompt } from '~/prompts/types';
import { sendMessage } from '../conversation/sendMessage';
import { chooseCategory, loadMoreChats } from '../list/loadChats';
import { listView } from '../list/shownChats';
import { currentChat, newChatOf } from '../openedChat';
import { openNewChat } from '../openNewChat';
import { closePage, openPage, settle, shownTexts, visitChat } from '../testing/pageFixture';
import { changeModel, changePrompt } from './chatChanges';

afterEach(closePage);

const ANSWER = { answer: 'Hello', chatModel: 'o3' };

test('choosing a prompt, a model and sending a message at the same time creates one chat with all three', async () => {
  const { requests, sent } = fakeService({
    'POST /message/context': () => sleep(1000).then(() => ({ id: 9 })),
    'POST /message': ANSWER,
  });
  openPage({});
  // None of these calls is awaited. `changePrompt` runs without a pause up to the creation
  // request, so `creations` already holds this chat when `sendMessage` needs it, and both wait for
  // the same creation.
  changePrompt(currentChat().key, { id: 4, text: 'Answer in verse' } as Prompt);
  sendMessage(currentChat().key, 'Hi');
  // The creation request has already left with gpt-5, so this call changes just the chat on the
  // page. `create` sends o3 once the id is there, before the waiting prompt and question continue.
  // That puts the model second in the requests below.
  changeModel(currentChat().key, 'o3');
  await settle(1500);

  expect(requests.slice(0, 5)).toMatchObject([
    // The prompt isn't the title, because the service refuses titles that read like an order for a picture.
    { call: 'POST /message/context', body: { title: 'new_chat', chatModel: 'gpt-5' } },
    { call: 'POST /message/change-context-model', body: { chatId: 9, chatModel: 'o3' } },
    { call: 'POST /message/change-context-model', body: { chatId: 9, promtId: 4 } },
    { call: 'POST /message/change-context-model', body: { chatId: 9, title: 'Hi' } },
    { call: 'POST /message', body: { chatId: 9, text: 'Hi', promtId: 4 } },
  ]);
  // `toMatchObject` ignores additional properties, so the comparison above would pass even if the
  // prompt were sent with the creation.
  expect(sent('POST /message/context')[0]).not.toHaveProperty('promtId');
  expect(currentChat()).toMatchObject({ id: 9, title: 'Hi', model: 'o3', promptId: 4 });
  expect(shownTexts()).toEqual(['Hi', 'Hello']);
  // The folder's next new chat starts without the question and the prompt of the created one.
  expect(newChatOf(0)).toMatchObject({ messages: [], prompt: null });
});

test.each([
  ['is lost', () => errorResponse(502)],
  ['never comes', () => new Promise(() => {})],
])('if the response to a creation %s, the chat is found on the service and not created twice', async (_, create) => {
  const made = { id: 9, title: 'Hi', model: 'gpt-5' };
  // Near misses for `isMadeFor`: id 1 isn't higher than the newest id known before the creation,
  // which is 1, and id 8 has another model. Taking either would put the question into a wrong
  // chat.
  const others = [
    { id: 1, title: 'Hi', model: 'gpt-5' },
    { id: 8, title: 'Hi', model: 'o3' },
  ];
  // The handler reads this variable at each request, so a later assignment changes what the
  // service lists.
  let listed = others;
  const { sent } = fakeService({
    'POST /message/context': create,
    'POST /message/contexts': () => ({ chats: listed, hasMoreChats: false }),
    'POST /message': ANSWER,
  });
  openPage({ chats: [{ ...made, id: 1 }] });
  sendMessage(currentChat().key, 'Hi');
  // Without a response, the creation fails after 30 seconds (`RESPONSE_LIMIT_MS`). The other 5
  // seconds are for the search that follows.
  await settle(35_000);
  expect([currentChat().id, shownTexts()]).toEqual([0, []]);

  listed = [made, ...others];
  // The creation kept in `lost` under the chat's key is looked up with its own title, "Hi", so
  // chat 9 is found although the question is now a different one.
  sendMessage(currentChat().key, 'Hi there');
  await settle(1000);
  expect(currentChat()).toMatchObject({ id: 9, title: 'Hi there' });
  expect(shownTexts()).toEqual(['Hi there', 'Hello']);
  expect(sent('POST /message/context')).toHaveLength(1);
});

test.each([
  ['has been made', 0],
  ['is still being made', 8000],
])(
  'two chats with the same first question are not mixed up when one response is lost and the other chat %s',
  async (_, ms) => {
    // The first creation gets the 502 after a second, the second one gets id 10 after `ms`. With
    // 8000, the search for the first chat has to wait for the second response: until then 9 and 10
    // both fit the title and model, and 10 is listed first.
    const answers = [() => sleep(1000).then(() => errorResponse(502)), () => sleep(ms).then(() => ({ id: 10 }))];
    const { sent } = fakeService({
      'POST /message/context': () => answers.shift()?.(),
      'POST /message/contexts': {
        chats: [10, 9].map((id) => ({ id, title: 'Hi', model: 'gpt-5' })),
        hasMoreChats: false,
      },
      'POST /message': ANSWER,
    });
    openPage({});
    sendMessage(currentChat().key, 'Hi');
    openNewChat();
    sendMessage(currentChat().key, 'Hi');
    await settle(20_000);
    // The second chat had its key before it got id 10, so `isFree` rejects 10 and the first
    // question goes to 9.
    expect(sent('POST /message')).toMatchObject([{ chatId: 10 }, { chatId: 9 }]);
  },
);

test.each([
  ['made', 0, { id: 9 }, { listed: [9], left: 'And' }],
  ['refused', 3, errorResponse(400), { listed: [], left: 'Hi\nAnd' }],
])(
  'the user can begin the next chat before the last one is %s',
  async (_, folderId, answer: unknown, { listed, left }) => {
    fakeService({
      'POST /message/context': () => sleep(1000).then(() => answer),
      'POST /message': ANSWER,
    });
    openPage({ folders: [{ id: 3, name: 'Work' }] });
    await visitChat(0, folderId);
    sendMessage(currentChat().key, 'Hi');
    await settle();
    openNewChat(folderId);
    expect(shownTexts()).toEqual([]);
    writeDraft(currentChat().key, 'And');
    await settle(5000);
    // The user stays in the next chat when the response arrives. After a refusal, the unsent
    // question returns to the composer, above the text typed meanwhile.
    expect([currentChat().id, readDraft(currentChat().key)]).toEqual([0, left]);
    expect(listView('all').chats.map(({ id }) => id)).toEqual(listed);
  },
);

test.each([
  ['is the first', async () => {}],
  // A chat has the id 0 until the service has created it. So this chat and the next new chat have the same URL, with
  // `chat_id=0`, but each needs its own entry in the browser's history.
  ['follows another', () => visitChat(0)],
])(
  'Back returns to a chat that was created after the user had opened the next new chat. The chat %s',
  async (_, begin) => {
    fakeService({ 'POST /message/context': () => sleep(1000).then(() => ({ id: 9 })), 'POST /message': ANSWER });
    openPage({});
    await begin();
    sendMessage(currentChat().key, 'Hi');
    await settle();
    openNewChat();
    await settle(5000);
    expect(currentChat().id).toBe(0);
    window.history.back();
    // `history.back()` returns before the page has moved, so the check needs this pause.
    await settle(100);
    expect([currentChat().id, shownTexts()]).toEqual([9, ['Hi', 'Hello']]);
  },
);

test('a new chat stays open even if the router replaces its history entry during the creation', async () => {
  fakeService({ 'POST /message/context': () => sleep(1000).then(() => ({ id: 9 })), 'POST /message': ANSWER });
  openPage({});
  sendMessage(currentChat().key, 'Hi');
  await settle();
  // Imitates the router. It replaces the history entry at once, but the page learns this only when it is rendered
  // again.
  window.history.replaceState({ key: 'another' }, '');
  await settle(5000);
  expect([currentChat().id, shownTexts()]).toEqual([9, ['Hi', 'Hello']]);
});

test.each([
  ['typed', writeDraft],
  ['sent', sendMessage],
])(
  'a user who opens a chat from the list before the response to its creation keeps the text that was %s',
  async (_, write) => {
    const made = { id: 9, title: 'Hi', model: 'gpt-5' };
    const { sent } = fakeService({
      'POST /message/context': () => sleep(1000).then(() => made),
      'POST /message/contexts': { chats: [made], hasMoreChats: false },
      'GET /message/chat/9': [],
      'POST /message': ANSWER,
    });
    openPage({});
    sendMessage(currentChat().key, 'Hi');
    await loadMoreChats();
    await visitChat(9);
    // Chat 9 fits the creation in progress, so `isListedDuringCreation` is true for it, and even
    // `sendMessage` leaves the text in the composer.
    write(currentChat().key, 'And');
    await settle(5000);
    expect([currentChat().id, shownTexts(), readDraft(currentChat().key)]).toEqual([9, ['Hi', 'Hello'], 'And']);
    // The text in the composer hasn't been sent yet.
    expect(sent('POST /message')).toMatchObject([{ text: 'Hi' }]);
  },
);

test('a new chat appears in the list, even if the list shows another subject', async () => {
  fakeService({
    'POST /message/context': { id: 9, category: 'common' },
    'POST /message/contexts': { chats: [], hasMoreChats: false },
    'GET /message/context/9': { id: 9, category: 'cooking' },
    'POST /message': ANSWER,
  });
  openPage({});
  await chooseCategory('coding');
  sendMessage(currentChat().key, 'Soup');
  // Outlasts the 3 seconds that `learnCategory` waits, so the list is checked after the category
  // has changed from "common" to "cooking". The chosen subject, "coding", fits neither.
  await settle(5000);
  expect(listView('all').chats.map(({ id }) => id)).toEqual([9]);
});

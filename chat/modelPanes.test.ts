// @vitest-environment jsdom
import { afterEach, expect, test } from 'vitest';
import { toastStore } from '~/foundation/ui/toasts';
import { chatStore } from './chatStore';
import { fakeChatService, refuse, type SentRequest, stream } from './fakeService';
import { addPane, modelPaneStore, sendToModels, sendToPane } from './modelPanes';
import { closePage, openPage, settle } from './pageFixture';

/**
 * Ids that the faked creation route hands out. A model that isn't listed here, such as 'o9',
 * yields undefined, which the route turns into a refusal.
 */
const ids: Record<string, number> = { 'gpt-5': 21, 'gpt-5-pro': 22 };

/**
 * Gives undefined for a missing or empty chat, so an expectation fails with a readable difference
 * instead of throwing.
 */
const lastTextIn = (chatId: number) => chatStore.getState().chats.get(chatId)?.messages.at(-1)?.text;
const panes = () => modelPaneStore.getState().panes.map(({ chatId }) => chatId);

// The pane store is shared by all tests in this module, so panes left by one test would be counted
// in the next.
afterEach(() => {
  closePage();
  modelPaneStore.setState({ panes: [] });
});

test('each model answers in a chat of its own, on its own road; a refused one gets no pane', async () => {
  const { sent } = fakeChatService({
    'POST /message/context': ({ body }: SentRequest) => {
      const id = ids[String(body.chatModel)];
      return id ? { id } : refuse(403, { message: 'Not yours' });
    },
    'POST /message/streaming': () => stream({ type: 'chunk', data: 'Quick' }),
    'POST /message': { answer: 'Thorough', chatModel: 'gpt-5-pro' },
  });
  openPage({ settings: { isStreamingActive: true } });
  sendToModels('Hi', ['gpt-5', 'gpt-5-pro', 'o9']);
  // The call above isn't awaited, so the requests and answers need this time before anything is
  // checked.
  await settle(1000);
  expect(panes()).toEqual([21, 22]);
  expect([lastTextIn(21), lastTextIn(22)]).toEqual(['Quick', 'Thorough']);
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual(['Not yours']);
  // The array must match in length too, so this also proves that 'gpt-5-pro' didn't stream,
  // although streaming is active in the settings.
  expect(sent('POST /message/streaming')).toMatchObject([{ chatId: 21, model: 'gpt-5' }]);
});

test('a pane that was added empty is named by its first message, and shows its own failure', async () => {
  const { sent } = fakeChatService({
    'POST /message/context': { id: 30 },
    'POST /message': () => refuse(403, { message: 'Limit' }),
  });
  openPage({});
  await addPane('gpt-5');
  expect(modelPaneStore.getState().panes).toMatchObject([{ chatId: 30, isUnused: true }]);
  await sendToPane(30, 'Hello');
  expect(modelPaneStore.getState().panes).toMatchObject([{ isUnused: false }]);
  expect(sent('POST /message/change-context-model')).toMatchObject([{ chatId: 30, title: 'Hello' }]);
  // The failure is kept in the state of chat 30 itself.
  expect(chatStore.getState().chats.get(30)?.send.error?.payload).toEqual({ message: 'Limit' });
});

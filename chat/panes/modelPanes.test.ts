// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { sleep } from '~/foundation/format/sleep';
import { errorResponse, fakeService, type SentRequest, streamResponse } from '~/foundation/http/testing/fakeService';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { readDraft } from '~/messages/composer/composerDraft';
import type { Prompt } from '~/prompts/types';
import { deleteChats } from '../changes/deleteChats';
import { keyOfChat, MULTI_MODEL_QUESTION_KEY } from '../chatKeys';
import { chatWithId, findChat } from '../chatStore';
import { sendMessage } from '../conversation/sendMessage';
import { writeEntry } from '../drafts/draftEntries';
import { listView } from '../list/shownChats';
import { closePage, openPage, settle } from '../testing/pageFixture';
import {
  addPane,
  askModels,
  closeAllPanes,
  modelPaneStore,
  sendOptionsOf,
  useAddablePaneCount,
  useShownPanes,
} from './modelPanes';

/**
 * A model that isn't listed here, such as `o9`, gets a 403 in the first test.
 */
const ids: Record<string, number> = { 'gpt-5': 21, 'gpt-5-pro': 22 };

const panes = () => modelPaneStore.getState().panes.map(({ chatKey }) => findChat(chatKey)?.id);

// The store lives as long as the module, so panes would leak into the next test. `setState`
// merges, so the other fields keep their values; `askModels` itself resets `sessionRefusal`.
afterEach(() => {
  closePage();
  modelPaneStore.setState({ panes: [] });
});

test('each model answers in its own chat, streamed or complete, and a refused model gets no pane', async () => {
  const { sent } = fakeService({
    'POST /message/context': ({ body }: SentRequest) => {
      // Both chats are created with a delay, while the refusal comes at once. The first check
      // below can thus see the toast before any pane exists.
      const id = ids[String(body.chatModel)];
      return id ? sleep(500).then(() => ({ id })) : errorResponse(403, { message: 'Not yours' });
    },
    'POST /message/streaming': () => streamResponse({ type: 'chunk', data: 'Quick' }),
    'POST /message': { answer: 'Thorough', chatModel: 'gpt-5-pro' },
  });
  // Even with streaming turned on, `gpt-5-pro` answers complete, because `hasSlowAnswers` lists
  // it. So only `gpt-5` may use the streaming route.
  openPage({ settings: { isStreamingActive: true } });
  // Not awaited, because the toast has to appear while the other two chats are still being
  // created.
  askModels('See a.com ', ['gpt-5', 'gpt-5-pro', 'o9'], 0);
  await settle(100);
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual(['Not yours']);
  await settle(2000);
  expect(panes()).toEqual([21, 22]);
  expect([21, 22].map((id) => chatWithId(id)?.messages.at(-1)?.text)).toEqual(['Quick', 'Thorough']);
  expect(sent('POST /message/streaming')).toMatchObject([{ chatId: 21, model: 'gpt-5' }]);
  // Each chat has its title since its creation.
  expect(sent('POST /message/change-context-model')).toEqual([]);
});

test('several models get the prompt of the folder, and after its deletion the question can be asked without it', async () => {
  const prompt = { id: 4, text: 'Answer in verse' } as Prompt;
  // Once this is true, the service refuses to create a chat with the prompt, but still creates one
  // without it.
  let isPromptGone = false;
  const { sent } = fakeService({
    'POST /message/context': ({ body }: SentRequest) =>
      isPromptGone && body.promtId ? errorResponse(404) : { id: ids[String(body.chatModel)] },
    'POST /message': { answer: 'In verse' },
    'GET /promt': { promts: [] },
  });
  openPage({ folders: [{ id: 3, name: 'Poems', promtId: 4, promt: prompt }] });
  // Returns the prompt ids of all requests so far, not only those of this round. The wait is
  // needed because `askModels` doesn't wait for the answers, and because a call during
  // `isBeginning` would do nothing.
  const ask = async () => {
    askModels('Hi', ['gpt-5', 'gpt-5-pro'], 3);
    await settle(1000);
    return [sent('POST /message/context'), sent('POST /message')].map((list) => list.map(({ promtId }) => promtId));
  };
  expect(await ask()).toEqual([
    [4, 4],
    [4, 4],
  ]);
  isPromptGone = true;
  // Both creations fail with 404, so this round adds two 4s to the first list and nothing to the
  // second. The next round then asks without the prompt and adds two `undefined` to both.
  await ask();
  expect(await ask()).toEqual([
    [4, 4, 4, 4, undefined, undefined],
    [4, 4, undefined, undefined],
  ]);
});

test('a deleted pane keeps its place while its deletion can be undone', async () => {
  const ids = [41, 42];
  fakeService({ 'POST /message/context': () => ({ id: ids.shift() }) });
  openPage({});
  await addPane('gpt-5', 0);
  await addPane('o3', 0);
  // The chat is now marked as being deleted but is still in the store. It is no longer shown, yet
  // it counts: 6 - 2 = 4 panes can be added. Once it has left the store, 6 - 1 = 5.
  deleteChats([keyOfChat(41)]);
  const { result } = renderHook(() => [useShownPanes().length, useAddablePaneCount()]);
  expect(result.current).toEqual([1, 4]);
  await settle(5000);
  expect(result.current).toEqual([1, 5]);
});

test('a question that no model accepts returns to the field', async () => {
  fakeService({ 'POST /message/context': () => errorResponse(403, { message: 'Limit' }) });
  openPage({});
  // The dialog hasn't been closed meanwhile, so `currentOpening` is unchanged and the question
  // goes back to the dialog's field, not to a chat's composer.
  await askModels('Why?', ['gpt-5', 'o3'], 0);
  expect([panes(), readDraft(MULTI_MODEL_QUESTION_KEY)]).toEqual([[], 'Why?']);
});

test('after the session has ended, the question stays in the field, and the refusal is shown there instead of a toast', async () => {
  fakeService({ 'POST /message/context': () => errorResponse(401, { message: 'Not authorized' }) });
  openPage({});
  await askModels('Why?', ['gpt-5', 'o3'], 0);
  expect(readDraft(MULTI_MODEL_QUESTION_KEY)).toBe('Why?');
  // The first of the two 401 failures is kept, because no model accepted the question.
  expect(modelPaneStore.getState().sessionRefusal?.statusCode).toBe(401);
  expect(toastStore.getState().shown).toEqual([]);
});

test('if every model refuses a request for a picture, one readable message appears', async () => {
  fakeService({ 'POST /message/context': () => errorResponse(400, { message: 'a cat', type: 'ImageIntentError' }) });
  openPage({});
  await askModels('Draw a cat', ['gpt-5', 'o3', 'o4'], 0);
  // Each of the three models fails separately, but the same message must not pile up. The
  // service's own text, "a cat", must not be the title.
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual(['unknown_error_repeat']);
});

test('a pane that was added empty is named after its first message, and shows its own refusal', async () => {
  const { sent } = fakeService({
    'POST /message/context': { id: 30 },
    'POST /message': () => errorResponse(403, { message: 'a cat', type: 'ImageIntentError' }),
  });
  openPage({});
  await addPane('gpt-5', 0);
  await sendMessage(keyOfChat(30), 'Hello', sendOptionsOf('gpt-5'));
  // The pane was created with the general title for new chats, so the first message has to rename
  // it, even though the service refuses that message.
  expect(sent('POST /message/change-context-model')).toMatchObject([{ chatId: 30, title: 'Hello' }]);
  expect(chatWithId(30)?.send.error?.payload).toMatchObject({ type: 'ImageIntentError' });
});

test('empty chats are deleted when the dialog closes, except those that the user has opened on the page or may have used in another browser tab', async () => {
  // Handed out in the order of creation: the five awaited panes get 31, 32, 34, 35 and 36, and the
  // late one gets 33.
  const ids = [31, 32, 34, 35, 36, 33];
  const { sent } = fakeService({
    'POST /message/context': () => ({ id: ids.shift() }),
    'GET /message/chat/32': [],
    'GET /message/chat/33': [],
    'GET /message/chat/34': [{ id: 1, type: 'user', text: 'Asked in another browser tab' }],
    'GET /message/chat/35': () => errorResponse(503),
    'GET /message/chat/36': [],
  });
  openPage({});
  // The service stores a question about photos only together with its answer, so chat 36 still seems to be empty.
  const underWay = [{ id: 'q', state: 'sent', text: 'Asked about a photo in another browser tab' }] as const;
  // Only this entry keeps chat 36, since the service reports no messages for it.
  writeEntry({ windowId: 'another', name: '36', draft: { underWay } });
  for (const model of ['gpt-5', 'o3', 'gpt-5', 'o3', 'gpt-5']) await addPane(model, 0);
  // Not awaited, so that the dialog closes while this chat is still being created. `openPane` then
  // finds another `currentOpening` and discards the chat instead of adding a pane.
  const late = addPane('o4', 0);
  closeAllPanes(keyOfChat(31));
  await late;
  // Closing doesn't wait for the checks on the service, so the deletions are complete only after
  // this.
  await settle();
  // Each chat is checked and deleted on its own, hence two requests. Chat 34 has a message, and
  // for 35 the service can't tell, so both stay.
  expect(sent('DELETE /message/context')).toEqual([{ chatId: [32] }, { chatId: [33] }]);
  expect(listView('all').chats.map(({ id }) => id)).toEqual([36, 35, 34, 31]);
});

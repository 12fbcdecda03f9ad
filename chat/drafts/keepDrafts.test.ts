// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { fakeService, refuse } from '~/foundation/http/fakeService';
import { windowId } from '~/foundation/shell/windows';
import { offerDraft, readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { readAttachments, returnAttachments } from '../attachments/attachments';
import { photoAt } from '../attachments/keptFiles';
import { deleteChats } from '../changes/deleteChats';
import { keyOfChat } from '../chatKeys';
import { editQuestion } from '../editing/editQuestion';
import { currentChat } from '../openedChat';
import { openNewChat } from '../openNewChat';
import { closePage, openPage, settle, visitChat } from '../pageFixture';
import { sendMessage } from '../sending/sendMessage';
import { loadChats } from '../startUp';
import { readEntries, readEntry, writeEntry } from './draftEntries';
import { bringBack, keepDrafts } from './keepDrafts';

afterEach(closePage);

test.each([
  { when: 'nothing is begun', key: '1', shown: 'Left' },
  { when: 'words are there already', key: '2', before: 'Begun', shown: 'Begun' },
  { when: 'words are begun meanwhile', key: '3', meanwhile: 'Begun', shown: 'Begun' },
])('what a closed window has left is never mixed into other words: $when', async ({ key, shown, ...typed }) => {
  const left = { windowId: 'closed', name: key };
  writeEntry({ ...left, savedAt: 1, draft: { text: 'Left' } });
  // The browser is being asked whether that window is still there.
  const query = async () => {
    if (typed.meanwhile) writeDraft(key, typed.meanwhile);
    return { held: [] };
  };
  vi.stubGlobal('navigator', { locks: { query } });
  writeDraft(key, typed.before ?? '');
  await bringBack(key);
  expect(readDraft(key)).toBe(shown);
  expect(readEntry(left)?.draft.text).toBe(shown === 'Left' ? undefined : 'Left');
});

const address = 'https://files.example/cat.png';

test('a chat that is still being made loses nothing to the next one, nor takes its photo', async () => {
  fakeService({ 'POST /message/context': () => new Promise(() => {}) });
  openPage({});
  keepDrafts();
  sendMessage(currentChat().key, 'Asked');
  await settle();
  openNewChat();
  offerDraft('A prompt', currentChat().key);
  returnAttachments(currentChat().key, { pictures: [photoAt(address)] });
  window.dispatchEvent(new Event('pagehide'));
  const kept = readEntry({ windowId: windowId(), name: 'new 0' })?.draft;
  expect(kept).toMatchObject({
    underWay: [{ text: 'Asked' }],
    attached: { pictures: [address] },
  });
  // Another offer would take the place of both.
  expect(kept?.isOffered).toBeUndefined();
});

test('a question whose chat was never made comes back with its photo, beside that of the next one', async () => {
  openPage({ folders: [{ id: 3, name: 'Work' }] });
  await visitChat(0, 3);
  const photo = (url: string) => ({ pictures: [url], document: null });
  const underWay = [{ id: '1', text: 'Asked', attached: photo(`${address}?1`) }];
  const draft = { text: 'Begun', underWay, attached: photo(`${address}?2`) };
  writeEntry({ windowId: windowId(), name: 'new 3', savedAt: 1, draft });
  // From a chat that is gone.
  returnAttachments(currentChat().key, { pictures: [photoAt(`${address}?3`)] });
  await bringBack(currentChat().key);
  expect(readDraft(currentChat().key)).toBe('Asked\nBegun');
  const addresses = readAttachments(currentChat().key).pictures.map(({ url }) => url);
  expect(addresses).toEqual([1, 2, 3].map((number) => `${address}?${number}`));
});

test('half an edit goes on in the new chat when its own is gone by the time the user comes back to the chats', async () => {
  fakeService({
    'GET /message/contexts/6': () => refuse(404),
    'GET /message/contexts/undefined': { chats: [] },
    'GET /folder': [],
  });
  openPage({ chats: [{ id: 6, title: 'Old', model: 'gpt-5', messages: [{ id: 60, type: 'user', text: 'Hi' }] }] });
  keepDrafts();
  await visitChat(6);
  for (const message of currentChat().messages) editQuestion(currentChat().key, message);
  await settle();
  writeDraft('edit 60', 'Half an edit');
  await settle(2000);
  await loadChats(6);
  expect([currentChat().id, readDraft(currentChat().key)]).toEqual([0, 'Half an edit']);
});

test('half an edit that was left for another one goes with its chat, too', async () => {
  fakeService({ 'GET /message/contexts/8': { chats: [] } });
  const asked = [80, 81].map((id) => ({ id, type: 'user' as const, text: `Question ${id}` }));
  openPage({ chats: [{ id: 8, title: 'Old', model: 'gpt-5', messages: asked }] });
  keepDrafts();
  await visitChat(8);
  for (const message of currentChat().messages) {
    editQuestion(currentChat().key, message);
    writeDraft(`edit ${message.messageId}`, 'Half an edit');
    await settle(2000);
  }
  const kept = () => readEntries().filter(({ name }) => name.startsWith('edit 8')).length;
  expect(kept()).toBe(2);
  deleteChats([keyOfChat(8)], { isFinal: true });
  await settle(2000);
  expect(kept()).toBe(0);
});

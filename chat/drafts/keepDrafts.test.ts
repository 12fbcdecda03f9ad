// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { windowId } from '~/foundation/shell/windows';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { readAttachments } from '../attachments/attachments';
import { readEntry, writeEntry } from './draftEntries';
import { bringBack, keepExtra } from './keepDrafts';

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

test.each([
  { of: 'the studio', extra: { photoIds: [address], asideIds: [], mode: 'style' }, rest: { mode: 'style' } },
  { of: 'the films', extra: { picture: address, model: null, photosAside: [] }, rest: { model: null } },
])('a draft of $of from the version before comes with its photo', async ({ of: name, extra, rest }) => {
  writeEntry({ windowId: windowId(), name, savedAt: 1, draft: { text: 'Left', extra } });
  const giveBack = vi.fn();
  await keepExtra(name, { read: () => undefined, giveBack, subscribe: () => {} });
  expect(readAttachments(name).pictures).toMatchObject([{ url: address }]);
  expect(giveBack).toHaveBeenCalledWith(rest);
});

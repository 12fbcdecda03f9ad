// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { windowId } from '~/foundation/shell/windows';
import { readEntries } from './draftEntries';
import { convertEarlierEntries } from './earlierEntries';

/**
 * Both the `isLeft` mark and the old `savedAt` let `convertPage` take a page at once, although no
 * window claims it yet.
 */
const page = (text: string) => JSON.stringify({ savedAt: 1, isLeft: true, drafts: { 'new 0': { text } } });

test('drafts of an earlier version stay with their window, also when another one converts them first', () => {
  localStorage.setItem('chatInputDraft own', page('Mine'));
  localStorage.setItem('chatInputDraft other', page('Not mine'));
  convertEarlierEntries();
  // The first run stored this draft for the owner `own`, the second word of its key. Now that the
  // window names its page, `takeOwnPage` renames that entry to `windowId()`.
  sessionStorage.setItem('kept_drafts', 'chatInputDraft own');
  convertEarlierEntries();
  const found = readEntries()
    .filter(({ name }) => name === 'new 0')
    .map(({ windowId, draft }) => [windowId, draft.text]);
  expect(new Map(found as [string, string][])).toEqual(
    new Map([
      [windowId(), 'Mine'],
      ['other', 'Not mine'],
    ]),
  );
});

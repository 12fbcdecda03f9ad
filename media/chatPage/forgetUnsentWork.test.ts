// @vitest-environment jsdom
import { beforeEach, expect, test } from 'vitest';
import { forgetUnsentWork } from './forgetUnsentWork';

// `forgetUnsentWork` goes through the stored keys, so an entry left by one case would take part in
// the next.
beforeEach(() => localStorage.clear());

const asked = { id: 'a', text: 'Asked' };

// A case without `left` expects the whole entry to be gone. Where something is under way, only the
// unsent part goes: a question in state `sent` stays while the typed draft around it is dropped,
// and a picture order keeps its `text` but has `textLeft` emptied.
test.each([
  { of: 'a composer', key: 'chatInputDraft w 1', value: { draft: { text: 'Typed' } } },
  {
    of: 'a chat with a question under way',
    key: 'chatInputDraft w 1',
    value: {
      savedAt: 1,
      draft: { text: 'Typed', attached: { pictures: ['p'] }, underWay: [{ ...asked, state: 'sent' }] },
    },
    left: { savedAt: 1, draft: { underWay: [{ ...asked, state: 'sent' }] } },
  },
  {
    of: 'a question whose chat is still being made',
    key: 'chatInputDraft w new 0',
    value: { draft: { underWay: [{ ...asked, state: 'preparing' }] } },
  },
  { of: 'a film that was refused', key: 'unfinished_film_1', value: { id: '1', prompt: 'Typed', isWaiting: true } },
  {
    of: 'a picture that is being made',
    key: 'unfinished_picture_1',
    value: { id: '1', orders: [], draft: { text: 'Ordered', textLeft: 'Typed' } },
    left: { id: '1', orders: [], draft: { text: 'Ordered', textLeft: '' } },
  },
])('nothing unsent is left of $of', async ({ key, value, left }) => {
  localStorage.setItem(key, JSON.stringify(value));
  await forgetUnsentWork();
  // A removed key reads as null, which the text 'null' turns into a parsed null, matching the
  // fallback for a missing `left`.
  expect(JSON.parse(localStorage.getItem(key) ?? 'null')).toEqual(left ?? null);
});

// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { sessionStore } from '~/foundation/native/storage';
import { readDraft, writeDraft } from '~/messages/composer/composerDraft';
import { findLostEntry, type Trace } from '../placeOrder';
import { STUDIO_DRAFT_KEY, studioStore } from './studioStore';
import { findUnfinishedPictures } from './unfinishedPictures';

vi.mock('../placeOrder', () => ({ findLostEntry: vi.fn() }));
vi.mock('~/foundation/shell/language', () => ({ translate: (key: string) => key }));

const trace: Trace = { mediaType: 'image', newestId: 1, prompt: 'fox' };
/**
 * Writes the entry directly, because `rememberOrder` would count the card as one of this page, and
 * the search would skip it. User 0 is the fallback when nobody is signed in.
 */
const leave = (cardId: string, order: object) =>
  sessionStore.setItem(`unfinished_picture_${cardId}`, JSON.stringify({ userId: 0, ...order }));

beforeEach(() => writeDraft(STUDIO_DRAFT_KEY, ''));

test('after a reload the words come back once, and only those that led to no picture', async () => {
  vi.mocked(findLostEntry).mockImplementation(async ({ prompt }) =>
    prompt === 'fox' ? { id: 2, mediaType: 'image', prompt } : undefined,
  );
  leave('1', { words: 'fox', trace });
  leave('2', { words: 'fox' });
  leave('3', { words: 'owl', trace: { ...trace, prompt: 'owl' } });
  leave('4', { words: 'owl' });
  await findUnfinishedPictures();
  // "fox" stays away although order 2 has no trace, because order 1 with the same words led to a
  // picture. Orders 3 and 4 share "owl", which comes back once.
  expect(readDraft(STUDIO_DRAFT_KEY)).toBe('owl');
  expect(studioStore.getState().pictures.map(({ id }) => id)).toEqual([2]);
  // Entries are removed whether or not a picture was found, so a second search can't bring the
  // words back again.
  expect(sessionStore.keys()).toEqual([]);
});

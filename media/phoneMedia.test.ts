/*
 * Saves and shares media through a fake phone bridge, then compares the complete list of calls
 * that the phone recorded. Each test sets its bridge first, because the saving code asks for the
 * bridge at the moment it runs.
 */
import { expect, test } from 'vitest';
import { setNativeBridge } from '~/foundation/native/nativeBridge';
import { createFakeBridge } from '~/foundation/native/testing/fakeBridge';
import { shareMedia } from './mediaActions';
import { saveToAlbum } from './phoneMedia';
import type { GalleryItem } from './types';

const FILM = 'https://service.example/film.mp4';
const film = { id: 7, mediaType: 'video' } as GalleryItem;

test.each(['android', 'ios'] as const)('a long film is saved in the album on %s', async (platform) => {
  const bridge = createFakeBridge({ platform, downloads: { [FILM]: 'x'.repeat(26_000_000) } });
  setNativeBridge(bridge);
  await saveToAlbum(FILM, film);
  await saveToAlbum(FILM, film);
  // The cached file's name contains the current time, so only its scheme and ending can be
  // matched. Both saves must name the same album.
  const file = { path: expect.stringMatching(/^file:.*\.mp4$/), albumIdentifier: 'album of Tavrin' };
  expect(bridge.phone.calls).toEqual([
    ['Media.saveVideo', file],
    ['Media.saveVideo', file],
  ]);
});

test('a shared picture goes out with the words of its prompt, without the address of the photo that it was made from', async () => {
  const address = 'https://service.example/cat.png';
  const bridge = createFakeBridge({ downloads: { [address]: 'cat' } });
  setNativeBridge(bridge);
  // The address goes together with its query: "…/cat.png?of=me A blue cat" must leave "A blue
  // cat".
  await shareMedia({ ...film, mediaType: 'image', imageUrl: address, prompt: `${address}?of=me A blue cat` });
  expect(bridge.phone.calls).toEqual([['Share.share', expect.objectContaining({ text: 'A blue cat' })]]);
});

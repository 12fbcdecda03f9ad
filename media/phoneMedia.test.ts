import { expect, test } from 'vitest';
import { setNativeBridge } from '~/foundation/native/nativeBridge';
import { createFakeBridge } from '~/foundation/native/testing/fakeBridge';
import { saveToAlbum } from './phoneMedia';
import type { GalleryItem } from './types';

const FILM = 'https://service.example/film.mp4';
const film = { id: 7, mediaType: 'video' } as GalleryItem;

test.each(['android', 'ios'] as const)('a long film is saved in the album on %s', async (platform) => {
  const bridge = createFakeBridge({ platform, downloads: { [FILM]: 'x'.repeat(26_000_000) } });
  setNativeBridge(bridge);
  await saveToAlbum(FILM, film);
  await saveToAlbum(FILM, film);
  const file = { path: expect.stringMatching(/^file:.*\.mp4$/), albumIdentifier: 'album of Tavrin' };
  expect(bridge.phone.calls).toEqual([
    ['Media.saveVideo', file],
    ['Media.saveVideo', file],
  ]);
});

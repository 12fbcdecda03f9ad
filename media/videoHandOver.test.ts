// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';

const cat = new File(['photo'], 'cat.png', { type: 'image/png' });

/** As after a reload: only what the browser stores is left. */
async function openPage() {
  // Clears the module cache, so that the imports below run anew and the hand-over in memory is
  // null again, while the browser's storage keeps its contents.
  vi.resetModules();
  const [handOver, { findPhotos, keepFile }] = await Promise.all([
    import('./videoHandOver'),
    import('~/attachments/keptFiles'),
  ]);
  const takeWish = async () => {
    const wish = await handOver.takeVideoHandOver();
    const [photo] = (await findPhotos([wish?.photo ?? ''])) ?? [];
    return wish && { ...wish, file: photo?.file };
  };
  return { handOverToVideo: handOver.handOverToVideo, takeWish, keepFile };
}

beforeEach(() => {
  sessionStorage.clear();
  // jsdom has no `createObjectURL`.
  URL.createObjectURL = () => 'blob:photo';
});

test('a hand-over is returned once, with the photo itself', async () => {
  const { handOverToVideo, takeWish, keepFile } = await openPage();
  await handOverToVideo({ photo: keepFile(cat).id, model: 'seedance-v1/lite', prompt: 'It purrs' });
  // `toBe` compares identity, so a copy decoded from session storage would fail here.
  expect((await takeWish())?.file).toBe(cat);
  expect(await takeWish()).toBeNull();
  expect(sessionStorage).toHaveLength(0);
});

test('a hand-over that is taken while its photo is being stored isn’t returned again', async () => {
  const { handOverToVideo, takeWish, keepFile } = await openPage();
  // Without `await`, the take comes first: `handOverToVideo` sets the store before its first
  // pause, later finds null there instead of its own hand-over, and so stores no copy.
  const storing = handOverToVideo({ photo: keepFile(cat).id });
  expect((await takeWish())?.file).toBe(cat);
  await storing;
  expect(await takeWish()).toBeNull();
});

test('a reload loses nothing, even if the browser stores no photos', async () => {
  const { handOverToVideo, keepFile } = await openPage();
  await handOverToVideo({ photo: keepFile(cat).id, model: 'sora-2', prompt: 'It purrs' });
  // The second `openPage` acts as the reload. The file is decoded from the copy in session
  // storage, so it is a new object, and only its name, type and size are compared.
  const wish = await (await openPage()).takeWish();
  expect(wish).toMatchObject({ model: 'sora-2', prompt: 'It purrs', file: { name: 'cat.png', type: 'image/png' } });
  expect(wish?.file?.size).toBe(cat.size);
});

test('a photo is handed over even if the browser’s storage is full', async () => {
  const { handOverToVideo, takeWish, keepFile } = await openPage();
  // Local and session storage share this prototype, so both refuse to write, and only the
  // hand-over in memory still holds the photo's id.
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  await handOverToVideo({ photo: keepFile(cat).id });
  full.mockRestore();
  expect((await takeWish())?.file).toBe(cat);
});

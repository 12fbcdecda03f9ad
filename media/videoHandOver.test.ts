// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';

const photo = new File(['photo'], 'cat.png', { type: 'image/png' });

/** As after a reload: only what the browser stores is left. */
async function openPage() {
  vi.resetModules();
  return import('./videoHandOver');
}

beforeEach(() => sessionStorage.clear());

test('a wish is handed out once, with the photo itself', async () => {
  const { handOverToVideo, takeVideoWish } = await openPage();
  await handOverToVideo({ file: photo, model: 'seedance-v1/lite', prompt: 'It purrs' });
  expect(takeVideoWish()?.file).toBe(photo);
  expect(takeVideoWish()).toBeNull();
  expect(sessionStorage).toHaveLength(0);
});

test('a wish that is taken while its photo is still being stored is not handed out again', async () => {
  const { handOverToVideo, takeVideoWish } = await openPage();
  const storing = handOverToVideo({ file: photo });
  expect(takeVideoWish()?.file).toBe(photo);
  await storing;
  expect(takeVideoWish()).toBeNull();
});

test('a reload in between costs nothing', async () => {
  await (await openPage()).handOverToVideo({ file: photo, model: 'sora-2', prompt: 'It purrs' });
  const wish = (await openPage()).takeVideoWish();
  expect(wish).toMatchObject({ model: 'sora-2', prompt: 'It purrs', file: { name: 'cat.png', type: 'image/png' } });
  expect(wish?.file?.size).toBe(photo.size);
});

test('a photo that the browser has no room for is handed over all the same', async () => {
  const { handOverToVideo, takeVideoWish } = await openPage();
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  await handOverToVideo({ file: photo });
  full.mockRestore();
  expect(takeVideoWish()?.file).toBe(photo);
});

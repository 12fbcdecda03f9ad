// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { fetchFile } from '~/foundation/http/fetchFile';
import { attachPhotos, readPhotos, setMode } from './composer/studioDraft';
import { animatePicture } from './galleryPhotos';

vi.mock('~/foundation/http/fetchFile', () => ({ fetchFile: vi.fn() }));
URL.createObjectURL = () => 'blob:photo';
URL.revokeObjectURL = () => {};

const photo = (name: string) => new File([name], name, { type: 'image/png' });
const attached = () => readPhotos().map(({ name }) => name);

async function animate(name: string, meanwhile = () => {}) {
  vi.mocked(fetchFile).mockImplementation(async () => {
    meanwhile();
    return photo(name);
  });
  await animatePicture({ id: 1, mediaType: 'image', imageUrl: '/picture' });
}

test('photos are laid aside while a picture is brought to life, unless a later one takes their place', async () => {
  attachPhotos([photo('cat')]);
  await animate('fox', () => attachPhotos([photo('dog')]));
  expect(attached()).toEqual(['fox']);
  await animate('owl');
  expect(attached()).toEqual(['owl']);
  setMode(null);
  expect(attached()).toEqual(['cat', 'dog']);

  await animate('fox');
  attachPhotos([photo('hen')]);
  setMode(null);
  expect(attached()).toEqual(['fox', 'hen']);
});

// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { fetchFile } from '~/foundation/http/fetchFile';
import { attachPhotos, draftOptionsStore, readDraftPhotos, setGenerationMode } from './composer/studioDraft';
import { attachPictureInAnimateMode } from './galleryPhotos';

vi.mock('~/foundation/http/fetchFile', () => ({ fetchFile: vi.fn() }));
// jsdom doesn't implement object URLs. With one address for all photos, the tests tell them apart
// by name.
URL.createObjectURL = () => 'blob:photo';
URL.revokeObjectURL = () => {};

const photo = (name: string) => new File([name], name, { type: 'image/png' });
const attached = () => readDraftPhotos().map(({ name }) => name);

async function animate(name: string, meanwhile = () => {}) {
  vi.mocked(fetchFile).mockImplementation(async () => {
    // Runs before the fetched photo arrives, so a test can change the draft during loading.
    meanwhile();
    return photo(name);
  });
  await attachPictureInAnimateMode({ id: 1, mediaType: 'image', imageUrl: '/picture' });
}

test('photos are set aside while a picture is animated, and dropped when a later photo is attached', async () => {
  attachPhotos([photo('cat')]);
  await animate('fox', () => attachPhotos([photo('dog')]));
  expect(attached()).toEqual(['fox']);
  // The mode is already on, so fox is replaced by owl but must not join the photos set aside.
  await animate('owl');
  expect(attached()).toEqual(['owl']);
  setGenerationMode(null);
  // Dog was attached during loading, before the mode changed, so it comes back together with cat.
  expect(attached()).toEqual(['cat', 'dog']);

  await animate('fox');
  // Attaching hen in this mode drops cat and dog for good, so leaving the mode keeps fox and hen.
  attachPhotos([photo('hen')]);
  setGenerationMode(null);
  expect(attached()).toEqual(['fox', 'hen']);
});

test('the chosen model for a film stays while other pictures are animated', async () => {
  await animate('fox');
  draftOptionsStore.setState({ videoModel: 'veo-3' });
  await animate('owl');
  expect(draftOptionsStore.getState().videoModel).toBe('veo-3');
  setGenerationMode(null);
  await animate('owl');
  // Leaving the mode has cleared the choice, so animating again starts without a model.
  expect(draftOptionsStore.getState().videoModel).toBeUndefined();
});

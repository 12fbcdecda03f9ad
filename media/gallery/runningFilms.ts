// Films of the gallery that are still being made: each is asked for until it is there, whichever page it came with.
import { create } from 'zustand';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { expectedVideoTime, type ProgressConfig } from '~/messages/progress/generationTimes';
import { awaitFilm } from '../awaitFilm';
import { isVideoItem } from '../mediaActions';
import type { GalleryItem } from '../types';
import { galleryStore, updateGalleryItem } from './galleryStore';

/** How long each is expected to take, by id. What is given up has no entry any more. */
const expectedTimes = create<Record<number, ProgressConfig | undefined>>(() => ({}));

/** Nothing when the item is finished, or nobody knows when it will be. */
export const useFilmProgress = ({ id, status }: GalleryItem): ProgressConfig | undefined =>
  expectedTimes((times) => (status === 'IN_PROGRESS' ? times[id] : undefined));

async function follow(film: GalleryItem): Promise<void> {
  const { id, videoGenerationType = '', duration = 0 } = film;
  const expected = expectedVideoTime(videoGenerationType, duration);
  expectedTimes.setState({ [id]: expected });
  try {
    const { videoUrl, previewUrl } = await awaitFilm(id, expected);
    updateGalleryItem(film, { videoUrl, previewUrl, status: 'COMPLETED' });
  } catch (failure) {
    toastFailure(failure);
  } finally {
    expectedTimes.setState({ [id]: undefined });
  }
}

/** Returns how to stop looking for further ones. Those that are awaited already go on. */
export function followRunningFilms(): () => void {
  const followed = new Set<number>();
  const look = () => {
    for (const item of galleryStore.getState().items) {
      if (!isVideoItem(item) || item.status !== 'IN_PROGRESS' || followed.has(item.id)) continue;
      followed.add(item.id);
      void follow(item);
    }
  };
  look();
  return galleryStore.subscribe(look);
}

// Polls for the unfinished films in the gallery, and shows each of them when it is finished. This includes films that
// appear when the user loads more of the list.
import { create } from 'zustand';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { expectedVideoTime, type ProgressConfig } from '~/messages/progress/generationTimes';
import { isVideoItem } from '../mediaActions';
import { awaitFilm } from '../orders/awaitFilm';
import type { GalleryItem } from '../types';
import { galleryStore, updateGalleryItem } from './galleryStore';

/** The expected time for each unfinished film, by its id. A film has no entry after its polling has ended. */
const expectedTimes = create<Record<number, ProgressConfig | undefined>>(() => ({}));

/** Returns how long a film in progress should take. Undefined if it is finished, or if nobody knows. */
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

/**
 * Polls for every unfinished film that appears in the gallery. After a call of the returned function, no new polls
 * begin, but polls that have begun go on.
 */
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

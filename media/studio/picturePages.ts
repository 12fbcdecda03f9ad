// Brings the user's pictures into the studio, page by page.
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { type GalleryPage, getGalleryPage } from '../galleryApi';
import type { GalleryItem } from '../types';
import { studioStore } from './studioStore';

const PAGE_SIZE = 25;

/** Each loading of the first page makes the answers of earlier ones worthless. */
let loading = 0;

async function loadPage(offset: number, receive: (page: GalleryPage) => void): Promise<boolean> {
  const ownNumber = ++loading;
  const isLatest = () => ownNumber === loading;
  studioStore.setState({ isLoadingPage: true, hasFailed: false });
  try {
    const page = await getGalleryPage({ offset, takeCount: PAGE_SIZE, isImage: true });
    if (isLatest()) receive(page);
    return isLatest();
  } catch (failure) {
    if (isLatest()) {
      studioStore.setState({ hasFailed: true });
      toastFailure(failure, 'common:error');
    }
    return false;
  } finally {
    if (isLatest()) studioStore.setState({ isLoadingPage: false, hasLoaded: true });
  }
}

const without = (pictures: readonly GalleryItem[], known: readonly GalleryItem[]) => {
  const ids = new Set(known.map(({ id }) => id));
  return pictures.filter(({ id }) => !ids.has(id));
};

/** Shows what the service has now. Pictures that were finished while it answered stay. */
export function loadFirstPage(): Promise<boolean> {
  const before = studioStore.getState().pictures;
  studioStore.setState({ hasFirstPage: false });
  return loadPage(0, ({ media, hasMore }) =>
    studioStore.setState(({ pictures }) => {
      const fresh = without(without(pictures, before), media);
      return { pictures: [...fresh, ...media], offset: fresh.length + media.length, hasMore, hasFirstPage: true };
    }),
  );
}

/** The page that is missing, be it the first or a later one. Resolves with whether it came. */
export async function loadNextPage(): Promise<boolean> {
  const { hasMore, hasFirstPage, isLoadingPage, hasLoaded, offset } = studioStore.getState();
  if (isLoadingPage || !hasLoaded) return false;
  if (!hasFirstPage) return loadFirstPage();
  if (!hasMore) return false;
  return loadPage(offset, ({ media, hasMore: hasFurther }) =>
    studioStore.setState((state) => ({
      pictures: [...state.pictures, ...without(media, state.pictures)],
      offset: state.offset + media.length,
      // A page without pictures would be asked for over and over.
      hasMore: hasFurther && media.length > 0,
    })),
  );
}

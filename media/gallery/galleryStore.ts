// The gallery's list and its filters.
import { create } from 'zustand';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { getGallery, getGalleryPage } from '../galleryApi';
import { createPagedList, type PagedList, UNLOADED_PAGED_LIST } from '../pagedList';
import type { MediaType } from '../types';

/** What the gallery page shows: pictures, films or both. */
export type MediaFilter = 'all' | MediaType;

/** The filters that the user has chosen. */
export interface GalleryQuery {
  filter: MediaFilter;
  hasOnlyFavorites: boolean;
  /** Text that the entries' prompts must contain. */
  prompt: string;
}

const EMPTY = { ...UNLOADED_PAGED_LIST, filter: 'all', hasOnlyFavorites: false, prompt: '' } as const;

/** The items that the gallery page has loaded, and the filters that the user has chosen. */
export const galleryStore = create<GalleryQuery & PagedList>(() => EMPTY);

const list = createPagedList({
  store: galleryStore,
  pageSize: 20,
  fetchPage(page) {
    const { filter, hasOnlyFavorites, prompt } = galleryStore.getState();
    return getGalleryPage({
      ...page,
      isImage: filter === 'image' || undefined,
      isVideo: filter === 'video' || undefined,
      isFavorite: hasOnlyFavorites || undefined,
      prompt: prompt || undefined,
    });
  },
});

/** The functions that load the gallery page's list, and change it on the page, but not on the service. */
export const { loadMore, refresh, refreshInBackground, update: updateGalleryItem, remove: removeGalleryItem } = list;

/** Loads the gallery when its page opens. Rejects if that fails. */
export function loadGallery(): Promise<void> {
  galleryStore.setState(EMPTY, true);
  return list.loadNewList(async () => ({ media: await retryWithBackoff(getGallery), hasMore: true }));
}

/** Applies other filters. The present items stay until the response arrives. */
export async function changeGalleryQuery(changes: Partial<GalleryQuery>): Promise<void> {
  galleryStore.setState(changes);
  try {
    await list.loadNewList();
  } catch (failure) {
    // The new items couldn't be loaded. The old ones don't fit the new filters, so they are removed.
    galleryStore.setState({ items: [] });
    toastFailure(failure);
  }
}

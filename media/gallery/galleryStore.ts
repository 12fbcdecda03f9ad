// What the gallery page shows, and how it asks the service for more.
import { create } from 'zustand';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { getGallery, getGalleryPage } from '../galleryApi';
import { createPagedList, type PagedList, UNLOADED_PAGED_LIST } from '../pagedList';
import type { MediaType } from '../types';

export type MediaFilter = 'all' | MediaType;

/** What the service was asked for. */
export interface GalleryQuery {
  filter: MediaFilter;
  hasOnlyFavorites: boolean;
  /** Words of the description. */
  prompt: string;
}

const EMPTY = { ...UNLOADED_PAGED_LIST, filter: 'all', hasOnlyFavorites: false, prompt: '' } as const;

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

export const { loadMore, refresh, refreshInBackground, update: updateGalleryItem, remove: removeGalleryItem } = list;

/** Begins a visit of the page. Rejects when the gallery can't be shown. */
export function loadGallery(): Promise<void> {
  galleryStore.setState(EMPTY, true);
  return list.loadNewList(async () => ({ media: await retryWithBackoff(getGallery), hasMore: true }));
}

/** Shows something else. What was there stays until the answer comes. */
export async function changeGalleryQuery(changes: Partial<GalleryQuery>): Promise<void> {
  galleryStore.setState(changes);
  try {
    await list.loadNewList();
  } catch (failure) {
    // What was there before is no answer to the new question.
    galleryStore.setState({ items: [] });
    toastFailure(failure);
  }
}

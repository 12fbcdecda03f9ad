// What the gallery page shows, and how it asks the service for more.
import { create } from 'zustand';
import { untilAnswered } from '~/foundation/http/untilAnswered';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { getGallery, getGalleryPage } from '../galleryApi';
import { EMPTY_LIST, type PagedList, pageThrough } from '../pagedList';
import type { MediaType } from '../types';

export type MediaFilter = 'all' | MediaType;

/** What the service was asked for. */
export interface GalleryQuery {
  filter: MediaFilter;
  hasOnlyFavorites: boolean;
  /** Words of the description. */
  prompt: string;
}

const EMPTY = { ...EMPTY_LIST, filter: 'all', hasOnlyFavorites: false, prompt: '' } as const;

export const galleryStore = create<GalleryQuery & PagedList>(() => EMPTY);

const list = pageThrough({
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

export const { loadMore, refresh, lookAgain, update: updateItem, remove: removeItem } = list;

/** Begins a visit of the page. Rejects when the gallery can't be shown. */
export function openGallery(): Promise<void> {
  galleryStore.setState(EMPTY, true);
  return list.begin(async () => ({ media: await untilAnswered(getGallery), hasMore: true }));
}

/** Shows something else. What was there stays until the answer comes. */
export async function changeQuery(changes: Partial<GalleryQuery>): Promise<void> {
  galleryStore.setState(changes);
  try {
    await list.begin();
  } catch (failure) {
    // What was there before is no answer to the new question.
    galleryStore.setState({ items: [] });
    toastFailure(failure);
  }
}

// What the gallery page shows, and how it asks the service for more.
import { create } from 'zustand';
import { untilAnswered } from '~/foundation/http/untilAnswered';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { keyOfEntry } from '../entryLook';
import { type GalleryPage, getGallery, getGalleryPage } from '../galleryApi';
import type { GalleryItem, MediaType } from '../types';

const GALLERY_PAGE_SIZE = 20;
const GALLERY_FIRST_OFFSET = 0;

export type MediaFilter = 'all' | MediaType;

/** What the service was asked for. */
export interface GalleryQuery {
  filter: MediaFilter;
  hasOnlyFavorites: boolean;
  /** Words of the description. */
  prompt: string;
}

interface GalleryState extends GalleryQuery {
  items: readonly GalleryItem[];
  /** How many entries have arrived, known ones included. */
  offset: number;
  hasMore: boolean;
  isLoading: boolean;
  /** What was asked for last didn't come. */
  hasFailed: boolean;
}

const EMPTY: GalleryState = {
  filter: 'all',
  hasOnlyFavorites: false,
  prompt: '',
  items: [],
  offset: GALLERY_FIRST_OFFSET,
  hasMore: true,
  isLoading: false,
  hasFailed: false,
};

export const galleryStore = create<GalleryState>(() => EMPTY);

/** An entry that comes again stays in its place and takes its latest values. */
const join = (present: readonly GalleryItem[], added: readonly GalleryItem[]) => [
  ...new Map([...present, ...added].map((item) => [keyOfEntry(item), item])).values(),
];

/** Every new query makes the answers to earlier ones worthless. */
let queryNumber = 0;

/** Resolves with nothing when the answer came too late to count. */
async function ask<Answer>(request: () => Promise<Answer>): Promise<Answer | undefined> {
  const ownNumber = queryNumber;
  const isLatest = () => ownNumber === queryNumber;
  galleryStore.setState({ isLoading: true });
  try {
    const answer = await request();
    return isLatest() ? answer : undefined;
  } catch (failure) {
    if (isLatest()) throw failure;
    return undefined;
  } finally {
    if (isLatest()) galleryStore.setState({ isLoading: false });
  }
}

/** Begins a visit of the page. Rejects when the gallery can't be shown. */
export async function openGallery(): Promise<void> {
  queryNumber += 1;
  galleryStore.setState(EMPTY, true);
  const items = await ask(() => untilAnswered(getGallery));
  if (items) galleryStore.setState({ items: join([], items), offset: items.length });
}

function fetchPage(offset: number, takeCount: number): Promise<GalleryPage> {
  const { filter, hasOnlyFavorites, prompt } = galleryStore.getState();
  return getGalleryPage({
    offset,
    takeCount,
    isImage: filter === 'image' || undefined,
    isVideo: filter === 'video' || undefined,
    isFavorite: hasOnlyFavorites || undefined,
    prompt: prompt || undefined,
  });
}

/** Shows something else. What was there stays until the answer comes. */
export async function changeQuery(changes: Partial<GalleryQuery>): Promise<void> {
  queryNumber += 1;
  galleryStore.setState({ ...changes, hasFailed: false });
  try {
    const page = await ask(() => fetchPage(GALLERY_FIRST_OFFSET, GALLERY_PAGE_SIZE));
    if (page) galleryStore.setState({ items: join([], page.media), offset: page.media.length, hasMore: page.hasMore });
  } catch (failure) {
    // Of the new query nothing has arrived.
    galleryStore.setState({ offset: GALLERY_FIRST_OFFSET, hasMore: true, hasFailed: true });
    toastFailure(failure);
  }
}

/** Resolves with whether anything new came. */
export async function loadMore(count = GALLERY_PAGE_SIZE): Promise<boolean> {
  const { isLoading, hasMore, offset, items } = galleryStore.getState();
  if (isLoading || !hasMore) return false;
  try {
    const page = await ask(() => fetchPage(offset, count));
    if (!page) return false;
    galleryStore.setState((state) => ({
      items: join(state.items, page.media),
      offset: state.offset + page.media.length,
      hasMore: page.hasMore && page.media.length > 0,
    }));
  } catch (failure) {
    toastFailure(failure);
  }
  return galleryStore.getState().items.length > items.length;
}

export const updateItem = (item: GalleryItem, changes: Partial<GalleryItem>): void =>
  galleryStore.setState(({ items }) => ({
    items: items.map((present) => (keyOfEntry(present) === keyOfEntry(item) ? { ...present, ...changes } : present)),
  }));

/** The service's list has lost it too, so everything after it has moved up. */
export const removeItem = (item: GalleryItem): void =>
  galleryStore.setState(({ items, offset }) => {
    const left = items.filter((present) => keyOfEntry(present) !== keyOfEntry(item));
    return { items: left, offset: Math.max(0, offset - (items.length - left.length)) };
  });

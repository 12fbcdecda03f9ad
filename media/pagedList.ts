// The service's list of pictures and films, as far as a screen has it: newest first, page by page.

import type { StoreApi } from 'zustand';
import type { TextKey } from '~/foundation/format/translate';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { isBeingDeleted } from './deleteMedia';
import type { GalleryPage, GalleryPageRequest, GalleryPageSize } from './galleryApi';
import { keyOfEntry } from './gridEntry';
import type { GalleryItem } from './types';

export interface PagedList {
  items: readonly GalleryItem[];
  /** How many entries of the service's list have arrived, from its beginning. With none, that is asked for next. */
  offset: number;
  hasMore: boolean;
  isLoading: boolean;
  /** Something was answered, well or not. */
  hasLoaded: boolean;
  /** What was asked for last didn't come. */
  hasFailed: boolean;
}

export const UNLOADED_PAGED_LIST: PagedList = {
  items: [],
  offset: 0,
  hasMore: true,
  isLoading: false,
  hasLoaded: false,
  hasFailed: false,
};

const itemKeysOf = (items: readonly GalleryItem[]) => new Set(items.map(keyOfEntry));

/** An entry that comes again stays in its place and takes its latest values. */
const mergeItems = (...lists: (readonly GalleryItem[])[]) => [
  ...new Map(lists.flat().map((item) => [keyOfEntry(item), item])).values(),
];

interface PagedListOptions {
  store: Pick<StoreApi<PagedList>, 'getState' | 'setState'>;
  pageSize: GalleryPageSize;
  fetchPage: (page: Pick<GalleryPageRequest, 'offset' | 'takeCount'>) => Promise<GalleryPage>;
  /** Said of a failure that the service doesn't explain. */
  failureText?: TextKey;
}

export function createPagedList({ store, pageSize, fetchPage, failureText }: PagedListOptions) {
  /** Every new question makes the answers to earlier ones worthless. */
  let latest = 0;
  /** What was removed while the latest question was on its way: the answer may still have it. */
  const removed = new Set<string>();

  /** Rejects when no answer came to the latest question. */
  async function load(
    request: () => Promise<GalleryPage>,
    receive: (page: GalleryPage, present: PagedList) => Pick<PagedList, 'items' | 'offset' | 'hasMore'>,
  ): Promise<true> {
    const ownNumber = ++latest;
    const isLatest = () => ownNumber === latest;
    removed.clear();
    store.setState({ isLoading: true, hasFailed: false });
    try {
      const page = await request();
      // A page without entries would be asked for over and over.
      const hasMore = page.hasMore && page.media.length > 0;
      const media = page.media.filter((item) => !removed.has(keyOfEntry(item)));
      if (isLatest()) store.setState((present) => receive({ media, hasMore }, present));
    } catch (failure) {
      if (!isLatest()) return true;
      store.setState({ hasFailed: true });
      throw failure;
    } finally {
      if (isLatest()) store.setState({ isLoading: false, hasLoaded: true });
    }
    return true;
  }

  let runningLoad = Promise.resolve(false);

  /** Resolves with false when no answer came. */
  function withFailureToast(loading: Promise<true>): Promise<boolean> {
    runningLoad = loading.catch((failure) => {
      toastFailure(failure, failureText);
      return false;
    });
    return runningLoad;
  }

  const fetchFirst = () => fetchPage({ offset: 0, takeCount: pageSize });

  /** Another list. The present one stays until the answer comes. Rejects when none does. */
  async function loadNewList(request = fetchFirst): Promise<void> {
    store.setState({ offset: 0, hasMore: true });
    await load(request, ({ media, hasMore }) => ({ items: mergeItems(media), offset: media.length, hasMore }));
  }

  /** Nobody has looked at the list for a while, and no answer has come since. */
  let isStale = false;

  /** The same list with what is new on the service. For somebody who looks at it, what is further down stays. */
  function refresh({ isInUse = true } = {}): Promise<boolean> {
    isStale ||= !isInUse;
    const before = store.getState();
    const known = itemKeysOf(before.items);
    store.setState({ offset: 0, hasMore: true });
    return withFailureToast(
      load(fetchFirst, ({ media, hasMore }, { items: present }) => {
        const listed = itemKeysOf(media);
        const isFresh = (item: GalleryItem) => !known.has(keyOfEntry(item)) && !listed.has(keyOfEntry(item));
        const end = present.findIndex((item) => keyOfEntry(item) === media.map(keyOfEntry).at(-1));
        const rest = !isStale && hasMore && end >= 0 ? present.slice(end + 1) : [];
        isStale = false;
        const items = mergeItems(present.filter(isFresh), media, rest);
        return { items, offset: items.length, hasMore: rest.length > 0 ? before.hasMore : hasMore };
      }),
    );
  }

  /**
   * Brings what another device has done, unseen, to somebody who looks at the list's beginning. What happens here meanwhile
   * comes first. Rejects without an answer; then nothing has changed.
   */
  async function refreshInBackground(canRefresh: () => boolean): Promise<void> {
    const before = store.getState();
    if (before.isLoading) return;
    const { media, hasMore } = await fetchFirst();
    const { items, isLoading } = store.getState();
    // A service in trouble may hand out nothing for a moment.
    if (items !== before.items || isLoading || media.length === 0 || !canRefresh()) return;
    store.setState({ items: mergeItems(media), offset: media.length, hasMore, hasFailed: false });
  }

  /** What comes next, be it the first page. Whoever asks while something is on its way hears when he can ask again. */
  async function loadMore(takeCount = pageSize): Promise<boolean> {
    const { isLoading, hasMore, offset, items } = store.getState();
    if (isLoading) return runningLoad;
    if (!hasMore) return false;
    if (offset === 0) return refresh();
    // What is about to go may be gone on the service when it answers, and all that follows has moved up.
    // `back` stays below the size of a page, so that each page brings something new.
    const back = Math.min(offset, items.filter(isBeingDeleted).length, pageSize - 1);
    return withFailureToast(
      load(
        () => fetchPage({ offset: offset - back, takeCount: back > 0 ? pageSize : takeCount }),
        (page, present) => ({
          items: mergeItems(present.items, page.media),
          offset: Math.max(0, Math.min(offset, present.offset) - back + page.media.length),
          hasMore: page.hasMore,
        }),
      ),
    );
  }

  const update = (item: GalleryItem, changes: Partial<GalleryItem>): void =>
    store.setState(({ items }) => ({
      items: items.map((present) => (keyOfEntry(present) === keyOfEntry(item) ? { ...present, ...changes } : present)),
    }));

  /** Made just now, so it heads the service's list too. A page may have brought it already. */
  const add = (item: GalleryItem): void =>
    store.setState(({ items, offset }) =>
      itemKeysOf(items).has(keyOfEntry(item)) ? {} : { items: [item, ...items], offset: offset && offset + 1 },
    );

  /** The service's list has lost it too, so everything after it has moved up. */
  function remove(item: GalleryItem): void {
    removed.add(keyOfEntry(item));
    store.setState(({ items, offset }) => {
      const left = items.filter((present) => keyOfEntry(present) !== keyOfEntry(item));
      return { items: left, offset: Math.max(0, offset - (items.length - left.length)) };
    });
  }

  return { loadNewList: loadNewList, refresh, refreshInBackground: refreshInBackground, loadMore, update, add, remove };
}

// Keeps the list of pictures and films that one screen shows. Loads it from the service page by page, newest first.

import type { StoreApi } from 'zustand';
import type { TextKey } from '~/foundation/format/translate';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { isBeingDeleted, onMediaDeleted, removeTogether } from './deleteMedia';
import type { GalleryPage, GalleryPageRequest, GalleryPageSize } from './galleryApi';
import { keyOfEntry } from './gridEntry';
import type { GalleryItem } from './types';

/** The pictures and films that a screen has loaded, and whether there are more. */
export interface PagedList {
  items: readonly GalleryItem[];
  /** How many entries of the service's list have arrived, from its beginning. At 0, the first page is loaded next. */
  offset: number;
  hasMore: boolean;
  isLoading: boolean;
  /** True after the first response or failure. */
  hasLoaded: boolean;
  /** The latest request has failed. */
  hasFailed: boolean;
}

/** A list of pictures and films before its first page has been requested. */
export const UNLOADED_PAGED_LIST: PagedList = {
  items: [],
  offset: 0,
  hasMore: true,
  isLoading: false,
  hasLoaded: false,
  hasFailed: false,
};

const itemKeysOf = (items: readonly GalleryItem[]) => new Set(items.map(keyOfEntry));

/** Merges lists. An entry that comes again keeps its place and gets its latest values. */
const mergeItems = (...lists: (readonly GalleryItem[])[]) => [
  ...new Map(lists.flat().map((item) => [keyOfEntry(item), item])).values(),
];

interface PagedListOptions {
  store: Pick<StoreApi<PagedList>, 'getState' | 'setState'>;
  pageSize: GalleryPageSize;
  fetchPage: (page: Pick<GalleryPageRequest, 'offset' | 'takeCount'>) => Promise<GalleryPage>;
  /** Shown for a failure that the service doesn't explain. */
  failureText?: TextKey;
}

/** Returns the functions that load and change the list of pictures and films in a store. */
export function createPagedList({ store, pageSize, fetchPage, failureText }: PagedListOptions) {
  /** The number of the latest request. Responses to earlier requests are ignored. */
  let latestRequestNumber = 0;
  /** Keys of items that were removed during the latest request, because its response may still contain them. */
  const removed = new Set<string>();
  /** Keys of items that the service has deleted, but the page still shows. `offset` no longer counts them. */
  const gone = new Set<string>();

  /** Sends a request, and updates the list with its response. Rejects if it fails, unless a later request has begun. */
  async function load(
    request: () => Promise<GalleryPage>,
    receive: (page: GalleryPage, present: PagedList) => Pick<PagedList, 'items' | 'offset' | 'hasMore'>,
  ): Promise<true> {
    const ownNumber = ++latestRequestNumber;
    const isLatest = () => ownNumber === latestRequestNumber;
    removed.clear();
    store.setState({ isLoading: true, hasFailed: false });
    try {
      const page = await request();
      // A page without entries ends the list. Otherwise it would be requested again and again.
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

  /** Shows a toast if loading fails, and resolves with false then. */
  function withFailureToast(loading: Promise<true>): Promise<boolean> {
    runningLoad = loading.catch((failure) => {
      toastFailure(failure, failureText);
      return false;
    });
    return runningLoad;
  }

  const fetchFirst = () => fetchPage({ offset: 0, takeCount: pageSize });

  /**
   * Replaces the list, for example after a change of the filters. Keeps the old items until the response arrives.
   * Rejects if the request fails.
   */
  async function loadNewList(request = fetchFirst): Promise<void> {
    store.setState({ offset: 0, hasMore: true });
    await load(request, ({ media, hasMore }) => ({ items: mergeItems(media), offset: media.length, hasMore }));
  }

  const keepRest = () => false;
  /**
   * Tells whether the list can be cut to its first page. False unless the user hasn't looked at the list for a while,
   * and no refresh has succeeded since.
   */
  let canCut = keepRest;

  /**
   * Loads the beginning of the list again. The items further down stay, unless `canCutNow` returns true when the
   * response arrives.
   */
  function refresh(canCutNow = canCut): Promise<boolean> {
    canCut = canCutNow;
    const before = store.getState();
    const known = itemKeysOf(before.items);
    store.setState({ offset: 0, hasMore: true });
    return withFailureToast(
      load(fetchFirst, ({ media, hasMore }, { items: present }) => {
        const listed = itemKeysOf(media);
        const isFresh = (item: GalleryItem) => !known.has(keyOfEntry(item)) && !listed.has(keyOfEntry(item));
        const end = present.findIndex((item) => keyOfEntry(item) === media.map(keyOfEntry).at(-1));
        const rest = !canCut() && hasMore && end >= 0 ? present.slice(end + 1) : [];
        canCut = keepRest;
        const items = mergeItems(present.filter(isFresh), media, rest);
        const offset = items.filter((item) => !gone.has(keyOfEntry(item))).length;
        return { items, offset, hasMore: rest.length > 0 ? before.hasMore : hasMore };
      }),
    );
  }

  /**
   * Refreshes the list without a loading sign, to show what was made on other devices. Ignores the response if the list
   * has changed in the meantime, or if the user is deleting items, because the others would move. Rejects if the request
   * fails, and leaves the list as it is then.
   */
  async function refreshInBackground(canRefresh: () => boolean): Promise<void> {
    const before = store.getState();
    if (before.isLoading) return;
    const { media, hasMore } = await fetchFirst();
    const { items, isLoading } = store.getState();
    // A service in trouble may send an empty list for a moment.
    if (items !== before.items || isLoading || media.length === 0 || items.some(isBeingDeleted) || !canRefresh())
      return;
    store.setState({ items: mergeItems(media), offset: media.length, hasMore, hasFailed: false });
  }

  /**
   * Loads the next page of the list, or the first page if none is loaded. If another request is running, only waits for
   * its end.
   */
  async function loadMore(takeCount = pageSize): Promise<boolean> {
    const { isLoading, hasMore, offset, items } = store.getState();
    if (isLoading) return runningLoad;
    if (!hasMore) return false;
    if (offset === 0) return refresh();
    // While items are being deleted, the service may have removed them from its list before it responds. All later
    // entries then move up, so the request begins `back` entries earlier. Otherwise it would skip entries. `back` stays
    // below the size of a page, so that each page brings something new.
    const uncertain = items.filter((item) => isBeingDeleted(item) && !gone.has(keyOfEntry(item)));
    const back = Math.min(offset, uncertain.length, pageSize - 1);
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

  /**
   * Adds a new item to the beginning of the list, where the service's list has it, too. Does nothing if a loaded page
   * already contains the item.
   */
  const add = (item: GalleryItem): void =>
    store.setState(({ items, offset }) =>
      itemKeysOf(items).has(keyOfEntry(item)) ? {} : { items: [item, ...items], offset: offset && offset + 1 },
    );

  /** Removes an item that the service's list no longer has. All later entries have moved up, so `offset` decreases. */
  function remove(item: GalleryItem): void {
    removed.add(keyOfEntry(item));
    store.setState(({ items, offset }) => {
      const left = items.filter((present) => keyOfEntry(present) !== keyOfEntry(item));
      const isCounted = !gone.delete(keyOfEntry(item)) && left.length < items.length;
      return { items: left, offset: Math.max(0, offset - Number(isCounted)) };
    });
  }

  /** Removes an item after the service has deleted it. The page shows it until all deleted items leave together. */
  function removeDeleted(item: GalleryItem): void {
    const key = keyOfEntry(item);
    if (itemKeysOf(store.getState().items).has(key)) {
      gone.add(key);
      store.setState(({ offset }) => ({ offset: Math.max(0, offset - 1) }));
    }
    removed.add(key);
    removeTogether(() => remove(item));
  }
  onMediaDeleted(removeDeleted);

  return { loadNewList, refresh, refreshInBackground, loadMore, update, add, remove };
}

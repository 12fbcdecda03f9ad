// The list of the user's pictures in the studio.
import { create } from 'zustand';
import { getGalleryPage } from '../galleryApi';
import { createPagedList, type PagedList, UNLOADED_PAGED_LIST } from '../pagedList';
import type { GalleryItem } from '../types';
import { studioStore } from './studioStore';

/** The finished pictures that the studio has loaded. */
export const pictureStore = create<PagedList>(() => UNLOADED_PAGED_LIST);

const list = createPagedList({
  store: pictureStore,
  pageSize: 25,
  fetchPage: (page) => getGalleryPage({ ...page, isImage: true }),
  failureText: 'common:error',
});

/** The functions that load the studio's list of finished pictures, and change it on the page, not on the service. */
export const {
  refresh: refreshPictures,
  refreshInBackground: refreshPicturesInBackground,
  loadMore: loadMorePictures,
} = list;

/** Adds a finished picture to the studio's list. If the studio is closed, its row in the chat list becomes unread. */
export function addPicture(picture: GalleryItem): void {
  list.add(picture);
  studioStore.setState(({ isOpen }) => ({ hasUnread: !isOpen }));
}

// The user's pictures, as the studio has them.
import { create } from 'zustand';
import { getGalleryPage } from '../galleryApi';
import { createPagedList, type PagedList, UNLOADED_PAGED_LIST } from '../pagedList';
import type { GalleryItem } from '../types';
import { studioStore } from './studioStore';

export const pictureStore = create<PagedList>(() => UNLOADED_PAGED_LIST);

const list = createPagedList({
  store: pictureStore,
  pageSize: 25,
  fetchPage: (page) => getGalleryPage({ ...page, isImage: true }),
  failureText: 'common:error',
});

export const {
  refresh: refreshPictures,
  refreshInBackground: refreshPicturesInBackground,
  loadMore: loadMorePictures,
  remove: removePicture,
} = list;

export function addPicture(picture: GalleryItem): void {
  list.add(picture);
  studioStore.setState(({ isOpen }) => ({ hasUnread: !isOpen }));
}

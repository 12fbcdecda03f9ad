// The user's pictures, as the studio has them.
import { create } from 'zustand';
import { getGalleryPage } from '../galleryApi';
import { EMPTY_LIST, type PagedList, pageThrough } from '../pagedList';
import type { GalleryItem } from '../types';
import { studioStore } from './studioStore';

export const pictureStore = create<PagedList>(() => EMPTY_LIST);

const list = pageThrough({
  store: pictureStore,
  pageSize: 25,
  // `isImage` comes after the spread, so it wins over a field of that name in `page`.
  fetchPage: (page) => getGalleryPage({ ...page, isImage: true }),
  failureText: 'common:error',
});

export const {
  refresh: refreshPictures,
  lookAgain: lookAgainForPictures,
  loadMore: loadMorePictures,
  remove: removePicture,
} = list;

export function addPicture(picture: GalleryItem): void {
  list.add(picture);
  // A picture that arrives while the studio is closed sets the mark. While it is open, the same
  // line clears it. `isOpen` itself is kept, because `setState` merges.
  studioStore.setState(({ isOpen }) => ({ hasUnread: !isOpen }));
}

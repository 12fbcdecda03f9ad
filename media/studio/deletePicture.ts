import { deleteMedia } from '../deleteMedia';
import type { GalleryItem } from '../types';
import { removeDeletedPicture } from './pictureList';

/**
 * Deletes a picture on the service and in the studio's list, unless the user undoes this within a few seconds. Returns
 * false if the press was ignored.
 */
export const deletePicture = (picture: GalleryItem): boolean =>
  deleteMedia(picture, () => removeDeletedPicture(picture), { fallback: 'common:error' });

import { deleteMedia } from '../deleteMedia';
import type { GalleryItem } from '../types';
import { removePicture } from './pictureList';

/** Deletes a picture on the service and in the studio's list, unless the user undoes this within a few seconds. */
export const deletePicture = (picture: GalleryItem): void =>
  deleteMedia(picture, () => removePicture(picture), { fallback: 'common:error' });

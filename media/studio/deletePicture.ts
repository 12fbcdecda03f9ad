import { deleteMedia } from '../deleteMedia';
import type { GalleryItem } from '../types';
import { removePicture } from './pictureList';

/** Deletes a picture on the service, and then removes it from the studio's list. */
export const deletePicture = (picture: GalleryItem): void =>
  deleteMedia(picture, () => removePicture(picture), { fallback: 'common:error' });

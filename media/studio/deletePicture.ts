import { deleteMedia } from '../deleteMedia';
import type { GalleryItem } from '../types';
import { removePicture } from './pictureList';

export const deletePicture = (picture: GalleryItem): void =>
  deleteMedia(picture, () => removePicture(picture), { fallback: 'common:error' });

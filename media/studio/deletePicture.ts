import { deleteMedia } from '../deleteMedia';
import type { GalleryItem } from '../types';
import { removePicture } from './studioStore';

export const deletePicture = (picture: GalleryItem): void =>
  deleteMedia(picture, () => removePicture(picture.id), { fallback: 'common:error' });

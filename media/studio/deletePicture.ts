import { deleteMedia } from '../deleteMedia';
import type { GalleryItem } from '../types';

/**
 * Deletes one of the studio's pictures, unless the user undoes this within a few seconds. Returns false if the press was
 * ignored.
 */
export const deletePicture = (picture: GalleryItem): boolean => deleteMedia(picture, { fallback: 'common:error' });

import { createPhotoStore } from '../photoStore';

/** The user's own photos for films that are not ordered yet. */
export const filmPhotos = createPhotoStore('films');

import { createPhotoStore } from '../photoStore';

/** The photos of the studio's next request, and of those under way. */
export const { storePhoto, keepPhoto, findPhotos, forgetPhotos, forgetPhotosExcept } = createPhotoStore('studio');

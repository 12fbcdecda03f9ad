// Pictures of the gallery as photos for the next request.
import { MAX_IMAGES_PER_EDIT } from '~/foundation/config/appConstants';
import { fetchFile } from '~/foundation/http/fetchFile';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { mediaAddressOf } from '../mediaActions';
import type { GalleryItem } from '../types';
import { attachPhotos, draftOptions, replacePhotos, setMode } from './composer/studioDraft';

async function fetchPhoto(address: string, name: string): Promise<File | undefined> {
  try {
    return await fetchFile(address, name);
  } catch (failure) {
    console.error('Error fetching image to use:', failure);
    toasts.errorToast(translate('common:error_upload_files'));
    return undefined;
  }
}

const photoOf = (item: GalleryItem) => fetchPhoto(mediaAddressOf(item) ?? '', `used-image-${item.id}.png`);

export async function attachPicture(item: GalleryItem): Promise<void> {
  if (draftOptions.getState().photos.length >= MAX_IMAGES_PER_EDIT) {
    toasts.errorToast(translate('chat:too_many_files', { count: MAX_IMAGES_PER_EDIT }));
    return;
  }
  const photo = await photoOf(item);
  if (photo) attachPhotos([photo]);
}

/** A film begins with one photo, so this one takes the place of all others. */
export async function animatePicture(item: GalleryItem): Promise<void> {
  const photo = await photoOf(item);
  if (!photo) return;
  replacePhotos([photo]);
  setMode('animate');
}

/** Whatever lies at an address from outside, as the only photo. */
export async function attachPhotoAt(address: string): Promise<boolean> {
  const photo = await fetchPhoto(address, 'image.png');
  if (photo) replacePhotos([photo]);
  return photo !== undefined;
}

/** The same, shown with all that can be done to it. */
export async function editPhotoAt(address: string): Promise<void> {
  if (await attachPhotoAt(address)) draftOptions.setState({ isEditing: true });
}

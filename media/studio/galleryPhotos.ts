// Pictures of the gallery as photos for the next request.
import { maxPicturesOf } from '~/attachments/attachmentRules';
import { registerFileLoading } from '~/attachments/attachments';
import { assertIsPicture, fetchFile } from '~/foundation/http/fetchFile';
import { translate } from '~/foundation/shell/language';
import { rasterizeIfSvg } from '~/foundation/ui/pictures/safePicture';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { mediaAddressOf } from '../mediaActions';
import type { GalleryItem } from '../types';
import {
  attachPhotoInAnimateMode,
  attachPhotos,
  draftOptionsStore,
  readDraftPhotos,
  replacePhotos,
} from './composer/studioDraft';
import { STUDIO_DRAFT_KEY } from './studioStore';

/** Hosts call their files whatever they like: what can be drawn is a picture, and nothing else. */
async function fetchPicture(address: string, name: string): Promise<File> {
  const file = await fetchFile(address, name);
  if (file.type.startsWith('image/')) return rasterizeIfSvg(file);
  await assertIsPicture(file);
  return new File([file], name, { type: 'image/png' });
}

async function fetchPhoto(address: string, name: string): Promise<File | undefined> {
  try {
    return await registerFileLoading(STUDIO_DRAFT_KEY, fetchPicture(address, name));
  } catch (failure) {
    console.error('Error fetching image to use:', failure);
    toasts.errorToast(translate('common:error_upload_files'));
    return undefined;
  }
}

let latest = {};

/** Of several that are to be the only photo the last one named counts, however long it takes. */
async function ignoreUnlessLatest(fetched: Promise<File | undefined>): Promise<File | undefined> {
  const own = {};
  latest = own;
  const photo = await fetched;
  return latest === own ? photo : undefined;
}

async function replaceWith(fetched: Promise<File | undefined>): Promise<boolean> {
  const photo = await ignoreUnlessLatest(fetched);
  if (photo) replacePhotos([photo]);
  return photo !== undefined;
}

const fetchPhotoOf = (item: GalleryItem) => fetchPhoto(mediaAddressOf(item) ?? '', `used-image-${item.id}.png`);

export async function attachPicture(item: GalleryItem): Promise<void> {
  const count = maxPicturesOf('image');
  if (readDraftPhotos().length >= count) {
    toasts.errorToast(translate('chat:too_many_files', { count }));
    return;
  }
  const photo = await fetchPhotoOf(item);
  if (photo) attachPhotos([photo]);
}

export async function attachPictureInAnimateMode(item: GalleryItem): Promise<void> {
  const photo = await ignoreUnlessLatest(fetchPhotoOf(item));
  if (photo) attachPhotoInAnimateMode(photo);
}

/** Whatever lies at an address from outside, as the only photo. */
export const replacePhotosFromAddress = (address: string): Promise<boolean> =>
  replaceWith(fetchPhoto(address, 'image.png'));

/** The same, shown with all that can be done to it. */
export async function openInPhotoEditor(address: string): Promise<void> {
  if (await replacePhotosFromAddress(address)) draftOptionsStore.setState({ isEditing: true });
}

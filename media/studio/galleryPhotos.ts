// Attaches pictures from the gallery to the studio's next request.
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

/**
 * Fetches a picture. Some hosts send a wrong file type, so a file without the type of a picture is accepted if the
 * browser can draw it.
 */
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

/**
 * Returns the loaded photo, or undefined if loading has failed. Also returns undefined if the user has chosen another
 * photo in the meantime, because a photo that loads slowly must not replace one that the user chose later.
 */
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

/** Attaches one of the user's finished pictures to the studio's next request. */
export async function attachPicture(item: GalleryItem): Promise<void> {
  const count = maxPicturesOf('image');
  if (readDraftPhotos().length >= count) {
    toasts.errorToast(translate('chat:too_many_files', { count }));
    return;
  }
  const photo = await fetchPhotoOf(item);
  if (photo) attachPhotos([photo]);
}

/** Attaches a picture in place of the studio's other photos, and chooses the mode that makes a film of it. */
export async function attachPictureInAnimateMode(item: GalleryItem): Promise<void> {
  const photo = await ignoreUnlessLatest(fetchPhotoOf(item));
  if (photo) attachPhotoInAnimateMode(photo);
}

/**
 * Attaches the picture at this address in place of all other photos. Returns false if loading has failed, or if the
 * user has chosen another photo in the meantime.
 */
export const replacePhotosFromAddress = (address: string): Promise<boolean> =>
  replaceWith(fetchPhoto(address, 'image.png'));

/** Attaches the picture at this address in place of all other photos, and opens it in the photo editor. */
export async function openInPhotoEditor(address: string): Promise<void> {
  if (await replacePhotosFromAddress(address)) draftOptionsStore.setState({ isEditing: true });
}

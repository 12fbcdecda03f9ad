// Sends one order to the service, and turns the response into a picture.
import { isRemotePhoto, type Photo, photoFilesOf } from '~/attachments/keptFiles';
import { recognizeImage } from '~/foundation/api/fileApi';
import { IMAGE_CHAT_ID } from '~/foundation/config/appConstants';
import type { RequestOptions } from '~/foundation/http/httpClient';
import { HttpError } from '~/foundation/http/httpError';
import { currentLanguage } from '~/foundation/shell/language';
import { generateImage, type ImageResult, mergeImages, requestImageButtonAction } from '../imageApi';
import type { GalleryItem } from '../types';
import type { PictureOrder } from './pictureRequests';

async function sendTask({ task, prompt }: PictureOrder, photos: readonly Photo[], options: RequestOptions) {
  const lang = currentLanguage();
  const files = photoFilesOf(photos);
  switch (task.kind) {
    case 'create': {
      const results = await generateImage({ ...task, prompt });
      return results.find(({ error }) => error?.message) ?? results[0];
    }
    case 'edit': {
      const imageUrls = photos.filter(isRemotePhoto).map(({ url }) => url);
      return recognizeImage(
        { ...task, chatContextId: IMAGE_CHAT_ID, lang, files, imageUrls, caption: prompt },
        options,
      );
    }
    case 'merge':
      return mergeImages({ ...task, files, lang, caption: prompt }, options);
    case 'fit':
      return mergeImages({ ...task, files: task.isReversed ? [...files].reverse() : files, lang }, options);
    case 'button':
      return requestImageButtonAction({ buttonType: task.buttonType, buttonMessageId: task.buttonMessageId });
  }
}

/**
 * Sends an order and returns the finished picture. Returns undefined if the service has made the picture, but its
 * response doesn't contain the picture's id. Rejects if the response contains no picture. If the response is empty, or
 * has an id but no error, it counts as lost, because the service may have made the picture.
 */
export async function requestOrderedPicture(
  order: PictureOrder,
  photos: readonly Photo[],
  options: RequestOptions = {},
): Promise<GalleryItem | undefined> {
  const result: ImageResult | undefined = await sendTask(order, photos, options);
  // Even a response with a successful status can contain an error in place of the picture.
  if (!result?.imageUrl || result.error?.message) {
    const isRefused = result && (result.error || pictureIdOf(result) === undefined);
    throw new HttpError(422, result?.error, Boolean(isRefused));
  }
  return toPicture(order, result);
}

/** Returns the picture's id. If `id` is missing, `buttonMessageId` is used, because both are the same number. */
function pictureIdOf({ id, buttonMessageId }: ImageResult): number | undefined {
  const number = Number(id ?? buttonMessageId ?? Number.NaN);
  return Number.isSafeInteger(number) && number > 0 ? number : undefined;
}

function toPicture(order: PictureOrder, result: ImageResult): GalleryItem | undefined {
  const { task, prompt, maker, title, aspectRatio } = order;
  const { imageGenerationType } = result;
  const id = pictureIdOf(result);
  if (id === undefined) return undefined;
  return {
    id,
    mediaType: 'image',
    imageUrl: result.imageUrl,
    imageUrl500px: result.imageUrl,
    prompt,
    aspectRatio,
    imageGenerationType,
    // The page shows a picture's `title` instead of the model's name. A title is needed if the user hasn't chosen a
    // model (for a face swap or a try-on), or if the response doesn't name the model.
    title: task.kind === 'fit' || !imageGenerationType ? (maker ?? title) : undefined,
    buttons: result.buttons ?? [],
    buttonId: result.buttonMessageId,
    createdAt: new Date(),
  };
}

// Requests that make, change and delete pictures.
import { appConfig } from '~/foundation/config/appConfig';
import { httpClient, type RequestOptions } from '~/foundation/http/httpClient';
import type { MergeType } from './imageModelRules';

/** The platform code of the website. Requests from the studio's composer contain this code even in the phone app. */
const FROM_SITE = 1;

/**
 * Limits how many pictures one browser tab can have in progress. A single request to several models may exceed the
 * limit. Try-ons, face swaps and the buttons of finished pictures aren't limited.
 */
export const MAX_CONCURRENT_GENERATIONS = 4;

/** A picture in the service's response to an order, or the reason why it failed. */
export interface ImageResult {
  /** Only pictures that are made from text have an id. */
  id?: number;
  imageUrl?: string;
  buttons?: string[];
  /** Identifies the picture in the request that a click on one of its buttons sends. */
  buttonMessageId?: string | number;
  imageGenerationType?: string;
  description?: string;
  /** Set when this picture failed. */
  error?: { message?: string };
}

interface ImageRequest {
  model: string;
  prompt: string;
  /** Lets the service improve the prompt first. */
  isImprovedPrompt: boolean;
  /** The code of the user's platform, if the request begins in a chat. Without this code, `FROM_SITE` is sent. */
  from?: number;
}

/** Makes pictures. The request contains no aspect ratio, because the service takes it from the user's settings. */
export function generateImage({ model, prompt, isImprovedPrompt, from }: ImageRequest) {
  const [generationType, ...version] = model.split('-');
  return httpClient.postData<ImageResult[]>('/image/generate', {
    text: prompt,
    from: from ?? FROM_SITE,
    generationType,
    // The model's version, such as "3" in "DALLE-3". If the model has no version, requests from a chat contain an empty
    // `version`, and other requests contain none. The service accepts both.
    version: version.join('-') || (from && ''),
    isImprovedPrompt,
    isInternational: appConfig.IS_INTERNATIONAL,
  });
}

interface ButtonRequest {
  /** The button's value, such as "U2", "🔄" or "repeat". */
  buttonType: string;
  buttonMessageId: string | number;
}

/** Makes the picture that a button of a finished picture offers, such as a variation. */
export const requestImageButtonAction = (request: ButtonRequest) =>
  httpClient.postData<ImageResult>('/image/regenerate', {
    ...request,
    from: FROM_SITE,
    isInternational: appConfig.IS_INTERNATIONAL,
  });

interface MergeRequest {
  type: MergeType;
  /** Up to four. In a face swap or a try-on, the position of a file decides what it is used for. */
  files: readonly File[];
  lang: string;
  caption?: string;
  /**
   * The code of the user's platform, if the request begins in a chat or in the photo editor. Without this code,
   * `FROM_SITE` is sent.
   */
  from?: number;
}

/** Makes one picture from several photos. This can be a face swap or a try-on of clothes, too. */
export function mergeImages(request: MergeRequest, options?: RequestOptions) {
  const { type, files, lang, caption, from = FROM_SITE } = request;
  const [first, ...others] = files;
  const form = new FormData();
  if (first) form.append('images', first);
  form.append('lang', lang);
  form.append('from', String(from));
  form.append('type', type);
  form.append('isInternational', String(appConfig.IS_INTERNATIONAL));
  for (const file of others) form.append('images', file);
  if (caption && type.includes('merge')) form.append('caption', caption);
  return httpClient.postData<ImageResult>('/file/merge', form, options);
}

export const deleteImage = (id: number) => httpClient.deleteData('/image', { id });

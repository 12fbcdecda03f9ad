// Making, changing and deleting pictures.
import { appConfig } from '~/foundation/config/appConfig';
import { httpClient, type SendOptions } from '~/foundation/http/httpClient';
import type { MergeType } from './imageModelRules';

/** The service counts the studio as part of the site, in the phone application too. */
const FROM_SITE = 1;

/** How many pictures may be in the making. */
export const MAX_CONCURRENT_GENERATIONS = 4;

export interface ImageResult {
  /** Only pictures made from words have one. */
  id?: number;
  imageUrl?: string;
  buttons?: string[];
  /** Names the picture in a button's request. */
  buttonMessageId?: string | number;
  imageGenerationType?: string;
  description?: string;
  /** Set when this picture failed. */
  error?: { message?: string };
}

interface ImageRequest {
  model: string;
  prompt: string;
  /** Lets the service put the description into better words first. */
  isImprovedPrompt: boolean;
  /** The kind of client, where the request began in a chat. */
  from?: number;
}

/** The picture's shape is no part of the request: the service takes the one that the user's settings hold. */
export function generateImage({ model, prompt, isImprovedPrompt, from }: ImageRequest) {
  const [generationType, ...version] = model.split('-');
  return httpClient.postData<ImageResult[]>('/image/generate', {
    text: prompt,
    from: from ?? FROM_SITE,
    generationType,
    // A chat names it also where there is none.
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

export const regenerateImage = (request: ButtonRequest) =>
  httpClient.postData<ImageResult>('/image/regenerate', {
    ...request,
    from: FROM_SITE,
    isInternational: appConfig.IS_INTERNATIONAL,
  });

interface MergeRequest {
  type: MergeType;
  /** Up to four. In a face swap or a fitting each has its part, by its place. */
  files: readonly File[];
  lang: string;
  caption?: string;
  /** The kind of client, where the request began in a chat. */
  from?: number;
}

export function mergeImages(request: MergeRequest, options?: SendOptions) {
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

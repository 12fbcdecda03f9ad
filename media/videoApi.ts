// Requests that order films and ask for their status. The service responds to an order at once, with only the film's
// id.
import { appConfig } from '~/foundation/config/appConfig';
import { getPlatformCode } from '~/foundation/config/platformInfo';
import { httpClient } from '~/foundation/http/httpClient';

/**
 * The film's description and the user's settings for it. Settings without a value are left out of the request. Stored
 * in local storage as part of `FilmOrder`, so the fields must keep their names.
 */
export interface VideoOrder {
  prompt: string;
  model: string;
  /** The number of seconds, as text. */
  duration: string;
  aspectRatio?: string | null;
  cameraControl?: string | null;
  isCameraFixed?: boolean | null;
}

/** What the service tells about an ordered film: its status, and its address once it is finished. */
export interface VideoStatus {
  /** Empty until the film is finished. */
  videoUrl?: string | null;
  /** The model, as the service names it. */
  videoGenerationType?: string;
  /** "IN_PROGRESS", "COMPLETED", or a status that this client doesn't know yet. */
  status?: string | null;
  previewUrl?: string;
}

interface OrderedVideo {
  id: number;
}

/** Orders a film from a description, or from a picture that the service already has. */
export const createVideo = (order: VideoOrder, imageUrl?: string) =>
  httpClient.postData<OrderedVideo>('/video', {
    promt: order.prompt,
    modelVersion: order.model,
    generationType: imageUrl ? 'image-to-video' : 'text-to-video',
    from: getPlatformCode(),
    duration: order.duration,
    aspectRatio: order.aspectRatio ?? undefined,
    cameraControl: order.cameraControl ?? undefined,
    seedanceCameraFixed: order.isCameraFixed ?? undefined,
    imageUrl,
    isInternational: appConfig.IS_INTERNATIONAL,
  });

/** Orders a film from the user's own photos. The film begins with the first photo and ends with the second. */
export function createVideoFromFile(order: VideoOrder, [image, tailImage]: readonly [File, File?], lang: string) {
  const form = new FormData();
  form.append('promt', order.prompt);
  form.append('modelVersion', order.model);
  form.append('generationType', 'image-to-video');
  form.append('from', String(getPlatformCode()));
  form.append('duration', order.duration);
  form.append('image', image);
  if (order.aspectRatio) form.append('aspectRatio', order.aspectRatio);
  if (order.cameraControl) form.append('cameraControl', order.cameraControl);
  if (tailImage) form.append('tailImage', tailImage);
  form.append('lang', lang);
  if (typeof order.isCameraFixed === 'boolean') form.append('seedanceCameraFixed', String(order.isCameraFixed));
  return httpClient.postData<OrderedVideo>('/video', form);
}

/** Orders the same film once more. */
export const regenerateVideo = (id: number) =>
  httpClient.postData<OrderedVideo>('/video/regenerate', { id, isInternational: appConfig.IS_INTERNATIONAL });

/** Asks the service whether a film is finished. */
export const getVideoStatus = (id: number) =>
  httpClient.getData<VideoStatus>(`/video/${id}?isInternational=${appConfig.IS_INTERNATIONAL}`);

export const deleteVideo = (id: number) => httpClient.deleteData('/video', { id });

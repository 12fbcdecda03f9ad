// Requests for the gallery, which contains the user's pictures and films.
import { httpClient } from '~/foundation/http/httpClient';
import type { GalleryItem, MediaType } from './types';

/** How many entries one request asks for. The service may reject any other number. */
export type GalleryPageSize = 25 | 20 | 1;

/** Says which of the user's pictures and films the service returns. */
export interface GalleryPageRequest {
  /** How many entries to skip. */
  offset: number;
  takeCount: GalleryPageSize;
  isImage?: true;
  isVideo?: true;
  isFavorite?: true;
  /** Only entries whose prompts contain this text. */
  prompt?: string;
}

/** One response of the service with some of the user's pictures and films. */
export interface GalleryPage {
  /** Newest first. */
  media: GalleryItem[];
  hasMore: boolean;
}

interface ServerEntry extends Omit<GalleryItem, 'mediaType'> {
  mediaType?: MediaType;
}

/**
 * Removes fields that are null. If an entry has no media type, the field "videoUrl" marks the entry as a film, even if
 * the field is empty. But a response to a request for pictures contains only pictures.
 */
const toGalleryItem = (entry: ServerEntry, isImage = false): GalleryItem => ({
  ...(Object.fromEntries(Object.entries(entry).filter(([, value]) => value !== null)) as Partial<GalleryItem>),
  id: entry.id,
  mediaType: isImage ? 'image' : (entry.mediaType ?? ('videoUrl' in entry ? 'video' : 'image')),
});

/** Returns the newest entries. `getGalleryPage` also returns further pages, and can filter them. */
export const getGallery = async (options?: RequestInit): Promise<GalleryItem[]> =>
  (await httpClient.getData<{ media: ServerEntry[] }>('/gallery', options)).media.map((entry) => toGalleryItem(entry));

const highestIds = new Map<MediaType, number>();

/**
 * Returns the highest id of the pictures or films that `getGalleryPage` has returned since the last reload. The result
 * of a later order has a higher id, and is recognised by this.
 */
export const highestKnownId = (mediaType: MediaType): number | undefined => highestIds.get(mediaType);

/** Loads one page of the user's pictures and films. `request` can filter them. */
export async function getGalleryPage(request: GalleryPageRequest): Promise<GalleryPage> {
  const answer = await httpClient.postData<{ media: ServerEntry[]; hasMore: boolean }>('/gallery', request);
  const media = answer.media.map((entry) => toGalleryItem(entry, request.isImage));
  for (const { id, mediaType } of media) highestIds.set(mediaType, Math.max(id, highestIds.get(mediaType) ?? 0));
  return { media, hasMore: answer.hasMore };
}

/** Returns the id as `videoId` or `imageId`, the names that requests to other addresses than `/gallery` need. */
const idFieldOf = ({ id, mediaType }: GalleryItem) => (mediaType === 'video' ? { videoId: id } : { imageId: id });

/** Makes an entry a favourite, or takes that mark away. */
export const toggleFavorite = (item: GalleryItem) =>
  httpClient.postData<unknown>('/user/favorite-media', idFieldOf(item));

/**
 * Returns the newest entry for which `isWanted` is true. Loads the gallery page by page, and returns undefined if the
 * entry isn't found among about `limit` entries.
 */
export async function findEntry(
  request: Omit<GalleryPageRequest, 'offset'>,
  isWanted: (entry: GalleryItem) => boolean,
  limit = Number.POSITIVE_INFINITY,
): Promise<GalleryItem | undefined> {
  for (let offset = 0; offset < limit; ) {
    const { media, hasMore } = await getGalleryPage({ ...request, offset });
    const found = media.find(isWanted);
    if (found || !hasMore || media.length === 0) return found;
    offset += media.length;
  }
  return undefined;
}

/** Tells whether an item is a favourite. Searches all favourites, because the service can't return a single entry. */
export const fetchIsFavorite = async ({ id, mediaType }: GalleryItem): Promise<boolean> =>
  Boolean(
    await findEntry({ takeCount: 20, isFavorite: true }, (entry) => entry.id === id && entry.mediaType === mediaType),
  );

/** Asks the service's bot to send the picture or film to the user in Telegram. */
export const sendMediaToTelegram = (item: GalleryItem) =>
  httpClient.postData<unknown>('/user/send-media-telegram', idFieldOf(item));

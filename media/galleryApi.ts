// The user's pictures and films on the service.
import { httpClient } from '~/foundation/http/httpClient';
import type { GalleryItem, MediaType } from './types';

/** The service may reject any other size. */
export type GalleryPageSize = 25 | 20 | 1;

export interface GalleryPageRequest {
  /** How many entries to skip. */
  offset: number;
  takeCount: GalleryPageSize;
  isImage?: true;
  isVideo?: true;
  isFavorite?: true;
  /** Only entries whose description has these words. */
  prompt?: string;
}

export interface GalleryPage {
  /** Newest first. */
  media: GalleryItem[];
  hasMore: boolean;
}

interface ServerEntry extends Omit<GalleryItem, 'mediaType'> {
  mediaType?: MediaType;
}

/** What is empty is nothing. An entry may not say what it is: a film has a "videoUrl", even one that is still empty. */
const toGalleryItem = (entry: ServerEntry): GalleryItem => ({
  ...(Object.fromEntries(Object.entries(entry).filter(([, value]) => value !== null)) as Partial<GalleryItem>),
  id: entry.id,
  mediaType: entry.mediaType ?? ('videoUrl' in entry ? 'video' : 'image'),
});

export const getGallery = async (options?: RequestInit): Promise<GalleryItem[]> =>
  (await httpClient.getData<{ media: ServerEntry[] }>('/gallery', options)).media.map(toGalleryItem);

const highestIds = new Map<MediaType, number>();

/** Of the entries that this page has been shown. */
export const highestKnownId = (mediaType: MediaType): number | undefined => highestIds.get(mediaType);

export async function getGalleryPage(request: GalleryPageRequest): Promise<GalleryPage> {
  const answer = await httpClient.postData<{ media: ServerEntry[]; hasMore: boolean }>('/gallery', request);
  const media = answer.media.map(toGalleryItem);
  for (const { id, mediaType } of media) highestIds.set(mediaType, Math.max(id, highestIds.get(mediaType) ?? 0));
  return { media, hasMore: answer.hasMore };
}

/** How the service names an entry outside of the gallery. */
const idFieldOf = ({ id, mediaType }: GalleryItem) => (mediaType === 'video' ? { videoId: id } : { imageId: id });

/** Marks an entry, or takes its mark away. */
export const toggleFavorite = (item: GalleryItem) =>
  httpClient.postData<unknown>('/user/favorite-media', idFieldOf(item));

/** Searches the gallery page by page, from its newest entry to the end or to `limit`. */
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

/** The service tells of no entry alone, so it is looked for among the favourites. */
export const fetchIsFavorite = async ({ id, mediaType }: GalleryItem): Promise<boolean> =>
  Boolean(
    await findEntry({ takeCount: 20, isFavorite: true }, (entry) => entry.id === id && entry.mediaType === mediaType),
  );

export const sendMediaToTelegram = (item: GalleryItem) =>
  httpClient.postData<unknown>('/user/send-media-telegram', idFieldOf(item));

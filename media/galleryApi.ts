// The user's pictures and films on the service.
import { httpClient } from '~/foundation/http/httpClient';
import type { GalleryItem, MediaType } from './types';

export interface GalleryPageRequest {
  /** How many entries to skip. */
  offset: number;
  takeCount: number;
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
const toItem = (entry: ServerEntry): GalleryItem => ({
  ...(Object.fromEntries(Object.entries(entry).filter(([, value]) => value !== null)) as Partial<GalleryItem>),
  id: entry.id,
  mediaType: entry.mediaType ?? ('videoUrl' in entry ? 'video' : 'image'),
});

export const getGallery = async (options?: RequestInit): Promise<GalleryItem[]> =>
  (await httpClient.getData<{ media: ServerEntry[] }>('/gallery', options)).media.map(toItem);

const highestIds = new Map<MediaType, number>();

/** Of the entries that this page has been shown. */
export const highestKnownId = (mediaType: MediaType): number | undefined => highestIds.get(mediaType);

export async function getGalleryPage(request: GalleryPageRequest): Promise<GalleryPage> {
  const answer = await httpClient.postData<{ media: ServerEntry[]; hasMore: boolean }>('/gallery', request);
  const media = answer.media.map(toItem);
  for (const { id, mediaType } of media) highestIds.set(mediaType, Math.max(id, highestIds.get(mediaType) ?? 0));
  return { media, hasMore: answer.hasMore };
}

/** How the service names an entry outside of the gallery. */
const reference = ({ id, mediaType }: GalleryItem) => (mediaType === 'video' ? { videoId: id } : { imageId: id });

/** Marks an entry, or takes its mark away. */
export const toggleFavorite = (item: GalleryItem) =>
  httpClient.postData<unknown>('/user/favorite-media', reference(item));

const FAVORITES_AT_ONCE = 50;

/** The service tells of no entry alone, so it is looked for among the favourites. */
export async function hasMark({ id, mediaType }: GalleryItem): Promise<boolean> {
  for (let offset = 0; ; ) {
    const { media, hasMore } = await getGalleryPage({ offset, takeCount: FAVORITES_AT_ONCE, isFavorite: true });
    if (media.some((entry) => entry.id === id && entry.mediaType === mediaType)) return true;
    if (!hasMore || media.length === 0) return false;
    offset += media.length;
  }
}

export const sendMediaToTelegram = (item: GalleryItem) =>
  httpClient.postData<unknown>('/user/send-media-telegram', reference(item));

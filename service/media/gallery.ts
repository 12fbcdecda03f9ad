// The routes for the gallery, which contains all pictures and films of an account.
import { Hono } from 'hono';
import { z } from 'zod';
import { requireSession } from '../account/sessions';
import { ServiceFailure } from '../failure';
import { readBody } from '../request';
import type { Account, ServiceEnv, ServiceState } from '../state';
import type { StoredMedia } from '../types';
import { removePicture } from './pictures';

let lastMediaId = 5000;

/** Adds a picture or film to an account's gallery, and returns the new entry. */
export function addToGallery(
  account: Account,
  media: Omit<StoredMedia, 'id' | 'createdAt' | 'isFavorite'>,
): StoredMedia {
  lastMediaId += 1;
  const kept = { id: lastMediaId, createdAt: new Date().toISOString(), isFavorite: false, ...media };
  account.gallery.unshift(kept);
  return kept;
}

const pageRequest = z.object({
  offset: z.number().int().min(0),
  takeCount: z.literal([25, 20, 1]),
  isImage: z.boolean().optional(),
  isVideo: z.boolean().optional(),
  isFavorite: z.boolean().optional(),
  prompt: z.string().optional(),
});

const reference = z.union([z.strictObject({ imageId: z.number() }), z.strictObject({ videoId: z.number() })]);

/** Removes `mediaType`, which responses to `POST /gallery` don't contain. The client knows films by `videoUrl`. */
const withoutType = ({ mediaType: _told, ...media }: StoredMedia) => media;

/** Returns a picture or film from an account's gallery. Throws if it isn't there. */
export function findMedia({ gallery }: Account, wanted: z.infer<typeof reference>): StoredMedia {
  const [mediaType, id] = 'imageId' in wanted ? ['image', wanted.imageId] : ['video', wanted.videoId];
  const media = gallery.find((candidate) => candidate.id === id && candidate.mediaType === mediaType);
  if (!media) throw new ServiceFailure(404, 'unknown_picture');
  return media;
}

/** Returns the routes that list the pictures and films of an account, mark favourites and delete pictures. */
export function galleryRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const routes = new Hono<ServiceEnv>();

  routes.get('/gallery', signedIn, (c) => c.json({ media: c.var.account.gallery.slice(0, 20) }));

  routes.post('/gallery', signedIn, async (c) => {
    const { offset, takeCount, isImage, isVideo, isFavorite, prompt = '' } = await readBody(c, pageRequest);
    const words = prompt.trim().toLowerCase();
    const found = c.var.account.gallery.filter(
      (media) =>
        (!isImage || media.mediaType === 'image') &&
        (!isVideo || media.mediaType === 'video') &&
        (!isFavorite || media.isFavorite) &&
        media.prompt.toLowerCase().includes(words),
    );
    const end = offset + takeCount;
    return c.json({ media: found.slice(offset, end).map(withoutType), hasMore: found.length > end });
  });

  routes.delete('/image', signedIn, async (c) => {
    const { id } = await readBody(c, z.object({ id: z.number() }));
    const { account } = c.var;
    const { imageUrl } = findMedia(account, { imageId: id });
    account.gallery = account.gallery.filter((media) => media.id !== id);
    if (imageUrl) removePicture(state, imageUrl);
    return c.json({});
  });

  routes.post('/user/favorite-media', signedIn, async (c) => {
    const media = findMedia(c.var.account, await readBody(c, reference));
    media.isFavorite = !media.isFavorite;
    return c.json({});
  });

  // The demo service has no Telegram bot, so it sends nothing. It only refuses requests that a bot couldn't fulfil.
  routes.post('/user/send-media-telegram', signedIn, async (c) => {
    findMedia(c.var.account, await readBody(c, reference));
    if (!c.var.account.user.telegramId) throw new ServiceFailure(409, 'no_telegram');
    return c.json({});
  });

  return routes;
}

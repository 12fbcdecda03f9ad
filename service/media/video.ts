// The routes that make films. The service responds to an order at once. The client polls until the film is finished.
import { Hono } from 'hono';
import { z } from 'zod';
import { requireSession } from '../account/sessions';
import { ServiceFailure } from '../failure';
import { lowestCost, VIDEO_MODELS } from '../model/modelTables';
import { spendRequests } from '../payment/spending';
import { readBody, readForm } from '../request';
import type { Account, ServiceEnv, ServiceState } from '../state';
import type { StoredMedia } from '../types';
import { findFilm } from './films';
import { addToGallery, findMedia } from './gallery';
import { requireMediaModel } from './images';
import { readSentPicture, storePicture } from './pictures';

/** A film is finished after this number of polls, or after a minute if nobody polls. */
const POLLS_UNTIL_FINISHED = 2;
const WORK_MS = 60_000;

/** The schema of a request for a new film. */
export const filmOrderSchema = z.object({
  promt: z.string().trim().min(1, 'empty_message'),
  modelVersion: z.string(),
  // If you add a duration that users can choose, add it to service/account/settings.ts, too.
  duration: z.enum(['4', '5', '8', '10', '12']),
  aspectRatio: z.enum(['16:9', '9:16', '1:1']).optional(),
  cameraControl: z.string().optional(),
  imageUrl: z.string().optional(),
});
type Order = z.infer<typeof filmOrderSchema>;

/** The picture that the film animates, and its description, if it is known. */
interface Source {
  address: string;
  prompt: string;
}

/** Returns the routes that make and delete films, and that tell whether a film is finished. */
export function videoRoutes(state: ServiceState) {
  const signedIn = requireSession(state);
  const routes = new Hono<ServiceEnv>();
  /** The number of polls for each unfinished film, and the fields that it gets when it is finished. */
  const unfinishedFilms = new Map<number, { pollCount: number; film: Partial<StoredMedia> }>();
  const sources = new WeakMap<StoredMedia, Source>();

  function finish(media: StoredMedia): void {
    const work = unfinishedFilms.get(media.id);
    unfinishedFilms.delete(media.id);
    if (work) Object.assign(media, work.film, { status: 'COMPLETED' });
  }

  function makeFilm(account: Account, wish: Order, source?: Source): { id: number } {
    const facts = requireMediaModel(state, account, wish.modelVersion, VIDEO_MODELS);
    if (wish.modelVersion.startsWith('kling-o1') && !source) throw new ServiceFailure(400, 'picture_needed');
    const cost = typeof facts.cost === 'number' ? facts.cost : (facts.cost[Number(wish.duration)] ?? lowestCost(facts));
    spendRequests(state, account, cost, 'video');
    const prompt = source ? `${wish.promt} ${source.prompt}` : wish.promt;
    const { videoUrl, preview, aspectRatio } = findFilm({ prompt, model: facts.id, ratio: wish.aspectRatio });
    const media = addToGallery(account, {
      mediaType: 'video',
      prompt: wish.promt,
      aspectRatio,
      videoUrl: '',
      previewUrl: source?.address,
      videoGenerationType: facts.id,
      generationType: source ? 'image-to-video' : 'text-to-video',
      status: 'IN_PROGRESS',
      duration: Number(wish.duration),
    });
    if (source) sources.set(media, source);
    unfinishedFilms.set(media.id, { pollCount: 0, film: { videoUrl, previewUrl: storePicture(state, preview) } });
    setTimeout(() => finish(media), WORK_MS).unref();
    return { id: media.id };
  }

  routes.post('/video', signedIn, async (c) => {
    const { account } = c.var;
    if (c.req.header('content-type')?.includes('application/json')) {
      const wish = await readBody(c, filmOrderSchema);
      const { imageUrl } = wish;
      if (!imageUrl) return c.json(makeFilm(account, wish));
      const known = account.gallery.find((media) => media.imageUrl && imageUrl.endsWith(media.imageUrl));
      return c.json(makeFilm(account, wish, { address: imageUrl, prompt: known?.prompt ?? '' }));
    }
    const form = await readForm(c);
    const wish = filmOrderSchema.safeParse(Object.fromEntries(form));
    if (!wish.success) throw new ServiceFailure(400, 'bad_request');
    const picture = await readSentPicture(state, form.get('image'));
    return c.json(makeFilm(account, wish.data, { address: storePicture(state, picture), prompt: '' }));
  });

  routes.post('/video/regenerate', signedIn, async (c) => {
    const { id } = await readBody(c, z.object({ id: z.number() }));
    const film = findMedia(c.var.account, { videoId: id });
    const { prompt, duration, aspectRatio, videoGenerationType } = film;
    const repeated = { promt: prompt, modelVersion: videoGenerationType, duration: String(duration), aspectRatio };
    const wish = filmOrderSchema.safeParse(repeated);
    if (!wish.success) throw new ServiceFailure(400, 'bad_request');
    return c.json(makeFilm(c.var.account, wish.data, sources.get(film)));
  });

  routes.get('/video/:id', signedIn, (c) => {
    const media = findMedia(c.var.account, { videoId: Number(c.req.param('id')) });
    const work = unfinishedFilms.get(media.id);
    if (work) {
      work.pollCount += 1;
      if (work.pollCount >= POLLS_UNTIL_FINISHED) finish(media);
    }
    const { videoUrl, previewUrl, status, videoGenerationType } = media;
    return c.json({ videoUrl: videoUrl || null, previewUrl, status, videoGenerationType });
  });

  routes.delete('/video', signedIn, async (c) => {
    const { id } = await readBody(c, z.object({ id: z.number() }));
    const { account } = c.var;
    const media = findMedia(account, { videoId: id });
    unfinishedFilms.delete(id);
    account.gallery = account.gallery.filter((other) => other !== media);
    return c.json({});
  });

  return routes;
}

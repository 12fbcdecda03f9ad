// The routes for sample pictures and films, which show what the models can do.
import { readFile } from 'node:fs/promises';
import { Hono } from 'hono';
import { lookUp } from '../../foundation/format/lookUp';
import { ServiceFailure } from '../failure';
import { drawStyleSample } from '../media/drawnPicture';
import { createFilmResponse, FILM_ADDRESS, findFilm } from '../media/films';
import type { ServiceEnv, ServiceState, StoredPicture } from '../state';

const SAMPLES = new URL('../media/modelSamples/', import.meta.url);

const HEADERS = { 'Cache-Control': 'public, max-age=86400', 'X-Content-Type-Options': 'nosniff' };

/**
 * What the sample films of these video models show. `findFilm` chooses a film that fits these words. The samples of
 * other models get any film.
 */
const FILMS: Record<string, string> = {
  kling_standard: 'street',
  kling_v3_standard: 'mountains',
  kling_pro_26: 'night market',
  seedance_lite: 'city',
  seedance_pro: 'snow',
  veo_fast: 'boat',
};

/** Reads the sample picture of an image model. */
async function readSample(name: string): Promise<StoredPicture> {
  const file = /^\w+\.jpg$/.test(name) && new URL(name.replace('.jpg', '.svg'), SAMPLES);
  const bytes = file && (await readFile(file).catch(() => undefined));
  if (!bytes) throw new ServiceFailure(404, 'not_found');
  return { type: 'image/svg+xml', bytes };
}

/** Returns the routes that send sample pictures and films of the models and styles. */
export function showcaseRoutes(state: ServiceState) {
  return new Hono<ServiceEnv>()
    .get('/showcase/images/:name', async (c) => {
      const name = c.req.param('name');
      // Stored like the users' pictures, so that users can send this picture back to edit it.
      const picture = state.pictures.get(name) ?? (await readSample(name));
      state.pictures.set(name, picture);
      return c.body(picture.bytes, 200, { ...HEADERS, 'Content-Type': picture.type });
    })
    .get('/showcase/styles/:name', (c) => {
      const { type, bytes } = drawStyleSample(c.req.param('name').replace(/\.jpg$/, ''));
      return c.body(bytes, 200, { ...HEADERS, 'Content-Type': type });
    })
    .get('/showcase/videos/:name', (c) => {
      const name = c.req.param('name').replace(/\.mp4$/, '');
      const { videoUrl } = findFilm({ prompt: lookUp(FILMS, name) ?? name, model: name });
      return createFilmResponse(c, videoUrl.slice(FILM_ADDRESS.length));
    });
}

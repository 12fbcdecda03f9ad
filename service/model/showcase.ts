// Pictures and clips that show what the models can do. The stand-in draws a picture for each name, and finds a film.
import { Hono } from 'hono';
import { lookUp } from '../../foundation/format/lookUp';
import { drawPicture, drawStyleSample } from '../media/drawnPicture';
import { answerFilm, FILM_ADDRESS, findFilm } from '../media/films';
import type { ServiceEnv } from '../state';

const HEADERS = { 'Cache-Control': 'public, max-age=86400', 'X-Content-Type-Options': 'nosniff' };

/** What stands on the sample of each image model, and its shape. */
const SAMPLES: Record<string, [description: string, ratio: string]> = {
  gpt_image: ['flowers on a table by the window', '1:1'],
  gpt_image_hight: ['cat by moonlight', '9:16'],
  gpt_image_1_5: ['coffee and fruit on a table', '16:9'],
  gpt_image_1_5_hight: ['a woman in the city', '1:1'],
  midjourney_7: ['perfume', '9:16'],
  midjourney_6: ['campfire by the lake', '16:9'],
  grok_xai: ['city at night', '1:1'],
  flux_pro: ['studio portrait', '9:16'],
  flux_schnell: ['elf in a glowing forest', '1:1'],
  flux_ultra: ['breakfast', '9:16'],
  flux_kontext_max: ['a city in a hundred years', '16:9'],
  ideogram: ['retro poster', '9:16'],
  ideogram_turbo: ['summer sale poster', '1:1'],
  recraft: ["an illustrator's desk", '16:9'],
  google_nano_banana: ['snowy mountains', '9:16'],
  google_nano_banana_pro: ['portrait of a physicist', '1:1'],
  byte_dance_seedream: ['portrait of a knight', '1:1'],
  qwen_lora: ['desert at noon', '16:9'],
};

/** The same for films, where one comes close. */
const FILMS: Record<string, string> = {
  kling_standard: 'street',
  kling_v3_standard: 'mountains',
  kling_pro_26: 'night market',
  seedance_lite: 'city',
  seedance_pro: 'snow',
  veo_fast: 'boat',
};

export function showcaseRoutes() {
  return new Hono<ServiceEnv>()
    .get('/showcase/images/:name', (c) => {
      const name = c.req.param('name').replace(/\.jpg$/, '');
      const [description, ratio] = lookUp(SAMPLES, name) ?? [name, '1:1'];
      const { type, bytes } = drawPicture(description, { ratio });
      return c.body(bytes, 200, { ...HEADERS, 'Content-Type': type });
    })
    .get('/showcase/styles/:name', (c) => {
      const { type, bytes } = drawStyleSample(c.req.param('name').replace(/\.jpg$/, ''));
      return c.body(bytes, 200, { ...HEADERS, 'Content-Type': type });
    })
    .get('/showcase/videos/:name', (c) => {
      const name = c.req.param('name').replace(/\.mp4$/, '');
      const { videoUrl } = findFilm({ prompt: lookUp(FILMS, name) ?? name, model: name });
      return answerFilm(c, videoUrl.slice(FILM_ADDRESS.length));
    });
}

// Chooses a film for an order. The demo service can't make films, so it returns the best match among a few short ones.
import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { type Context, Hono } from 'hono';
import { ServiceFailure } from '../failure';
import type { ServiceEnv, StoredPicture } from '../state';
import { drawPicture } from './drawnPicture';

const FOLDER = new URL('./films/', import.meta.url);
/** The start of each film's address. The file name follows. */
export const FILM_ADDRESS = '/api/films/';

/** Each film animates a picture that `drawPicture` draws from one of these texts. */
const SUBJECTS = {
  sea: 'A sailing boat on a calm sea, the last light of the day',
  city: 'City skyline after the rain, neon reflections',
  mountains: 'Snowy mountains over a lake at dusk',
  space: 'A ringed planet above a violet nebula',
};
type Subject = keyof typeof SUBJECTS;

const WORDS: [RegExp, Subject][] = [
  [/sea|ocean|beach|boat|ship|sail|wave|water|мор[ея]|океан|пляж|лодк|кораб|парус|волн|вод/i, 'sea'],
  [/city|street|night|neon|rain|window|house|город|улиц|ноч|неон|дожд|окн|дом/i, 'city'],
  [/mountain|lake|snow|forest|tree|winter|гор[аы]|озер|снег|лес|дерев|зим/i, 'mountains'],
  [/space|planet|star|galaxy|rocket|космос|планет|звезд|галактик|ракет/i, 'space'],
];

const RATIOS = ['16:9', '9:16', '1:1'];

/**
 * Returns the style of a video model's films. The returned `name` is a part of the films' file names. With the returned
 * `model`, `drawPicture` draws the preview picture in the same style.
 */
const drawingStyleOf = (model: string) =>
  /veo|sora/i.test(model) ? { name: 'bold', model: 'IDEOGRAM' } : { name: 'plain', model: '' };

interface FilmQuery {
  prompt: string;
  model: string;
  ratio?: string | null;
}

interface FoundFilm {
  videoUrl: string;
  preview: StoredPicture;
  aspectRatio: string;
}

function subjectOf(prompt: string): Subject {
  const named = WORDS.find(([words]) => words.test(prompt))?.[1];
  if (named) return named;
  const subjects = Object.keys(SUBJECTS) as Subject[];
  const number = createHash('sha256').update(prompt).digest()[0] ?? 0;
  return subjects[number % subjects.length] ?? 'sea';
}

/** Returns the film that fits an order best, with its preview picture. */
export function findFilm({ prompt, model, ratio }: FilmQuery): FoundFilm {
  const aspectRatio = ratio && RATIOS.includes(ratio) ? ratio : '16:9';
  const subject = subjectOf(prompt);
  const hand = drawingStyleOf(model);
  return {
    videoUrl: `${FILM_ADDRESS}${subject}-${aspectRatio.replace(':', 'x')}-${hand.name}.webm`,
    preview: drawPicture(SUBJECTS[subject], { ratio: aspectRatio, model: hand.model }),
    aspectRatio,
  };
}

/** Sends a film, also in parts, because some browsers only play films that they can request in parts. */
export async function createFilmResponse(c: Context, name: string): Promise<Response> {
  const film = /^[\w-]+\.webm$/.test(name) ? await readFile(new URL(name, FOLDER)).catch(() => undefined) : undefined;
  if (!film) throw new ServiceFailure(404, 'not_found');
  const headers = {
    'Content-Type': 'video/webm',
    'Accept-Ranges': 'bytes',
    'Cache-Control': 'public, max-age=86400',
    'X-Content-Type-Options': 'nosniff',
  };
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(c.req.header('range') ?? '') ?? [];
  if (from === undefined || Number(from) >= film.length) return c.body(new Uint8Array(film), 200, headers);
  const piece = new Uint8Array(film.subarray(Number(from), to ? Number(to) + 1 : film.length));
  const range = `bytes ${from}-${Number(from) + piece.length - 1}/${film.length}`;
  return c.body(piece, 206, { ...headers, 'Content-Range': range });
}

/** Returns the route that sends the film files. The routes in video.ts accept orders for films. */
export const filmRoutes = () =>
  new Hono<ServiceEnv>().get('/films/:name', (c) => createFilmResponse(c, c.req.param('name')));

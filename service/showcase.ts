// Pictures and clips that show what the models can do. The stand-in draws a picture for each name, and has one clip.
import { readFile } from 'node:fs/promises';
import { Hono } from 'hono';
import { drawPicture } from './drawnPicture';
import type { ServiceEnv } from './state';

const CLIP = new URL('./showcase/night.mp4', import.meta.url);
const HEADERS = { 'Cache-Control': 'public, max-age=86400', 'X-Content-Type-Options': 'nosniff' };

export function showcaseRoutes() {
  return new Hono<ServiceEnv>()
    .get('/showcase/images/:name', (c) => {
      const { type, bytes } = drawPicture(c.req.param('name'));
      return c.body(bytes as Uint8Array<ArrayBuffer>, 200, { ...HEADERS, 'Content-Type': type });
    })
    .get('/showcase/videos/:name', async (c) => {
      const clip = new Uint8Array(await readFile(CLIP));
      // Some browsers play only what they can ask for piece by piece.
      const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(c.req.header('range') ?? '') ?? [];
      const headers = { ...HEADERS, 'Content-Type': 'video/mp4', 'Accept-Ranges': 'bytes' };
      if (from === undefined || Number(from) >= clip.length) return c.body(clip, 200, headers);
      const piece = clip.subarray(Number(from), to ? Number(to) + 1 : clip.length);
      const range = `bytes ${from}-${Number(from) + piece.length - 1}/${clip.length}`;
      return c.body(piece, 206, { ...headers, 'Content-Range': range });
    });
}

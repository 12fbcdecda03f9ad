// Stores the pictures that users send and that the service draws, in memory, and serves them at /api/pictures.
import { randomUUID } from 'node:crypto';
import { Hono } from 'hono';
import { ServiceFailure } from '../failure';
import type { ServiceEnv, ServiceState, StoredPicture } from '../state';

const ADDRESS = '/api/pictures/';
const LARGEST_PICTURE = 15 * 1024 * 1024;

const SIGNATURES: [type: string, pattern: RegExp][] = [
  ['image/png', /^\x89PNG\r\n/],
  ['image/jpeg', /^\xff\xd8\xff/],
  ['image/gif', /^GIF8/],
  ['image/webp', /^RIFF....WEBP/s],
];

/**
 * Reads a picture and checks its type by its content. Accepts only PNG, JPEG, GIF and WebP. SVG is refused because it
 * can contain scripts.
 */
export async function readPicture(file: FormDataEntryValue | null): Promise<StoredPicture> {
  if (!(file instanceof File)) throw new ServiceFailure(400, 'not_a_picture');
  if (file.size > LARGEST_PICTURE) throw new ServiceFailure(413, 'file_too_big');
  const bytes = new Uint8Array(await file.arrayBuffer());
  const start = Buffer.from(bytes.subarray(0, 16)).toString('latin1');
  const type = SIGNATURES.find(([, pattern]) => pattern.test(start))?.[0];
  if (!type) throw new ServiceFailure(415, 'not_a_picture');
  return { type, bytes };
}

/**
 * Reads a picture like `readPicture`, but also accepts the service's own drawings. They are SVGs, and the user can send
 * them back to edit them.
 */
export async function readSentPicture(state: ServiceState, file: FormDataEntryValue | null): Promise<StoredPicture> {
  if (file instanceof File && file.type.startsWith('image/svg')) {
    const bytes = Buffer.from(await file.arrayBuffer());
    const own = [...state.pictures.values()].find((picture) => bytes.equals(picture.bytes));
    if (own) return own;
  }
  return readPicture(file);
}

/** Stores a picture in memory, and returns its address. */
export function storePicture(state: ServiceState, picture: StoredPicture): string {
  const id = randomUUID();
  state.pictures.set(id, picture);
  return ADDRESS + id;
}

/** Returns the stored picture with this address, if there is one. */
export function findPicture(state: ServiceState, address: string): StoredPicture | undefined {
  return state.pictures.get(address.slice(address.lastIndexOf('/') + 1));
}

/** Deletes the stored picture with this address. */
export function removePicture(state: ServiceState, address: string): void {
  state.pictures.delete(address.slice(ADDRESS.length));
}

/** Returns the route that sends stored pictures. The routes in images.ts make pictures. */
export function pictureRoutes(state: ServiceState) {
  return new Hono<ServiceEnv>().get('/pictures/:id', (c) => {
    const picture = state.pictures.get(c.req.param('id'));
    if (!picture) throw new ServiceFailure(404, 'not_found');
    return c.body(picture.bytes, 200, {
      'Content-Type': picture.type,
      'Content-Security-Policy': "default-src 'none'; img-src data:; style-src 'unsafe-inline'",
      'X-Content-Type-Options': 'nosniff',
      'Cache-Control': 'private, max-age=31536000, immutable',
    });
  });
}

// A landscape in place of a generated picture: each description has its own colours, hills and sun.
import { createHash } from 'node:crypto';
import type { StoredPicture } from './state';

/**
 * Hashes the description with SHA-256 and builds an SVG from the digest, so the same description
 * gives the same picture. Byte 0 sets the main hue, bytes 1 to 9 bend the hills, and bytes 10 to
 * 12 place and size the sun. The other colours are fixed turns away from that hue.
 */
export function drawPicture(description: string): StoredPicture {
  const bytes = createHash('sha256').update(description).digest();
  const share = (index: number) => (bytes[index] ?? 0) / 255;
  const hue = Math.round(share(0) * 360);
  const colour = (turn: number, light: number) => `hsl(${(hue + turn) % 360} 55% ${light}%)`;
  const hills = [0, 1, 2].map((row) => {
    const top = 560 + row * 130;
    // Row 0 reads bytes 1 to 3, row 1 bytes 4 to 6 and row 2 bytes 7 to 9, so no two rows share a
    // bend. Each value lies between 160 above `top` and 100 below it.
    const [a, b, c] = [1, 2, 3].map((index) => Math.round(top - 160 + share(row * 3 + index) * 260));
    return `<path d="M0 ${top}C260 ${a} 420 ${b} 620 ${top}S900 ${c} 1024 ${top - 40}V1024H0Z" fill="${colour(30 + row * 12, 52 - row * 14)}"/>`;
  });
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="1024" height="1024" viewBox="0 0 1024 1024">
    <linearGradient id="sky" x2="0" y2="1"><stop stop-color="${colour(200, 40)}"/><stop offset="1" stop-color="${colour(0, 85)}"/></linearGradient>
    <rect width="1024" height="1024" fill="url(#sky)"/>
    <circle cx="${Math.round(200 + share(10) * 620)}" cy="${Math.round(180 + share(11) * 200)}" r="${Math.round(50 + share(12) * 60)}" fill="${colour(20, 92)}"/>
    ${hills.join('\n    ')}
  </svg>`;
  return { type: 'image/svg+xml', bytes: new TextEncoder().encode(picture) };
}

// The tools with which scenes are drawn: the size, colours, shapes, and random numbers that depend on the description.
import { createHash } from 'node:crypto';

/** Returns the CSS colour for a colour of a scene. Each drawing style can change the colours in its own way. */
export type Paint = (hue: number, saturation: number, light: number, opacity?: number) => string;

/** The size, colours and random numbers with which a scene is drawn. */
export interface Canvas {
  width: number;
  height: number;
  /** Objects are sized in this unit, so that they fit into pictures of any shape. */
  unit: number;
  /** The main hue of the picture. */
  hue: number;
  between: (low: number, high: number) => number;
  paint: Paint;
}

/** Keeps the colours of a scene as they are. */
export const plainPaint: Paint = (hue, saturation, light, opacity = 1) =>
  `hsl(${Math.round(((hue % 360) + 360) % 360)} ${Math.round(saturation)}% ${Math.round(light)}%${opacity < 1 ? ` / ${opacity}` : ''})`;

/** Returns the same random numbers for the same description, so that a picture never changes. */
function randomFrom(description: string): () => number {
  let seed = createHash('sha256').update(description).digest().readUInt32LE(0);
  return () => {
    seed = (Math.imul(seed, 1_664_525) + 1_013_904_223) >>> 0;
    return seed / 2 ** 32;
  };
}

/** Returns the size, colours and random numbers with which a scene is drawn. */
export function createCanvas(description: string, width: number, height: number, paint: Paint): Canvas {
  const random = randomFrom(description);
  const between = (low: number, high: number) => Math.round((low + random() * (high - low)) * 10) / 10;
  return { width, height, unit: Math.min(width * 1.2, height), hue: between(0, 360), between, paint };
}

/** Calls `draw` this number of times, and returns all the SVG markup together. */
export const drawRepeatedly = (count: number, draw: (index: number) => string): string =>
  Array.from({ length: count }, (_, index) => draw(index)).join('');

/** Returns the SVG markup of a circle. `more` contains further attributes, and must begin with a space. */
export const drawCircle = (x: number, y: number, radius: number, fill: string, more = ''): string =>
  `<circle cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="${radius.toFixed(1)}" fill="${fill}"${more}/>`;

/** Returns the SVG markup of a rectangle. `more` contains further attributes, and must begin with a space. */
export const drawRectangle = (x: number, y: number, width: number, height: number, fill: string, more = ''): string =>
  `<rect x="${x.toFixed(1)}" y="${y.toFixed(1)}" width="${width.toFixed(1)}" height="${height.toFixed(1)}" fill="${fill}"${more}/>`;

/** Returns the SVG markup of a path. `more` contains further attributes, and must begin with a space. */
export const drawPath = (path: string, fill: string, more = ''): string => `<path d="${path}" fill="${fill}"${more}/>`;

let gradients = 0;

/** Creates a gradient between colours, from the top down or from the centre out. */
export function createGradient(kind: 'down' | 'out', ...colours: string[]): { defs: string; fill: string } {
  gradients = (gradients + 1) % 1_000_000;
  const id = `g${gradients}`;
  const stops = colours
    .map((colour, index) => `<stop offset="${(index / (colours.length - 1)).toFixed(2)}" stop-color="${colour}"/>`)
    .join('');
  const defs =
    kind === 'down'
      ? `<linearGradient id="${id}" x2="0" y2="1">${stops}</linearGradient>`
      : `<radialGradient id="${id}">${stops}</radialGradient>`;
  return { defs, fill: `url(#${id})` };
}

/** Returns the path of soft hills across the whole width, down to the lower edge. */
export function hillsPath({ width, height, between }: Canvas, top: number, swing: number, waves: number): string {
  const step = width / waves;
  let path = `M0 ${height}V${(top + between(-swing, swing)).toFixed(1)}`;
  for (let index = 0; index < waves; index += 1) {
    const [a, b] = [top + between(-swing, swing), top + between(-swing, swing)];
    path += `S${((index + 0.5) * step).toFixed(1)} ${a.toFixed(1)} ${((index + 1) * step).toFixed(1)} ${b.toFixed(1)}`;
  }
  return `${path}V${height}Z`;
}

/** Returns the path of sharp peaks across the whole width, down to the lower edge. */
export function peaksPath({ width, height, between }: Canvas, top: number, swing: number, count: number): string {
  const step = width / count;
  let path = `M0 ${height}V${(top + between(0, swing)).toFixed(1)}`;
  for (let index = 0; index < count; index += 1) {
    path += `L${((index + between(0.35, 0.65)) * step).toFixed(1)} ${(top - between(swing * 0.3, swing)).toFixed(1)}`;
    path += `L${((index + 1) * step).toFixed(1)} ${(top + between(0, swing * 0.6)).toFixed(1)}`;
  }
  return `${path}V${height}Z`;
}

// Draws pictures in place of generated ones. They show what the description names, in the requested shape. The model
// decides the style.
import { lookUp } from '../../foundation/format/lookUp';
import type { StoredPicture } from '../state';
import { createCanvas, plainPaint } from './art/canvas';
import { drawPortrait, drawScene } from './art/scenes';
import { BRUSH_FILTER, type Style, styles } from './art/styles';

const SIZES: Record<string, [width: number, height: number]> = {
  '16:9': [1280, 720],
  '9:16': [720, 1280],
  '1:1': [1024, 1024],
};

/** The main hue of the sample portrait, as in a sunset. */
const SAMPLE_HUE = 330;

const MODEL_STYLES: [model: RegExp, style: string][] = [
  [/MIDJOURNEY/, 'disney-animation'],
  [/FLUX/, 'flat-design'],
  [/DALLE|QWEN/, 'childrens-book'],
  [/IDEOGRAM/, 'retro-futurism'],
  [/RECRAFT/, 'ukiyo-e'],
  [/GROK/, 'lo-fi'],
  [/BYTEDANCE/, 'pixar'],
];

interface DrawingOptions {
  ratio?: string;
  model?: string;
}

const toPicture = (width: number, height: number, content: string): StoredPicture => ({
  type: 'image/svg+xml',
  bytes: new TextEncoder().encode(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`,
  ),
});

function withStyle({ outline, filter, over }: Style, width: number, height: number, drawing: string): string {
  const line = outline && ` stroke="${outline[1]}" stroke-width="${outline[0]}" stroke-linejoin="round"`;
  const defs = filter ? `<filter id="style" x="0" y="0" width="100%" height="100%">${filter}</filter>` : '';
  // The drawing is enlarged, so that the filter's effects at its edges are outside of the picture.
  const frame = `translate(${-width * 0.08} ${-height * 0.08}) scale(1.16)`;
  const through = filter ? ` filter="url(#style)" transform="${frame}"` : '';
  return `${defs}<g${line ?? ''}${through}>${drawing}</g>${over?.({ width, height }) ?? ''}`;
}

const sizeOf = (ratio = '1:1'): [number, number] => lookUp(SIZES, ratio) ?? [1024, 1024];

function drawContent(description: string, { ratio, model = '' }: DrawingOptions, variant: string): string {
  const [width, height] = sizeOf(ratio);
  const style = styles[MODEL_STYLES.find(([pattern]) => pattern.test(model))?.[1] ?? ''] ?? {};
  // Leaves out the style's filter, because a gallery shows dozens of generated pictures, and filters would make it
  // slow.
  const { filter: _none, ...light } = style;
  const canvas = createCanvas(description + model + variant, width, height, style.paint ?? plainPaint);
  return withStyle(light, width, height, drawScene(description, canvas));
}

/** Draws what the description names. The same description gives another picture for each `variant`. */
export const drawPicture = (description: string, wish: DrawingOptions = {}, variant = ''): StoredPicture =>
  toPicture(...sizeOf(wish.ratio), drawContent(description, wish, variant));

/**
 * Draws four variants of a picture in one grid, for the user to choose from. `attempt` can be any text: another text
 * gives other variants. To draw variant 2 alone, call `drawPicture` with `attempt + 2` as its `variant`.
 */
export function drawVariants(description: string, wish: DrawingOptions, attempt = ''): StoredPicture {
  const [width, height] = sizeOf(wish.ratio);
  const places = [1, 2, 3, 4].map((number, index) => {
    const place = `x="${(index % 2) * (width / 2 + 4)}" y="${index < 2 ? 0 : height / 2 + 4}"`;
    const size = `width="${width / 2 - 4}" height="${height / 2 - 4}" viewBox="0 0 ${width} ${height}"`;
    return `<svg ${place} ${size} preserveAspectRatio="xMidYMid slice">${drawContent(description, wish, attempt + number)}</svg>`;
  });
  return toPicture(width, height, places.join(''));
}

/** Draws the sample portrait in a style. With an unknown name, the portrait has no style. */
export function drawStyleSample(name: string): StoredPicture {
  const [width, height] = [400, 640];
  const style = lookUp(styles, name) ?? {};
  const canvas = { ...createCanvas('sample', width, height, style.paint ?? plainPaint), hue: SAMPLE_HUE };
  return toPicture(width, height, withStyle(style, width, height, drawPortrait(canvas)));
}

const asImage = ({ type, bytes }: StoredPicture, place: string) =>
  `<image href="data:${type};base64,${Buffer.from(bytes).toString('base64')}" ${place} preserveAspectRatio="xMidYMid slice"/>`;

/**
 * The filters that edit a photo, because the demo service has no model. The words of the user's instruction choose one.
 */
const CHANGES: [words: RegExp, filter: string][] = [
  [/black and white|noir|manga|charcoal|pencil|ч[её]рно-бел|карандаш/i, '<feColorMatrix type="saturate" values="0"/>'],
  [/night|neon|cyber|synth|ноч|неон/i, '<feColorMatrix values=".5 .1 .4 0 0 0 .5 .2 0 0 .2 .2 1.1 0 .1 0 0 0 1 0"/>'],
  [/paint|watercolor|brush|oil|краск|акварел|масл/i, BRUSH_FILTER],
  [/winter|snow|cold|зим|снег|холод/i, '<feColorMatrix values=".8 .1 .1 0 .1 .1 .9 .1 0 .1 .1 .2 1 0 .16 0 0 0 1 0"/>'],
];
const WARMER = '<feColorMatrix values="1.1 .1 0 0 0 0 1 .05 0 0 0 0 .75 0 0 0 0 0 1 0"/>';

/** Edits a picture with the filter that fits the user's instruction. If none fits, the colours get warmer. */
export function changePicture(picture: StoredPicture, instruction: string, ratio: string): StoredPicture {
  const [width, height] = sizeOf(ratio);
  const filter = CHANGES.find(([words]) => words.test(instruction))?.[1] ?? WARMER;
  const place = `width="${width}" height="${height}" filter="url(#change)"`;
  return toPicture(width, height, `<filter id="change">${filter}</filter>${asImage(picture, place)}`);
}

/** Merges pictures side by side. Each one fades into the next. */
export function mergePictures(pictures: readonly StoredPicture[], ratio: string): StoredPicture {
  const [width, height] = sizeOf(ratio);
  const share = width / pictures.length;
  const fade =
    '<linearGradient id="fade"><stop stop-color="#000"/><stop offset=".3" stop-color="#fff"/></linearGradient><mask id="soft" maskContentUnits="objectBoundingBox"><rect width="1" height="1" fill="url(#fade)"/></mask>';
  const parts = pictures.map((picture, index) => {
    const overlap = index === 0 ? 0 : share * 0.3;
    const place = `x="${index * share - overlap}" width="${share + overlap}" height="${height}"`;
    return asImage(picture, index === 0 ? place : `${place} mask="url(#soft)"`);
  });
  return toPicture(width, height, fade + parts.join(''));
}

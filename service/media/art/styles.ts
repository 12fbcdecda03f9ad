// The styles in which a scene can be drawn. A style changes the colours, or adds outlines, a texture or a frame.
import { drawCircle, drawRectangle, drawRepeatedly, type Paint, plainPaint } from './canvas';

/**
 * The size of the drawing in its own coordinates. `withStyle` hands it to `over`, so patterns and
 * frames cover the same area as the picture.
 */
interface Size {
  width: number;
  height: number;
}

/** How a style changes the colours, outlines and texture of a drawn picture. */
export interface Style {
  /**
   * Turns hue, saturation, light and opacity into the colour of a shape. A style without it is
   * drawn with `plainPaint`. Layers from `over` choose their own colours and don't pass through
   * it.
   */
  paint?: Paint;
  /** The width and colour of the line around each shape. */
  outline?: [width: number, colour: string];
  /** SVG filter primitives that are applied to the whole drawing. */
  filter?: string;
  /** Drawn over the picture. */
  over?: (size: Size) => string;
}

// Colours

const richer =
  (saturation: number, light = 0, turn = 0): Paint =>
  (hue, own, level, opacity) =>
    plainPaint(hue + turn, Math.min(100, own * saturation), Math.min(98, Math.max(4, level + light)), opacity);

/**
 * Replaces each colour by a mixture of a dark and a bright one. The lighter a colour is, the more it becomes like the
 * bright one.
 */
const betweenColours =
  (dark: [number, number, number], bright: [number, number, number], contrast = 1): Paint =>
  (_hue, _saturation, light, opacity) => {
    // Light 50 always gives 0.5, the even mixture, and `contrast` sets how fast the share moves
    // away from there. With contrast 1.5, everything below light 20 or above 80 has already
    // reached one end. Without the limits, such colours would go beyond the two given ones.
    const share = Math.min(1, Math.max(0, (light - 50) * 0.011 * contrast + 0.5));
    // Mixes saturation (1) and light (2) in a straight line. Hue is left out, because it's an
    // angle and needs `turn`.
    const mix = (index: 1 | 2) => dark[index] + (bright[index] - dark[index]) * share;
    // Takes the shorter way around the colour wheel. If even this way is long, the colours in the middle are made
    // almost grey, because they would look like neither the dark nor the bright colour.
    const turn = ((bright[0] - dark[0] + 540) % 360) - 180;
    // The product is largest in the middle, where 3.2 * 0.25 = 0.8 takes away four fifths of the
    // saturation, and it's 0 at both ends, which keep their full colour. For 'lo-fi' the turn is
    // 122, so a colour of light 50 has saturation 55 * 0.2 = 11.
    const paleness = Math.abs(turn) > 100 ? 3.2 * share * (1 - share) : 0;
    // The hue can pass 360 here, as the turn isn't wrapped: for 'lo-fi' the bright end is 262 +
    // 122 = 384, the same angle as 24.
    return plainPaint(dark[0] + turn * share, mix(1) * (1 - paleness), mix(2), opacity);
  };

/**
 * The hue, in degrees, from which `few` counts its steps. With 4 hues the steps are 90 wide, so
 * the possible hues are 22, 112, 202 and 292, and a hue of 60 becomes 22.
 */
const SKIN = 22;

/** Reduces the number of colours, as in a print or on an old computer. */
const few =
  (hues: number, levels: number, saturation = 1.2): Paint =>
  (hue, own, light, opacity) =>
    plainPaint(
      // Chooses the nearest of a few hues. The hue of skin is always one of them, so skin keeps its colour.
      Math.round((hue - SKIN) / (360 / hues)) * (360 / hues) + SKIN,
      Math.min(95, own * saturation),
      ((Math.round((light / 100) * levels) + 0.15) / (levels + 0.3)) * 100,
      opacity,
    );

/**
 * Both ends have saturation 0, so their hue has no effect. Light stays between 6 and 97, which
 * avoids pure black and white. With the contrast 1.9 of 'noir', light below about 26 is already
 * the darkest grey.
 */
const grey = (contrast = 1) => betweenColours([0, 0, 6], [0, 0, 97], contrast);
/**
 * Unlike `grey`, this is a finished `Paint` and is used without a call. Light 50 becomes hue 33,
 * saturation 52.5 and light 52.
 */
const sepia = betweenColours([24, 45, 14], [42, 60, 90]);

// Filters

const pixels = (size: number) => {
  // Both the position of the sample point in its cell and the distance by which it's spread. For
  // an even size, a point 3 wide grows to size + 3, so no gaps remain between the cells.
  const half = Math.floor(size / 2);
  // Each step works on the result of the one before, so their order matters. A small point is
  // placed in a cell and repeated over the area, the drawing is kept only where the points are,
  // and each remaining sample is then spread into a block.
  return `<feFlood x="${half}" y="${half}" width="3" height="3"/><feComposite width="${size}" height="${size}"/><feTile result="a"/><feComposite in="SourceGraphic" in2="a" operator="in"/><feMorphology operator="dilate" radius="${half}"/>`;
};
/**
 * Noise shifts each pixel by at most half of `reach`, so 26 moves it up to 13 units either way. A
 * higher `fineness` makes the distortion more finely grained. The fixed seed gives the same
 * distortion every time.
 */
const strokes = (fineness: number, reach: number) =>
  `<feTurbulence type="fractalNoise" baseFrequency="${fineness}" numOctaves="3" seed="4"/><feDisplacementMap in="SourceGraphic" scale="${reach}" xChannelSelector="R" yChannelSelector="G"/>`;
/**
 * Lays a blurred copy over the sharp drawing. The mode `screen` can only lighten, so bright areas
 * shine into their surroundings while the details stay sharp.
 */
const GLOW = '<feGaussianBlur stdDeviation="9" result="b"/><feBlend in="SourceGraphic" in2="b" mode="screen"/>';

/** Makes a picture look as if it were painted with a brush. */
export const BRUSH_FILTER = strokes(0.04, 26);

// Patterns and frames over the drawing

const pattern =
  (size: number, tile: string, turn = 0) =>
  (area: Size) =>
    `<pattern id="tile" width="${size}" height="${size}" patternUnits="userSpaceOnUse" patternTransform="rotate(${turn})">${tile}</pattern>` +
    drawRectangle(0, 0, area.width, area.height, 'url(#tile)');
/**
 * The radius of 0.24 keeps the circle inside its tile, so it isn't cut off at the edge. The turn
 * of 45 degrees sets the dots in diagonal rows.
 */
const dots = (size: number, colour: string) => pattern(size, drawCircle(size / 2, size / 2, size * 0.24, colour), 45);
/**
 * A stripe takes up 30% of each tile and the rest stays clear. A turn of 0 gives horizontal
 * stripes, and 90 gives vertical ones.
 */
const lines = (size: number, colour: string, turn: number) =>
  pattern(size, drawRectangle(0, 0, size, size * 0.3, colour), turn);
/**
 * Draws only the top and left edge of each tile, because the neighbouring tiles supply the other
 * two. Drawing all four would double the lines.
 */
const grid = (size: number, colour: string, wide = 2) =>
  pattern(size, drawRectangle(0, 0, size, wide, colour) + drawRectangle(0, 0, wide, size, colour));
/**
 * The order matters: the shadow, 1.5 lower, comes first, so the bright circle covers most of it
 * and a dark crescent remains below. The two thin rectangles are the seams between the bricks.
 */
const studs = (size: number) =>
  pattern(
    size,
    drawCircle(size / 2, size / 2 + 1.5, size * 0.3, 'rgb(0 0 0 / .25)') +
      drawCircle(size / 2, size / 2, size * 0.3, 'rgb(255 255 255 / .28)') +
      drawRectangle(0, 0, size, 1, 'rgb(0 0 0 / .3)') +
      drawRectangle(0, 0, 1, size, 'rgb(0 0 0 / .3)'),
  );
/**
 * The path holds an outer and an inner rectangle, and `evenodd` leaves the inner one open. `foot`
 * is the thickness at the bottom. For 'polaroid-photo' at 400 × 640, the opening reaches from 24
 * to 376 across and from 24 to 540 down.
 */
const frame =
  (wide: number, colour: string, foot = wide) =>
  ({ width, height }: Size) =>
    `<path fill-rule="evenodd" fill="${colour}" d="M0 0H${width}V${height}H0ZM${wide} ${wide}V${height - foot}H${width - wide}V${wide}Z"/>`;
/**
 * The ellipse is larger than the picture, so the darkest part of the gradient lies outside. The
 * corners are at about 0.77 of its radius and get an opacity near 0.36, while the middle of the
 * left and right sides stays clear.
 */
const vignette = ({ width, height }: Size) =>
  `<radialGradient id="edge"><stop offset=".55" stop-opacity="0"/><stop offset="1" stop-opacity=".72"/></radialGradient><ellipse cx="${width / 2}" cy="${height / 2}" rx="${width}" ry="${height * 0.85}" fill="url(#edge)"/>`;
/**
 * Accepts any number of layers and draws the first at the bottom. A wide frame must therefore come
 * before a narrower one, which would otherwise be hidden.
 */
const both =
  (...layers: ((size: Size) => string)[]) =>
  (size: Size) =>
    layers.map((layer) => layer(size)).join('');
/**
 * Everything depends on the index and the size alone, so the symbols have the same places in each
 * picture of one shape. `signs` must not be empty, or the word "undefined" would be drawn.
 */
const confetti =
  (signs: string) =>
  ({ width, height }: Size) =>
    drawRepeatedly(22, (index) => {
      // The symbols stand along both sides, so that the middle stays free.
      const x = width * (index % 2 ? 0.12 + (index % 3) * 0.05 : 0.88 - (index % 3) * 0.05);
      // The 0.6 moves the symbols down from the top edge. At height 1024, index 0 is at about 28
      // and index 21 at about 1005.
      const y = height * ((index + 0.6) / 22);
      // The tilt runs through -18, -9, 0, 9 and 18 degrees. The symbol's own position is given as
      // the centre, because a turn around the origin would move it elsewhere.
      const place = `x="${x}" y="${y}" transform="rotate(${(index % 5) * 9 - 18} ${x} ${y})"`;
      // Steps of 67 degrees give successive symbols clearly different colours. The white line is
      // painted before the fill, so only its outer half, 4 units, is visible and the symbol isn't
      // made thinner.
      const look = `font-size="46" text-anchor="middle" fill="${plainPaint(index * 67, 85, 58)}" stroke="#fff" stroke-width="8" paint-order="stroke"`;
      // Spreading the text splits it into whole characters, even those that take two UTF-16 units.
      // The remainder starts again at the first sign when the index passes the last.
      return `<text ${place} ${look}>${[...signs][index % [...signs].length]}</text>`;
    });

const INK = '#17161c';
/**
 * The return type is needed: without it, TypeScript would infer an array of mixed values, which
 * doesn't fit `outline`.
 */
const ink = (width: number): [number, string] => [width, INK];

/** The styles of drawn pictures, by name. */
export const styles: Record<string, Style> = {
  'studio-ghibli': { paint: richer(0.95, 5), filter: strokes(0.02, 7) },
  'disney-animation': { paint: richer(1.25, 4), outline: [2, 'rgb(40 20 60 / .5)'], filter: GLOW },
  pixar: { paint: richer(1.3, 2), filter: GLOW },
  'toy-story': { paint: richer(1.6), outline: [2, 'rgb(255 255 255 / .7)'] },
  'adventure-time': { paint: few(8, 7, 1.3), outline: ink(3) },
  'the-simpsons': {
    // Bright colours with a hue below 45, which include skin, all become yellow. Darker ones, up
    // to light 45, keep their hue, so browns stay brown.
    paint: (_hue, own, light, opacity) =>
      plainPaint(_hue < 45 && light > 45 ? 50 : _hue, Math.min(95, own * 1.7), light, opacity),
    outline: ink(4),
  },
  chibi: { paint: richer(1.1, 9, 320), outline: [4, '#7a3b5e'] },
  cuphead: { paint: sepia, outline: ink(5), over: both(lines(5, 'rgb(60 30 0 / .12)', 0), vignette) },
  'mario-bros': { paint: few(6, 4, 1.6), filter: pixels(12) },
  'voxel-art': { paint: richer(1.3), filter: pixels(20), over: grid(20, 'rgb(255 255 255 / .25)', 3) },
  minecraft: { paint: few(9, 6, 1), filter: pixels(26) },
  '8-bit-video-game': { paint: few(4, 3, 1.6), filter: pixels(16) },
  '16-bit-video-game': { paint: few(12, 7, 1.3), filter: pixels(8) },
  lego: { paint: few(8, 5, 1.6), filter: pixels(20), over: studs(20) },
  peanuts: { paint: few(6, 4, 0.9), outline: ink(4), filter: strokes(0.03, 6) },
  '1940s-comics': { paint: few(5, 3, 0.9), outline: ink(6), over: dots(9, 'rgb(120 40 0 / .3)') },
  '1950s-comics': { paint: few(3, 4, 1.3), outline: ink(4), over: dots(7, 'rgb(255 255 255 / .3)') },
  manga: { paint: grey(1.5), outline: ink(4), over: dots(7, 'rgb(0 0 0 / .28)') },
  'pop-trading-card': { paint: richer(1.6), over: both(frame(26, '#f3c43c', 70), frame(14, '#fff8dc')) },
  'lo-fi': { paint: betweenColours([262, 40, 18], [24, 70, 82]), over: lines(4, 'rgb(0 0 0 / .08)', 0) },
  vaporwave: { paint: betweenColours([265, 70, 30], [322, 95, 84]), over: grid(40, 'rgb(0 255 240 / .35)') },
  synthwave: {
    paint: betweenColours([256, 80, 10], [325, 100, 70], 1.3),
    filter: GLOW,
    over: lines(14, 'rgb(20 0 50 / .4)', 0),
  },
  cyberpunk: { paint: betweenColours([230, 80, 8], [178, 100, 66], 1.4), outline: [2, '#ff2fa8'], filter: GLOW },
  steampunk: { paint: betweenColours([18, 60, 10], [38, 75, 68]), outline: [2, '#d9a441'], over: vignette },
  'retro-futurism': { paint: betweenColours([190, 45, 30], [35, 85, 84]), outline: [2, '#fff3d6'] },
  dreamcore: { paint: richer(0.7, 16, 40), filter: '<feGaussianBlur stdDeviation="3"/>' },
  stickerbomb: { paint: richer(1.4), outline: [3, '#fff'], over: confetti('★♥⚡✿☻') },
  'art-nouveau': {
    paint: betweenColours([150, 35, 20], [42, 65, 84]),
    outline: [4, '#4b3218'],
    over: both(frame(14, '#4b3218'), frame(9, '#c79a4b')),
  },
  'art-deco': {
    paint: betweenColours([210, 50, 8], [44, 70, 72], 1.5),
    outline: [2, '#e2bd6b'],
    over: both(frame(20, '#0d1320'), frame(10, '#e2bd6b'), frame(6, '#0d1320')),
  },
  'renaissance-painting': {
    paint: betweenColours([28, 50, 12], [44, 55, 78]),
    filter: strokes(0.012, 6),
    over: vignette,
  },
  baroque: { paint: betweenColours([14, 60, 4], [38, 65, 76], 1.5), filter: strokes(0.015, 8), over: vignette },
  impressionism: { paint: richer(1.1, 8), filter: strokes(0.07, 34) },
  'cezanne-style': {
    paint: richer(0.9, 2, 350),
    filter: strokes(0.035, 30),
    over: lines(16, 'rgb(255 240 200 / .12)', 62),
  },
  cubism: { paint: few(5, 5, 0.7), outline: ink(4), filter: strokes(0.009, 44) },
  'pop-art': { paint: few(3, 2, 2), outline: ink(6), over: dots(11, 'rgb(255 255 255 / .42)') },
  'gothic-art': {
    paint: betweenColours([350, 55, 14], [46, 80, 68]),
    outline: [4, '#2b1609'],
    over: both(frame(18, '#b8892f'), frame(5, '#2b1609')),
  },
  surrealism: { paint: richer(1, 0, 165), filter: strokes(0.006, 70) },
  'ukiyo-e': {
    paint: betweenColours([210, 55, 24], [40, 50, 88]),
    outline: [3, '#1d2c4a'],
    over: lines(6, 'rgb(90 60 20 / .08)', 90),
  },
  'oil-painting': { paint: richer(1.15), filter: strokes(0.05, 20), over: lines(5, 'rgb(255 255 255 / .07)', 40) },
  watercolor: { paint: richer(0.75, 14), filter: strokes(0.018, 24), over: frame(18, '#fdfbf5') },
  'pencil-sketch': { paint: () => '#f7f5f0', outline: [2.5, '#55524e'], over: lines(7, 'rgb(70 66 60 / .14)', 45) },
  'charcoal-drawing': { paint: grey(1.2), filter: strokes(0.4, 12), over: lines(6, 'rgb(0 0 0 / .2)', 52) },
  'stained-glass': { paint: few(9, 4, 1.9), outline: [8, '#14110f'], over: grid(64, '#14110f', 5) },
  mosaic: { paint: richer(0.95), filter: pixels(14), over: grid(14, 'rgb(235 225 205 / .8)') },
  embroidery: {
    paint: few(10, 6, 1.2),
    outline: [3, 'rgb(255 255 255 / .45)'],
    over: lines(5, 'rgb(0 0 0 / .22)', 32),
  },
  'chalkboard-art': { paint: () => '#26352f', outline: [4, '#f1efe6'], filter: strokes(0.3, 6) },
  claymation: { paint: richer(1.05, 4), outline: [5, 'rgb(90 40 20 / .28)'], filter: strokes(0.015, 18) },
  origami: { paint: richer(0.9, 8), outline: [2, 'rgb(255 255 255 / .8)'], over: lines(90, 'rgb(0 0 0 / .07)', 58) },
  'patch-embroidery': {
    paint: few(6, 4, 1.3),
    outline: [3, '#fff'],
    over: both(frame(26, '#b8473d'), lines(5, 'rgb(0 0 0 / .16)', 90)),
  },
  'patchwork-quilt': {
    paint: richer(0.9, 4),
    filter: pixels(64),
    over: both(dots(16, 'rgb(255 255 255 / .35)'), grid(64, 'rgb(90 50 40 / .6)', 3)),
  },
  'flat-design': { paint: few(7, 5, 1) },
  'minimalist-sticker': { paint: few(4, 4, 1.1), outline: [5, '#fff'], over: frame(30, '#eceff1') },
  'doodle-art': { paint: () => '#fffdf6', outline: ink(3), over: confetti('✿☻♪☁✎') },
  infographic: {
    paint: betweenColours([205, 70, 30], [195, 60, 94]),
    outline: [2, '#fff'],
    over: grid(32, 'rgb(20 90 150 / .14)', 1),
  },
  'ui-ux-mockup': {
    paint: betweenColours([245, 65, 46], [230, 70, 97]),
    // Calls `frame` at once with the same size and adds three bars with round ends near the
    // bottom. At 1024 × 1024 they start at 834, 880 and 926, and their widths are 936, 876 and
    // 816.
    over: ({ width, height }) =>
      frame(22, '#eef0f8')({ width, height }) +
      drawRepeatedly(3, (index) =>
        drawRectangle(44, height - 190 + index * 46, width - 88 - index * 60, 30, 'rgb(255 255 255 / .9)', ' rx="15"'),
      ),
  },
  'childrens-book': { paint: richer(0.95, 10), outline: [3, '#8a5a3c'], filter: strokes(0.04, 7) },
  'fantasy-storybook': {
    paint: betweenColours([275, 50, 20], [48, 85, 82]),
    outline: [2, '#3a2449'],
    filter: GLOW,
    over: both(frame(18, '#6b4a2b'), frame(9, '#d8b56a')),
  },
  'fashion-illustration': { paint: richer(0.8, 16), outline: [2, INK], filter: strokes(0.01, 22) },
  'tattoo-art': {
    paint: betweenColours([12, 30, 40], [30, 45, 86]),
    outline: [6, '#16323a'],
    over: dots(6, 'rgb(20 50 60 / .2)'),
  },
  'graffiti-street-art': {
    paint: richer(1.9, 0, 30),
    outline: [7, '#fff'],
    over: both(lines(34, 'rgb(70 20 10 / .18)', 0), confetti('⚡★✖')),
  },
  'psychedelic-art': { paint: richer(2.2, 0, 120), outline: [5, '#fff200'], filter: strokes(0.011, 46) },
  noir: { paint: grey(1.9), over: both(lines(46, 'rgb(0 0 0 / .45)', -8), vignette) },
  'polaroid-photo': { paint: richer(0.65, 8, 8), over: frame(24, '#fbf9f3', 100) },
  'lenspilot-camera': { paint: richer(1.5, -2), over: vignette },
};

// The scenes that the demo service can draw, for pictures of any width and height. The words of a description decide
// which scene is drawn.
import {
  type Canvas,
  createGradient,
  drawCircle,
  drawPath,
  drawRectangle,
  drawRepeatedly,
  hillsPath,
  peaksPath,
} from './canvas';
import { drawUpperBody, NO_OUTLINE } from './figures';

/**
 * Turns a canvas into the SVG of one scene. drawScene looks for the first entry in WORDS that
 * matches the description, falls back to a pick from ALL, and calls the scene it got with the
 * canvas. A scene measures in fractions of the canvas's width, height and unit, which lets it fit
 * any format, and derives most of its colours from the canvas's hue. It returns its parts in
 * painting order, from the background to the foreground. A gradient comes as a pair: its defs must
 * go into the picture along with the shapes that use its fill.
 */
type Scene = (canvas: Canvas) => string;

/**
 * The rectangle covers the whole canvas, so a scene has to put its sky before everything else. The
 * colours run from the top edge to the bottom one, and any number of them can follow the first.
 */
function sky(canvas: Canvas, top: string, ...lower: string[]): string {
  const { defs, fill } = createGradient('down', top, ...lower);
  return defs + drawRectangle(0, 0, canvas.width, canvas.height, fill);
}

/** Draws a round light, such as the sun, with a glow around it. */
function lamp({ unit, paint }: Canvas, x: number, y: number, radius: number, hue: number, light = 92): string {
  // The three stops share one colour and differ only in opacity. The last is fully transparent, so
  // the glow fades out without a visible rim.
  const glow = createGradient(
    'out',
    paint(hue, 95, light, 0.75),
    paint(hue, 95, light, 0.18),
    paint(hue, 95, light, 0),
  );
  // The glow comes first so that the solid disc stays crisp on top of it. The disc is 3 lighter
  // than the glow, 95 for the default of 92, and the limit of 97 keeps a very light lamp from
  // turning pure white.
  return (
    glow.defs +
    drawCircle(x, y, radius + unit * 0.24, glow.fill, NO_OUTLINE) +
    drawCircle(x, y, radius, paint(hue, 95, Math.min(light + 3, 97)))
  );
}

/**
 * The depth is the share of the height, counted from the top, in which stars may appear. With 0.4
 * and a height of 1000 they stay above 400, and 1 spreads them over the whole picture.
 */
function stars({ width, height, between, paint }: Canvas, count: number, depth = 0.6): string {
  return drawRepeatedly(count, () =>
    drawCircle(between(0, width), between(0, height * depth), between(0.6, 2.4), paint(50, 60, 95, between(0.4, 1))),
  );
}

function pine({ paint }: Canvas, x: number, foot: number, size: number, hue: number, light: number): string {
  const tier = (level: number) => {
    // Each tier starts lower and is wider than the one above it. For a size of 100 and a foot at
    // 500 the tips are at 400, 424 and 448, and the half widths are 12, 19 and 26. A tier is 36
    // high but the step is 24, so the tiers overlap. The lowest one ends at 484, a little above
    // the foot.
    const [top, half] = [foot - size + level * size * 0.24, size * (0.12 + level * 0.07)];
    return `M${x} ${top}L${x + half} ${top + size * 0.36}H${x - half}Z`;
  };
  return drawPath([0, 1, 2].map(tier).join(''), paint(hue, 35, light));
}

const mountains: Scene = (canvas) => {
  const { width, height, unit, hue, between, paint } = canvas;
  // The remainder keeps the light between yellow and red tones whatever the canvas's hue is. A hue
  // of 200 gives 20, and the sun then gets 40.
  const warm = hue % 60;
  const shore = height * 0.72;
  // The position is kept because the sun and its reflection both need it. A second random number
  // would pull them apart.
  const sun = between(0.25, 0.75) * width;
  const water = createGradient('down', paint(warm + 10, 60, 74), paint(215, 45, 34));
  return [
    sky(canvas, paint(220 + hue * 0.1, 50, 42), paint(warm + 330, 62, 70), paint(warm + 20, 90, 84)),
    lamp(canvas, sun, height * 0.4, unit * 0.06, warm + 20),
    drawPath(peaksPath(canvas, height * 0.5, unit * 0.2, 5), paint(warm + 300, 30, 66)),
    drawPath(peaksPath(canvas, height * 0.58, unit * 0.17, 6), paint(warm + 270, 32, 50)),
    drawPath(hillsPath(canvas, height * 0.67, unit * 0.05, 4), paint(warm + 230, 36, 36)),
    water.defs,
    drawRectangle(0, shore, width, height - shore, water.fill),
    drawRepeatedly(9, (index) => {
      // The strips of the reflection tend to get wider towards the viewer: the last factor is 1 +
      // 8 * 0.2 = 2.6, times a random width.
      const half = unit * between(0.02, 0.1) * (1 + index * 0.2);
      return drawRectangle(
        sun - half,
        shore + unit * 0.02 * (index + 1),
        half * 2,
        2.5,
        paint(warm + 25, 95, 90, 0.7),
        ' rx="1"',
      );
    }),
    drawPath(hillsPath(canvas, height * 0.94, unit * 0.03, 3), paint(220, 40, 14)),
    drawRepeatedly(16, () => {
      // The first number chooses the side and the second the place on it. The pines stand in the
      // left 28 or the right 30 percent, which keeps the view of the lake open.
      const side = between(0, 1) < 0.5 ? between(0, 0.28) : between(0.7, 1);
      return pine(canvas, side * width, height * between(0.94, 1), unit * between(0.16, 0.34), 220, between(10, 17));
    }),
  ].join('');
};

const sea: Scene = (canvas) => {
  const { width, height, unit, hue, between, paint } = canvas;
  const warm = (hue % 50) + 5;
  // The horizon cuts the sun. Its centre is 0.07 of the unit above this line and its radius is
  // 0.1, so the lowest 0.03 dips below, and the water, painted afterwards, hides that part.
  const line = height * 0.58;
  const sun = width * between(0.3, 0.7);
  const boat = width * between(0.25, 0.75);
  const water = createGradient('down', paint(warm + 8, 75, 70), paint(195, 60, 38), paint(210, 65, 20));
  return [
    sky(canvas, paint(215, 55, 48), paint(warm + 325, 65, 72), paint(warm + 25, 95, 80)),
    drawRepeatedly(7, () => {
      // Clouds stay in the upper 70 percent of the sky, which keeps them clear of the horizon.
      const [x, y, size] = [between(0, width), between(height * 0.08, line * 0.7), between(0.08, 0.2) * unit];
      return `<ellipse cx="${x}" cy="${y}" rx="${size * 1.6}" ry="${size * 0.14}" fill="${paint(warm, 90, 92, 0.5)}"/>`;
    }),
    lamp(canvas, sun, line - unit * 0.07, unit * 0.1, warm + 15, 88),
    water.defs,
    drawRectangle(0, line, width, height - line, water.fill),
    drawRepeatedly(36, (index) => {
      // The depth goes from 0 at the horizon to almost 1 at the bottom edge. It controls the
      // width, the thickness and the sideways scatter of the strips, so the path of light widens
      // towards the viewer.
      const depth = index / 36;
      const half = unit * (0.02 + depth * 0.1) * between(0.4, 1.3);
      const x = sun + between(-1, 1) * unit * (0.05 + depth * 0.2);
      return drawRectangle(
        x - half,
        line + depth * (height - line),
        half * 2,
        1.5 + depth * 4,
        paint(warm + 20, 95, 88, 0.55),
        ' rx="2"',
      );
    }),
    `<g transform="translate(${boat} ${line + unit * 0.1}) scale(${unit / 900})">`,
    drawPath('M-90 0H90L60 34H-62Z', paint(15, 45, 22)),
    drawPath('M-4-190V-8H-84Q-50-110-4-190Z', paint(warm + 20, 80, 94)),
    drawPath('M6-160Q70-80 78-8H6Z', paint(warm, 75, 80)),
    '</g>',
  ].join('');
};

const city: Scene = (canvas) => {
  const { width, height, unit, hue, between, paint } = canvas;
  const neon = 280 + (hue % 90);
  const ground = height * 0.8;
  // Called twice: first for a paler row without windows, then for a darker and taller one in front
  // of it.
  const row = (count: number, tallest: number, light: number, hasWindows: boolean) =>
    drawRepeatedly(count, (index) => {
      const room = width / count;
      // A house takes 72 to 102 percent of its share of the width, so there may be a gap to the
      // next house or a slight overlap.
      const [x, wide, tall] = [index * room, room * between(0.72, 1.02), unit * tallest * between(0.45, 1)];
      const house = drawRectangle(x, ground - tall, wide, tall, paint(neon - 40, 45, light));
      if (!hasWindows) return house;
      // A window needs about 22 across and 26 down. A house 100 wide and 200 tall gets 4 columns
      // and 7 floors. A narrow house still gets 2 columns, while one lower than 26 gets no floors
      // and therefore no windows.
      const [columns, floors] = [Math.max(2, Math.floor(wide / 22)), Math.floor(tall / 26)];
      const windows = drawRepeatedly(columns * floors, (place) => {
        // More than half of the windows stay dark and add nothing to the picture.
        if (between(0, 1) < 0.55) return '';
        // The index counts along a floor before it goes to the next. A window starts at 0.3 of its
        // column and fills 1 / 2.4 of it, so it ends at about 0.72 and never touches its
        // neighbour.
        const left = x + ((place % columns) + 0.3) * (wide / columns);
        // The first floor of windows is 10 below the roof. As the number of floors is rounded
        // down, the last window ends at least 4 above the ground.
        const top = ground - tall + 10 + Math.floor(place / columns) * 26;
        return drawRectangle(left, top, wide / columns / 2.4, 12, paint(between(30, 55), 95, between(62, 82), 0.9));
      });
      return house + windows;
    });
  const street = createGradient('down', paint(neon, 60, 30), paint(neon - 50, 60, 9));
  return [
    sky(canvas, paint(neon - 50, 60, 12), paint(neon - 20, 60, 34), paint(neon + 40, 80, 64)),
    stars(canvas, 60, 0.4),
    lamp(canvas, width * between(0.2, 0.8), height * 0.26, unit * 0.07, 45, 90),
    row(12, 0.5, 34, false),
    row(9, 0.62, 20, true),
    street.defs,
    drawRectangle(0, ground, width, height - ground, street.fill),
    drawRepeatedly(40, () => {
      const x = between(0, width);
      // These faint strips look like coloured lights on a wet street. They start just below the
      // houses and vary in length, with very low opacity, so that overlaps brighten gently.
      return drawRectangle(
        x,
        ground + 3,
        between(4, 14),
        between(0.3, 1) * (height - ground),
        paint(between(25, 330), 95, 68, 0.16),
      );
    }),
  ].join('');
};

const forest: Scene = (canvas) => {
  const { width, height, unit, hue, between, paint } = canvas;
  const green = 95 + (hue % 90);
  // The three calls go from the back to the front with fewer, wider and darker trunks: 14, then 9,
  // then 4. This order gives the forest its depth.
  const trunks = (count: number, wide: number, light: number) =>
    drawRepeatedly(count, () => {
      const [x, half, lean] = [between(0, width), unit * wide * between(0.6, 1.2), between(-0.03, 0.03) * unit];
      // A trunk is half as wide at the top as at the bottom. With a half width of 20 and a lean of
      // 10 it is 40 wide at the foot and 20 at the top, shifted by 10.
      return drawPath(
        `M${x - half} ${height}L${x - half / 2 + lean} 0H${x + half / 2 + lean}L${x + half} ${height}Z`,
        paint(green, 32, light),
      );
    });
  // The lamp and the beams share this position, so the beams appear to come out of the light.
  const light = width * between(0.35, 0.65);
  return [
    sky(canvas, paint(green - 30, 60, 66), paint(green - 35, 75, 84), paint(green, 45, 46)),
    lamp(canvas, light, height * 0.34, unit * 0.05, 58, 90),
    trunks(14, 0.012, 52),
    drawRepeatedly(5, (index) => {
      const x = light + (index - 2) * unit * 0.16;
      // All beams start from the same 16 wide spot. At the bottom each is 0.16 of the unit wide,
      // which equals the distance between them, so they meet there without a gap.
      return drawPath(
        `M${light - 8} ${height * 0.3}H${light + 8}L${x + unit * 0.1} ${height}H${x - unit * 0.06}Z`,
        paint(58, 90, 90, 0.13),
        NO_OUTLINE,
      );
    }),
    trunks(9, 0.022, 33),
    drawPath(hillsPath(canvas, height * 0.84, unit * 0.03, 5), paint(green, 42, 26)),
    trunks(4, 0.045, 15),
    drawPath(hillsPath(canvas, height * 0.93, unit * 0.03, 4), paint(green + 8, 45, 13)),
    drawRepeatedly(26, () =>
      drawCircle(
        between(0, width),
        between(height * 0.4, height),
        between(1.5, 5),
        paint(62, 95, 80, between(0.4, 0.95)),
      ),
    ),
  ].join('');
};

const space: Scene = (canvas) => {
  const { width, height, unit, hue, between, paint } = canvas;
  const night = 215 + (hue % 80);
  const [x, y, radius] = [width * between(0.4, 0.62), height * between(0.42, 0.55), unit * 0.24];
  const planet = createGradient('down', paint(hue + 30, 85, 74), paint(hue, 70, 50), paint(hue - 50, 65, 18));
  const cloud = createGradient('out', paint(night + 50, 75, 55, 0.5), paint(night + 40, 75, 40, 0));
  // Draws one half of the ring as an open line. The ring needs two separate halves because the
  // planet has to be painted between them.
  const ring = (part: string) =>
    `<path d="${part}" fill="none" stroke="${paint(hue + 45, 70, 82, 0.85)}" stroke-width="${unit * 0.022}"/>`;
  const wide = radius * 1.85;
  // The two arcs differ only in the sweep flag. With 1 the arc runs over the top and is painted
  // before the planet, which hides its middle. With 0 it runs below and is painted after, so it
  // passes in front. Both clouds share one gradient, whose defs therefore appear once.
  return [
    sky(canvas, paint(night, 60, 8), paint(night + 10, 60, 19), paint(night - 15, 55, 10)),
    cloud.defs,
    `<ellipse cx="${width * 0.25}" cy="${height * 0.7}" rx="${unit * 0.7}" ry="${unit * 0.35}" fill="${cloud.fill}"/>`,
    `<ellipse cx="${width * 0.85}" cy="${height * 0.2}" rx="${unit * 0.5}" ry="${unit * 0.4}" fill="${cloud.fill}"/>`,
    stars(canvas, 150, 1),
    planet.defs,
    `<g transform="rotate(-18 ${x} ${y})">`,
    ring(`M${x - wide} ${y}A${wide} ${radius * 0.42} 0 0 1 ${x + wide} ${y}`),
    drawCircle(x, y, radius, planet.fill),
    ring(`M${x - wide} ${y}A${wide} ${radius * 0.42} 0 0 0 ${x + wide} ${y}`),
    '</g>',
    drawCircle(width * 0.14, height * 0.2, unit * 0.05, paint(hue + 60, 40, 78)),
  ].join('');
};

/** A person from the chest up, in front of a large sun. */
const portrait: Scene = (canvas) => {
  // The hue is left out here because the scene maps the canvas's hue to its own range from 190 to
  // 390. A hue of 180, for example, becomes 290.
  const { width, height, unit, between, paint } = canvas;
  // The sky's hue is between blue and orange, because green doesn't look good next to a face.
  const hue = 190 + (canvas.hue / 360) * 200;
  // The lightness is drawn once, since the neck is always 10 darker than the face.
  const skin = { hue: 22, light: between(48, 76) };
  const coat = createGradient('down', paint(hue + 205, 42, 42), paint(hue + 215, 46, 24));
  // The smaller scale wins, so the figure fits a low canvas too. With a unit and a height of 700
  // the choice is between 1 and about 0.92, and 0.92 is used.
  const size = Math.min(unit / 700, height / 760);
  return [
    sky(canvas, paint(hue, 50, 76), paint(hue + 25, 70, 88)),
    drawCircle(width / 2, height * 0.42, unit * 0.36, paint(hue + 35, 80, 70)),
    drawPath(hillsPath(canvas, height * 0.74, unit * 0.05, 3), paint(hue + 150, 26, 58)),
    drawPath(hillsPath(canvas, height * 0.84, unit * 0.04, 3), paint(hue + 160, 30, 44)),
    coat.defs,
    `<g transform="translate(${width / 2} ${height}) scale(${size})">`,
    drawUpperBody({
      face: paint(skin.hue, 55, skin.light),
      neck: paint(skin.hue, 52, skin.light - 10),
      hair: paint(between(10, 40), between(25, 60), between(12, 34)),
      coat: coat.fill,
      collar: paint(hue + 20, 75, 70),
      lines: paint(10, 55, 28),
      eyes: paint(25, 40, 14),
      cheeks: paint(5, 80, 66, 0.35),
    }),
    '</g>',
  ].join('');
};

/** A vase and fruit on a table, in the light of a window. */
const stillLife: Scene = (canvas) => {
  const { width, height, unit, hue, between, paint } = canvas;
  const table = height * 0.72;
  const top = createGradient('down', paint(26, 45, 52), paint(22, 48, 30));
  const vase = createGradient('down', paint(hue, 55, 66), paint(hue + 15, 55, 34));
  const size = unit / 700;
  // The last parameter is the hue of the petals, not their number, which is fixed at 7.
  const flower = (x: number, y: number, petals: number) => {
    // The random lightness is taken outside the loop, so all petals of a flower match.
    const colour = paint(petals, 78, between(60, 74));
    // The petals have a radius of 20 and sit 26 from the middle, which leaves a hole of 6. The
    // centre, with a radius of 15, is painted last and closes it.
    return (
      drawRepeatedly(7, (index) => {
        const turn = (index / 7) * Math.PI * 2;
        return drawCircle(x + Math.cos(turn) * 26, y + Math.sin(turn) * 26, 20, colour);
      }) + drawCircle(x, y, 15, paint(45, 90, 62))
    );
  };
  // The flowers sit at the ends of the stems, so their coordinates have to follow the stems' path.
  // The vase comes after both, because its body hides the point where the stems start.
  return [
    sky(canvas, paint(hue + 40, 34, 80), paint(hue + 30, 42, 66)),
    drawPath(`M0 ${height * 0.1}L${width * 0.7} 0H${width}L0 ${table}Z`, paint(50, 90, 95, 0.35), NO_OUTLINE),
    top.defs,
    drawRectangle(0, table, width, height - table, top.fill),
    vase.defs,
    `<g transform="translate(${width * 0.42} ${table + unit * 0.08}) scale(${size})">`,
    `<ellipse cx="60" cy="6" rx="190" ry="20" fill="${paint(20, 50, 14, 0.3)}"/>`,
    `<path d="M0-190Q-70-320-110-400M0-190Q10-340 0-470M0-190Q60-310 120-390M0-190Q-30-280-40-330" fill="none" stroke="${paint(130, 35, 34)}" stroke-width="8"/>`,
    drawPath('M-50-300Q-120-310-130-250Q-70-240-50-300ZM40-290Q100-320 130-260Q70-230 40-290Z', paint(130, 38, 42)),
    flower(-112, -412, hue + 150),
    flower(0, -486, hue + 190),
    flower(124, -402, hue + 130),
    flower(-40, -344, hue + 210),
    drawPath('M-38-200H38C30-150 92-110 80-40C74 10-74 10-80-40C-92-110-30-150-38-200Z', vase.fill),
    '</g>',
    `<g transform="translate(${width * 0.68} ${table + unit * 0.14}) scale(${size})">`,
    `<ellipse cx="16" cy="2" rx="130" ry="16" fill="${paint(20, 50, 14, 0.3)}"/>`,
    drawCircle(-52, -46, 48, paint(12, 80, 52)),
    drawCircle(46, -50, 52, paint(38, 90, 58)),
    drawCircle(-2, -96, 40, paint(85, 55, 50)),
    drawCircle(-68, -62, 10, paint(12, 80, 80, 0.7)),
    drawCircle(30, -68, 11, paint(38, 90, 86, 0.7)),
    '</g>',
  ].join('');
};

const desert: Scene = (canvas) => {
  const { width, height, unit, hue, between, paint } = canvas;
  const sand = 18 + (hue % 24);
  // A higher level is closer to the viewer: lower in the picture and darker. The crests lie around
  // 0.56, 0.68 and 0.8 of the height, and the upper colour goes from a lightness of 74 to 63 and
  // 52.
  const dune = (level: number) => {
    const fill = createGradient('down', paint(sand + 6, 78, 74 - level * 11), paint(sand - 6, 62, 46 - level * 9));
    return fill.defs + drawPath(hillsPath(canvas, height * (0.56 + level * 0.12), unit * 0.07, 2), fill.fill);
  };
  // One path holds the trunk and both arms. For a size of 100 the left arm leaves at 40, goes 26
  // out and 26 up, and the right one leaves at 30, goes 24 out and 34 up.
  const cactus = (x: number, foot: number, size: number) =>
    `<path d="M${x} ${foot}v${-size}M${x} ${foot - size * 0.4}h${-size * 0.26}v${-size * 0.26}M${x} ${foot - size * 0.3}h${size * 0.24}v${-size * 0.34}" fill="none" stroke="${paint(150, 35, 24)}" stroke-width="${size * 0.13}" stroke-linecap="round" stroke-linejoin="round"/>`;
  // The cacti stand between the second and the third dune in the list, so the front dune can cover
  // their feet. The right one is smaller and higher up, which makes it look further away.
  return [
    sky(canvas, paint(200, 55, 58), paint(sand + 20, 85, 82), paint(sand + 10, 95, 76)),
    lamp(canvas, width * between(0.2, 0.8), height * 0.32, unit * 0.09, sand + 15, 90),
    dune(0),
    dune(1),
    cactus(width * between(0.15, 0.3), height * 0.86, unit * 0.26),
    cactus(width * between(0.7, 0.85), height * 0.8, unit * 0.15),
    dune(2),
  ].join('');
};

const cat: Scene = (canvas) => {
  const { width, height, unit, hue, between, paint } = canvas;
  const dusk = 210 + (hue % 60);
  const fur = createGradient('down', paint(dusk + 30, 28, 28), paint(dusk + 20, 35, 11));
  const moon = { x: width * 0.55, y: height * 0.4 };
  // The large moon lies behind the cat and makes its dark outline stand out. The tail comes before
  // the body so that the body hides where it starts, and the pupils come after the eyes. The cat
  // is drawn in its own units and scaled by the unit divided by 820.
  return [
    sky(canvas, paint(dusk, 50, 18), paint(dusk + 20, 50, 38), paint(dusk + 60, 60, 64)),
    stars(canvas, 70, 0.7),
    lamp(canvas, moon.x, moon.y, unit * 0.27, 44, 84),
    fur.defs,
    drawPath(hillsPath(canvas, height * 0.82, unit * 0.02, 3), paint(dusk, 45, 15)),
    `<g transform="translate(${width * 0.48} ${height * 0.84}) scale(${unit / 820})">`,
    `<path d="M80-20C190-10 220-110 170-190" fill="none" stroke="${paint(dusk + 25, 32, 17)}" stroke-width="32" stroke-linecap="round"/>`,
    drawPath('M-96 10C-120-120-70-230 0-240C70-230 120-120 96 10Z', fur.fill),
    drawPath(
      'M-92-290L-84-392L-28-342Q0-350 28-342L84-392L92-290C96-210 50-180 0-180C-50-180-96-210-92-290Z',
      fur.fill,
    ),
    `<ellipse cx="-36" cy="-274" rx="15" ry="18" fill="${paint(58, 90, 66)}"/><ellipse cx="36" cy="-274" rx="15" ry="18" fill="${paint(58, 90, 66)}"/>`,
    `<ellipse cx="-36" cy="-274" rx="4" ry="15" fill="${paint(0, 0, 8)}"/><ellipse cx="36" cy="-274" rx="4" ry="15" fill="${paint(0, 0, 8)}"/>`,
    drawPath('M-9-240H9L0-228Z', paint(350, 60, 68)),
    '</g>',
    drawRepeatedly(30, () => {
      const x = between(0, width);
      // The minus signs are part of the text, so the numbers after them have to stay positive, or
      // the path would contain two signs in a row. A blade bends up by 50 to 110 and comes down
      // again 8 to the side.
      return drawPath(
        `M${x} ${height}q${between(-20, 20)}-${between(20, 60)} ${between(-16, 16)}-${between(50, 110)}l8 ${between(50, 110)}Z`,
        paint(dusk, 45, 9),
      );
    }),
  ].join('');
};

/** An advertisement: a product on a stage. */
const product: Scene = (canvas) => {
  const { width, height, unit, hue, between, paint } = canvas;
  const night = 195 + (hue % 80);
  const glass = createGradient('down', paint(hue + 10, 75, 88), paint(hue, 65, 62), paint(hue - 20, 60, 42));
  const stage = createGradient('down', paint(hue + 185, 40, 84), paint(hue + 195, 40, 58));
  return [
    sky(canvas, paint(night, 55, 18), paint(night + 10, 60, 36), paint(night + 40, 65, 70)),
    drawRepeatedly(5, (index) => {
      const light = 140 + (hue % 60) + index * 22;
      // Both ends are transparent, so a curtain of light appears and fades without a hard edge at
      // the top or bottom.
      const curtain = createGradient(
        'down',
        paint(light, 80, 78, 0),
        paint(light, 80, 78, 0.45),
        paint(light, 80, 78, 0),
      );
      // The curtains start 0.2 of the width apart but are a third of it wide, so they overlap. The
      // first starts left of the canvas and the last ends beyond its right edge, which leaves no
      // bare strip.
      const [x, wide, bend] = [width * (index / 5 - 0.05), width / 3, between(-0.1, 0.1) * width];
      // The path goes down, across and back up with relative steps. Both sides use the same bend,
      // so the curtain keeps its width.
      const path = `M${x} 0q${bend} ${height * 0.3} 0 ${height * 0.62}h${wide}q${bend} ${-height * 0.3} 0 ${-height * 0.62}Z`;
      return curtain.defs + drawPath(path, curtain.fill, NO_OUTLINE);
    }),
    stars(canvas, 40, 0.7),
    stage.defs,
    glass.defs,
    `<g transform="translate(${width / 2} ${height * 0.86}) scale(${unit / 780})">`,
    drawPath('M-230 0V60H230V0Z', stage.fill),
    `<ellipse cx="0" cy="0" rx="230" ry="42" fill="${paint(hue + 185, 45, 90)}"/>`,
    `<ellipse cx="0" cy="2" rx="130" ry="20" fill="${paint(hue + 200, 50, 40, 0.35)}"/>`,
    drawRectangle(-34, -400, 68, 80, paint(45, 65, 64), ' rx="8"'),
    drawRectangle(-22, -330, 44, 34, paint(hue, 30, 90)),
    drawRectangle(-110, -300, 220, 300, glass.fill, ' rx="34"'),
    drawRectangle(-88, -276, 22, 240, paint(hue, 60, 97, 0.7), ' rx="11"'),
    drawRectangle(-58, -190, 116, 84, paint(45, 60, 94, 0.92), ' rx="6"'),
    drawRectangle(-34, -160, 68, 6, paint(hue + 200, 40, 30)),
    drawRectangle(-22, -142, 44, 4, paint(hue + 200, 40, 30)),
    '</g>',
    drawRepeatedly(16, () =>
      drawCircle(
        between(0, width),
        between(height * 0.2, height),
        between(2, 9),
        paint(hue + 160, 85, 88, between(0.2, 0.8)),
      ),
    ),
  ].join('');
};

/** A poster with a rising sun. */
const poster: Scene = (canvas) => {
  const { width, height, unit, hue, paint } = canvas;
  const [x, y] = [width / 2, height * 0.6];
  const warm = (hue % 40) + 8;
  // The sum of both sides is longer than the way from the centre to any corner, so the rays end
  // outside the picture. For 720 by 1280 it is 2000, and the furthest corner is about 850 away.
  const far = width + height;
  return [
    drawRectangle(0, 0, width, height, paint(warm + 32, 70, 86)),
    drawRepeatedly(18, (index) => {
      const at = (turn: number) => `${x + Math.cos(turn) * far} ${y + Math.sin(turn) * far}`;
      // The rays start 20 degrees apart and each is 10 degrees wide, so stripes and gaps are
      // equal.
      const turn = (index / 18) * Math.PI * 2;
      return drawPath(`M${x} ${y}L${at(turn)}L${at(turn + Math.PI / 18)}Z`, paint(warm + 14, 85, 70));
    }),
    [0.38, 0.31, 0.24, 0.17]
      .map((radius, index) => drawCircle(x, y, unit * radius, paint(warm - index * 6, 82, 66 - index * 9)))
      .join(''),
    drawPath(peaksPath(canvas, height * 0.76, unit * 0.14, 4), paint(180, 42, 34)),
    drawPath(hillsPath(canvas, height * 0.84, unit * 0.04, 3), paint(190, 48, 22)),
    drawPath(
      `M${width * 0.42} ${height}Q${width * 0.62} ${height * 0.92} ${width * 0.5} ${height * 0.82}H${width * 0.53}Q${width * 0.72} ${height * 0.92} ${width * 0.6} ${height}Z`,
      paint(warm + 32, 70, 84),
    ),
  ].join('');
};

/** The words that lead to each scene. The first match decides. */
const WORDS: [RegExp, Scene][] = [
  [/\b(?:cat|kitten|dog|fox|owl|wolf)|кот|кош|собак|лис|сов[аы]|волк/i, cat],
  [/poster|logo|retro|banner|sale|плакат|логотип|ретро|афиш/i, poster],
  [/perfume|bottle|product|advert|духи|флакон|бутыл|реклам/i, product],
  [
    /portrait|woman|man\b|girl|boy|person|knight|face|selfie|портрет|женщин|мужчин|девуш|девоч|мальчик|человек|рыцар|лицо/i,
    portrait,
  ],
  [
    /flower|coffee|tea\b|breakfast|food|fruit|table|desk|bouquet|vase|цвет[ыо]|кофе|чай|завтрак|еда|фрукт|стол|букет|ваз/i,
    stillLife,
  ],
  [/city|street|tower|night club|neon|skyline|tokyo|город|улиц|башн|неон/i, city],
  [/space|planet|star|galaxy|astronaut|rocket|космос|планет|звезд|галактик|ракет/i, space],
  [/sea|ocean|beach|boat|ship|sail|wave|island|море|океан|пляж|лодк|кораб|парус|волн|остров/i, sea],
  [/forest|tree|jungle|elf|garden|лес|дерев|джунгл|эльф|сад/i, forest],
  [/desert|dune|cactus|camel|egypt|пустын|дюн|кактус|верблюд/i, desert],
  [/mountain|lake|snow|river|valley|hill|camp|гор[аы]|озер|снег|рек[аи]|долин|холм/i, mountains],
];

/**
 * The cat and the product are not in this list, so they appear only when a description names them.
 */
const ALL = [mountains, sea, city, forest, space, stillLife, desert, poster, portrait];

/** Draws the scene that shows a person. */
export const drawPortrait = portrait;

/**
 * Draws the scene that a description names. For any other description, the canvas's random numbers choose the scene.
 */
export function drawScene(description: string, canvas: Canvas): string {
  // The order of the entries settles descriptions that match several of them: "woman on a beach"
  // gives the portrait, because its words come before those of the sea. Without a match the result
  // is undefined.
  const named = WORDS.find(([pattern]) => pattern.test(description))?.[1];
  // Subtracting 0.01 keeps the index at 8 or lower, even if the upper limit itself comes up. The
  // number is taken from the canvas before the scene draws, whether or not the description named a
  // scene.
  const any = ALL[Math.floor(canvas.between(0, ALL.length - 0.01))] ?? mountains;
  return (named ?? any)(canvas);
}

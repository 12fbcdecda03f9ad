// Samples that show a place and what goes on there.
import { ball, box, repeat, shade, shape } from '../canvas';
import { clockFace, cup, gear, lettering, NO_LINE, place, stroke, walker } from '../figures';
import { scenes } from '../scenes';
import { glow, grid, ground, wide } from './frame';

/**
 * Builds wide pictures as strings of SVG, each from a list of parts that is joined in order. SVG
 * paints later parts over earlier ones, so each list runs from the background to the foreground,
 * and moving an entry changes what hides what. The shapes use fixed coordinates for an area of
 * 1280 by 720, while place moves figures that are drawn around their own origin. Patterns such as
 * the bricks get their variety from remainders of the row and column, not from random numbers, so
 * they come out the same each time. The sitter helper serves only the campfire.
 */
export const coffeeShop = wide((canvas) =>
  [
    ground(canvas, '#8c4a34', '#6e3626'),
    grid(17, 15, (column, row) =>
      box(
        column * 80 - (row % 2) * 40,
        row * 34,
        74,
        28,
        `hsl(14 ${44 + ((column * 7 + row * 3) % 12)}% ${34 + ((column * 5 + row * 7) % 9)}%)`,
      ),
    ),
    box(310, 70, 660, 270, '#8a5a35', ' rx="8"'),
    box(328, 88, 624, 234, '#26332e'),
    lettering(640, 172, 64, '#f6f1e4', 'FRESH COFFEE'),
    lettering(640, 236, 54, '#f3c979', 'EVERY DAY'),
    lettering(640, 294, 32, '#f6f1e4', 'ESPRESSO • CAPPUCCINO • LATTE'),
    [150, 1130]
      .map(
        (x) =>
          glow(x, 200, 210, '#ffd98a') +
          stroke(`M${x} 0V120`, '#241a15', 6) +
          shape(`M${x - 60} 180Q${x - 50} 116 ${x} 116T${x + 60} 180Z`, '#241a15') +
          ball(x, 184, 22, '#fff1c4'),
      )
      .join(''),
    box(0, 470, 1280, 34, '#b9804e'),
    box(0, 504, 1280, 216, '#8a5a35'),
    repeat(11, (index) => box(index * 120 + 10, 524, 100, 176, '#7b4e2d')),
    place(
      250,
      470,
      1,
      box(-120, -170, 240, 170, '#c9ced1', ' rx="14"'),
      box(-100, -150, 200, 44, '#4d565c', ' rx="6"'),
      box(-86, -70, 172, 62, '#333b40'),
      ball(-60, -128, 12, '#e8574a'),
      stroke('M-40-70V-44M40-70V-44', '#eef1f2', 12),
    ),
    place(620, 470, 1, cup('#fff')),
    place(740, 470, 1, cup('#d2745a')),
    place(
      1010,
      470,
      1,
      shape('M-110-120Q0-190 110-120V0H-110Z', '#dfeef066'),
      ball(-50, -30, 30, '#d99a4e'),
      ball(14, -30, 30, '#c9803a'),
      ball(70, -28, 28, '#7a4326'),
      box(-126, -12, 252, 14, '#eee'),
    ),
  ].join(''),
);

/** Sits on the ground and looks to the right. */
const sitter = (coat: string, hair: string): string =>
  stroke('M-10-20L70-46L104 0', '#2f3550', 30) +
  shape('M-44 0C-56-90-30-134 4-134C40-130 42-60 34 0Z', coat) +
  stroke('M6-104L70-70', coat, 20) +
  ball(8, -164, 32, '#d99b76') +
  shape('M-26-158Q-30-204 12-200Q44-196 34-172Q4-184-26-158Z', hair);

/**
 * The mountains scene fills the whole canvas, so it has to come first. The second pair of sitters
 * is mirrored: the group maps x to 1280 - x, which puts them at 920 and 780 and turns them to the
 * left. Both pairs then face the fire at 640, the middle. The mirroring holds only for a width of
 * 1280.
 */
export const campfire = wide((canvas) =>
  [
    scenes.mountains(canvas),
    shape('M0 720V560Q640 500 1280 560V720Z', '#2c3a35'),
    glow(640, 580, 360, '#ff9c3c'),
    place(360, 650, 1.15, sitter('#c4503f', '#3a241b')),
    place(500, 606, 1, sitter('#e0b04e', '#7a4326')),
    `<g transform="translate(1280 0) scale(-1 1)">${place(360, 650, 1.15, sitter('#4d8a83', '#241b18'))}${place(500, 606, 1, sitter('#8a6bb0', '#a8622f'))}</g>`,
    place(
      905,
      600,
      1,
      stroke('M-50-6L70-70', '#6b3e22', 12),
      ball(-44, -2, 32, '#c98240'),
      ball(-16, -18, 24, '#c98240'),
      ball(-34, -8, 10, '#3a241b'),
    ),
    place(
      640,
      660,
      1.2,
      stroke('M-60 0L60-20M60 0L-60-20', '#5a3520', 18),
      shape('M-46-14C-60-80-14-90-10-150C40-110 60-60 44-14Z', '#f2602b'),
      shape('M-26-14C-30-60 0-60 4-104C30-70 36-40 26-14Z', '#ffc94a'),
    ),
  ].join(''),
);

/**
 * The water starts at 580 and is painted after the towers, so it hides their feet. The walkers
 * follow half a sine wave that stays close to the curve of the white bridge: at x = 620 the height
 * is about 586 - 82 = 504. If the bridge's path changes, this formula has to change with it.
 */
export const futureCity = wide((canvas) =>
  [
    ground(canvas, '#8fd0e8', '#e6f6ee'),
    repeat(9, (index) => {
      // The towers stand 150 apart. The remainder scatters their tops between 90 and 319 without
      // random numbers: index 1 gives 239, index 2 gives 158 and index 3 gives 307.
      const [x, top] = [index * 150 - 20, 90 + ((index * 149) % 230)];
      const glass = shade('down', '#e9fbff', '#7fb9cf');
      // Terraces hang at fixed distances below the top, however tall the tower is. With a top of
      // 307 they are at 397, 507, 617 and 727, and the water covers those below 580.
      const terraces = repeat(4, (level) => {
        const y = top + 90 + level * 110;
        // The slab is 126 wide and starts 8 to the left, so it sticks out by 8 on both sides of a
        // tower that is 110 wide.
        return (
          box(x - 8, y, 126, 12, '#f6fbfa') +
          repeat(5, (bush) => ball(x + 6 + bush * 25, y - 4, 16, bush % 2 ? '#5fa866' : '#7fc27a'))
        );
      });
      // The control point of the curve lies 50 above top and its ends 50 below, so the roof peaks
      // exactly at top. The walls run down to 600, 20 below the water's edge, which leaves no gap.
      return `${glass.defs}${shape(`M${x} 600V${top + 50}Q${x + 55} ${top - 50} ${x + 110} ${top + 50}V600Z`, glass.fill)}${terraces}`;
    }),
    stroke('M0 330Q640 250 1280 340', '#f8fdff', 20),
    place(
      560,
      276,
      1,
      box(-190, -50, 380, 46, '#fff', ' rx="23"'),
      repeat(7, (index) => box(-158 + index * 46, -40, 34, 18, '#4f86a6', ' rx="5"')),
      box(-180, -16, 360, 6, '#ef7f5a'),
    ),
    box(0, 580, 1280, 140, '#6cc3d6'),
    stroke('M80 640h120M420 670h160M800 632h130M1040 684h150', '#e2fbff', 6),
    stroke('M120 600Q640 430 1160 600', '#ffffffcc', 26),
    [300, 460, 620, 790, 950]
      .map((x, index) =>
        place(
          x,
          586 - Math.sin(((x - 120) / 1040) * Math.PI) * 82,
          0.2,
          walker('#3a241b', ['#e5604a', '#f0b445', '#4f6fb0'][index % 3] ?? '', '#33405a', '#fff'),
        ),
      )
      .join(''),
  ].join(''),
);

/**
 * The things in each row stand on the shelf of the next row: in row 0 they end at 92 + 54 = 146,
 * where the shelf of row 1 starts. Row 3 has no shelf below it and therefore stays empty. The beam
 * of light is half transparent and comes after the shelves but before the bench, so it brightens
 * the wall and ends at the bench.
 */
export const watchmaker = wide((canvas) =>
  [
    ground(canvas, '#6a4630', '#3c2619'),
    box(90, 40, 300, 430, '#fff0c2'),
    stroke('M240 40V470M90 180H390M90 320H390M90 40H390V470H90Z', '#4a2f1f', 14),
    grid(
      3,
      4,
      (column, row) =>
        box(470 + column * 265, 30 + row * 116, 250, 12, '#8a5c38') +
        (row === 3
          ? ''
          : box(490 + column * 265, 92 + row * 116, 44, 54, `hsl(${20 + column * 30} 40% 46%)`) +
            box(544 + column * 265, 78 + row * 116, 26, 68, '#a8834f')),
    ),
    [
      [700, 180],
      [940, 110],
      [1160, 230],
      [820, 330],
    ]
      .map(([x = 0, y = 0], index) =>
        place(
          x,
          y,
          1,
          clockFace(54 + (index % 2) * 12, '#c99a4a', index % 2 ? 'M0 0V-34M0 0L20 14' : 'M0 0L-24-20M0 0V-30'),
        ),
      )
      .join(''),
    shape('M100 60H390L1000 720H420Z', '#fff0b833', NO_LINE),
    box(0, 500, 1280, 220, '#9c6a40'),
    box(0, 500, 1280, 16, '#c08a58'),
    place(
      640,
      610,
      1,
      ball(0, 0, 84, '#d9ab4c'),
      ball(0, 0, 68, '#6b4a1f'),
      place(-16, -8, 1, gear(26, '#f0cf7a', '#6b4a1f')),
      place(26, 20, 1, gear(18, '#d8d8d8', '#6b4a1f')),
      box(-10, -108, 20, 26, '#d9ab4c'),
    ),
    place(800, 610, 1, clockFace(84, '#d9ab4c', 'M0 0V-48M0 0L32 20')),
    place(330, 610, 1, gear(48, '#c9a04e', '#9c6a40')),
    place(440, 650, 1, gear(30, '#b9bcc0', '#9c6a40')),
    place(1010, 600, 1, stroke('M40 40L110 84', '#3a241b', 20), ball(0, 0, 60, '#3a241b'), ball(0, 0, 48, '#d6eef0')),
    stroke('M150 570L240 660M130 590L240 660', '#d5dade', 8),
    repeat(26, (index) => ball(200 + ((index * 97) % 620), 120 + ((index * 71) % 460), 3, '#fff3c899', NO_LINE)),
  ].join(''),
);

// Samples that show things.
import { ball, box, repeat, shape } from '../canvas';
import { lettering, place, stroke } from '../figures';
import { scenes } from '../scenes';
import { glow, grid, ground, tall, wide } from './frame';

/**
 * Builds pictures of objects as strings of SVG, painted from the back to the front in the order of
 * each list. Rows of similar things come from an index: its distance from the middle, its
 * remainder or a multiple of it sets position and colour, so the result doesn't depend on random
 * numbers. The coordinates are fixed, for 720 by 1280 in the tall pictures and 1280 by 720 in the
 * wide one.
 */
export const perfumeOnIce = tall((canvas) =>
  [
    scenes.product(canvas),
    repeat(9, (index) => {
      const x = 40 + index * 80;
      // The ice is lowest in the middle, which leaves room for the bottle at x = 360. Index 4
      // gives 920, and index 0 gives about 600, because 4 to the power of 1.4 is nearly 7.
      // Math.abs is essential, as a negative number to a fractional power is NaN.
      const top = 700 + Math.abs(index - 4) ** 1.4 * -46 + 220;
      // A block is 120 wide at its base but the next one starts 80 further on, so neighbours
      // overlap and show through each other.
      return shape(
        `M${x - 60} 1280L${x - 34} ${top + 90}L${x} ${top}L${x + 36} ${top + 80}L${x + 60} 1280Z`,
        `hsl(${195 + index * 4} 70% ${80 - (index % 3) * 9}% / .8)`,
      );
    }),
    place(
      360,
      1100,
      1.12,
      box(-120, -330, 240, 330, '#a7c8f5', ' rx="34"'),
      box(-96, -300, 22, 260, '#fff9', ' rx="11"'),
      box(-26, -374, 52, 48, '#eef4ff'),
      box(-46, -450, 92, 84, '#f0cf7a', ' rx="8"'),
      box(-92, -200, 184, 84, '#fffd', ' rx="6"'),
      lettering(0, -142, 46, '#4a4f8a', 'AURORA'),
    ),
    repeat(
      12,
      (index) =>
        `<ellipse cx="${(index * 173) % 700}" cy="${460 + ((index * 211) % 640)}" rx="16" ry="8" fill="#ffd0e4" transform="rotate(${index * 37} ${(index * 173) % 700} ${460 + ((index * 211) % 640)})"/>`,
    ),
  ].join(''),
);

export const pancakes = tall((canvas) =>
  [
    ground(canvas, '#f7e3bd', '#e9bd84'),
    glow(540, 240, 480, '#fffbe6'),
    box(0, 900, 720, 380, '#9c6238'),
    stroke('M0 1000H720M0 1120H720', '#84502c', 8),
    `<ellipse cx="360" cy="1040" rx="310" ry="70" fill="#fffaf2"/>`,
    repeat(6, (index) => {
      // The stack grows upwards from the plate, and each pancake covers the top 2 units of the one
      // below. The first body spans 954 to 1016 and the second 892 to 954, so there is no gap. A
      // different step would need a different height.
      const y = 1010 - index * 62;
      return `<rect x="${130 + (index % 2) * 14}" y="${y - 56}" width="450" height="62" rx="31" fill="#f3cd86"/><rect x="${130 + (index % 2) * 14}" y="${y - 58}" width="450" height="32" rx="16" fill="#c77f3c"/>`;
    }),
    `<ellipse cx="362" cy="652" rx="214" ry="42" fill="#d69149"/>`,
    stroke('M366 120V640', '#f0a31e', 16),
    shape(
      'M200 650Q360 600 530 652Q548 700 520 800Q506 830 494 798Q490 730 460 716Q430 730 426 860Q412 900 398 858Q394 740 360 720Q300 720 290 770Q276 800 264 764Q250 690 200 650Z',
      '#f0a31ee0',
    ),
    [
      [300, 630],
      [352, 604],
      [412, 626],
      [330, 650],
      [384, 654],
      [450, 650],
      [150, 1046],
      [560, 1050],
      [600, 1030],
      [230, 1072],
    ]
      .map(([x = 0, y = 0]) => ball(x, y, 32, '#3f4f8f') + ball(x - 9, y - 11, 8, '#c9d6ff'))
      .join(''),
    shape('M420 600Q450 540 510 556Q490 610 420 600Z', '#6fa35a'),
  ].join(''),
);

/**
 * The twelve paint pans count through the rows, so their hues run from 0 to 330 in steps of 30.
 * The number of brushes has to match the list of five colours, because the index picks the colour
 * of each tip.
 */
export const illustratorsDesk = wide((canvas) =>
  [
    ground(canvas, '#d9c3a5', '#cdb493'),
    stroke('M0 180H1280M0 380H1280M0 580H1280', '#c3a884', 4),
    place(
      640,
      360,
      1,
      `<g transform="rotate(-4)">${box(-230, -270, 460, 540, '#fffdf6')}${stroke('M-150 130Q-60-20 0 60T160-10M-40-150a56 56 0 1 0 1 0M-150 130H160', '#7c7a78', 6)}${shape('M-150 130Q-60-20 0 60L20 130Z', '#8fb3a566')}</g>`,
    ),
    place(
      210,
      250,
      1,
      box(-150, -130, 300, 260, '#b7bcc0', ' rx="18"'),
      grid(4, 3, (column, row) =>
        box(-130 + column * 67, -112 + row * 78, 58, 66, `hsl(${(column + row * 4) * 30} 42% 62%)`, ' rx="8"'),
      ),
    ),
    place(
      1060,
      230,
      1,
      ball(0, 0, 110, '#e3eff0'),
      ball(0, 0, 88, '#a9c9cc'),
      repeat(
        5,
        (index) =>
          `<g transform="rotate(${index * 62 - 40})">${stroke('M0 0V-150', '#a8683c', 12)}${shape('M-10-150H10L0-196Z', ['#c4604a', '#5c7fa3', '#d9a441', '#5f8f6a', '#7a5c94'][index] ?? '')}</g>`,
      ),
    ),
    place(
      1070,
      540,
      1,
      ball(0, 0, 118, '#f4efe6'),
      stroke('M100-30q60 0 56 34t-56 30', '#fff', 18),
      ball(0, 0, 92, '#fff'),
      ball(0, 0, 78, '#6d4028'),
      ball(-20, -16, 26, '#a8744a'),
    ),
    place(
      220,
      570,
      1,
      stroke('M-130 30L110-50', '#d9a441', 16),
      shape('M110-50l34-20l-24 34Z', '#3a2b26'),
      stroke('M-110 80L130 40', '#5c7fa3', 12),
    ),
  ].join(''),
);

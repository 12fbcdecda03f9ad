// Samples that show people.
import { ball, box, repeat, shade, shape } from '../canvas';
import { cup, lettering, NO_LINE, place, sleepingCat, someone, stroke, walker } from '../figures';
import { scenes } from '../scenes';
import { glow, grid, ground, square, tall } from './frame';

/**
 * Composes samples as strings of SVG markup from the shared shapes and figures. Each constant is
 * only a size with a draw function, so nothing is drawn when the module loads. Parts are listed
 * from back to front, because SVG paints later elements over earlier ones: here the chair's back
 * comes before the reader, and its arms and the book come after. Positions are plain numbers meant
 * for 1024 by 1024 or 720 by 1280, so another size would need new numbers. Shapes inside `place`
 * are written around their own point 0, 0.
 */
export const readerAtTheWindow = square((canvas) =>
  [
    ground(canvas, '#f3dfc3', '#e0bd94'),
    box(90, 90, 420, 520, '#fff7e2'),
    glow(300, 330, 330, '#ffe9a8'),
    stroke('M300 90V610M90 350H510M90 90H510V610H90Z', '#fffdf6', 18),
    box(60, 606, 480, 26, '#a8714a'),
    place(
      140,
      606,
      1,
      shape('M-36-70H36L26 0H-26Z', '#c4653f'),
      stroke('M0-70Q-60-150-40-220M0-70Q0-180 30-230M0-70Q60-120 84-170', '#5c8a55', 20),
    ),
    place(
      450,
      606,
      0.8,
      shape('M-36-70H36L26 0H-26Z', '#5f7fa3'),
      stroke('M0-70V-190M0-110L-44-170M0-130L50-190', '#7ba368', 22),
    ),
    box(0, 860, 1024, 164, '#a8714a'),
    shape('M470 900V520Q470 380 640 380H800Q960 380 960 520V900Z', '#4f7f7c'),
    place(715, 860, 0.66, someone('#5a3220', '#e9d5b7', '#c96f4a')),
    shape('M430 930V700Q430 650 490 650T550 700V800H880V700Q880 650 940 650T1000 700V930Z', '#3f6967'),
    shape('M715 770L590 700V830L715 890L840 830V700Z', '#b4483a'),
    shape('M715 764L602 700V812L715 872L828 812V700Z', '#fffaf0'),
    stroke('M715 770V866M630 738l60 34M630 768l60 34M800 738l-60 34M800 768l-60 34', '#b9a98f', 5),
    box(160, 800, 220, 18, '#7a4b2f'),
    stroke('M200 818L180 980M340 818L360 980', '#7a4b2f', 14),
    place(270, 800, 1, cup('#fff')),
    place(300, 1000, 1.3, sleepingCat('#e0924a')),
  ].join(''),
);

/**
 * Houses, road, crossing, car, shadow and walker are painted in this order. The stripes of the
 * crossing lie 150 apart at the lower edge but 130 apart at the top, which makes the street
 * recede.
 */
export const trenchCoat = square((canvas) =>
  [
    ground(canvas, '#cfd8dd', '#e9ebe8'),
    repeat(9, (index) => {
      // Varies the heights without random numbers, within 330 to 589. House 1 gets 330 + 137 =
      // 467, and house 2 gets 330 + 274 % 260 = 344.
      const tallness = 330 + ((index * 137) % 260);
      // Subtracting the height from 720 puts the foot of each house on the upper edge of the road.
      // Houses are 112 wide and start every 120, which leaves gaps of 8, and the first and last
      // ones run past the edges of the picture.
      const house = box(
        index * 120 - 20,
        720 - tallness,
        112,
        tallness,
        `hsl(${200 + index * 6} 12% ${62 + (index % 3) * 7}%)`,
      );
      // The windows must follow the house, or it would cover them. Their number grows with the
      // height: 467 gives 8 rows, the first at 273 and the last ending at 681, still above the
      // road at 720.
      return (
        house +
        grid(3, Math.floor(tallness / 56), (column, row) =>
          box(index * 120 + column * 34 - 8, 740 - tallness + row * 54, 20, 30, '#f2f3ee99'),
        )
      );
    }),
    box(0, 720, 1024, 304, '#6f767b'),
    repeat(8, (index) =>
      shape(
        `M${index * 150 - 70} 1024L${index * 130 + 30} 780H${index * 130 + 96}L${index * 150 + 20} 1024Z`,
        '#f4f4f0',
      ),
    ),
    place(
      860,
      770,
      1,
      box(-130, -84, 260, 66, '#e0b545', ' rx="20"'),
      shape('M-80-80L-50-130H50L86-80Z', '#e0b545'),
      shape('M-62-84L-42-118H40L64-84Z', '#8fa6b0'),
      ball(-76, -14, 24, '#2d3236'),
      ball(76, -14, 24, '#2d3236'),
    ),
    `<ellipse cx="470" cy="966" rx="190" ry="20" fill="#0003"/>`,
    place(460, 960, 1.75, walker('#5b3522', '#d8bd92', '#3d4c63', '#fff')),
  ].join(''),
);

/**
 * The car is painted first, then the pale mist over its lower part, then the two people in front.
 * The three white balls come before the left figure so that they show as hair behind the head,
 * while the moustaches come after the figures to lie on the faces. Both figures are placed at
 * 1034, slightly below the picture's edge at 1024.
 */
export const scientistsInTime = square((canvas) =>
  [
    ground(canvas, '#171a3a', '#3d3a6e', '#6a4f7e'),
    stroke('M180 0L260 150L200 170L330 380M840 0L760 170L830 190L700 420', '#dff3ff', 12),
    glow(512, 620, 520, '#7fd4ff'),
    box(0, 780, 1024, 244, '#23233c'),
    place(
      512,
      800,
      1.25,
      shape('M-230-90L-330-300L-290-310L-150-110ZM230-90L330-300L290-310L150-110Z', '#cdd5dd'),
      shape('M-300 0V-60Q-290-96-190-100L-110-170H110L190-100Q290-96 300-60V0Z', '#aeb8c2'),
      shape('M-150-104L-92-156H92L150-104Z', '#2b3550'),
      ball(-190, 0, 46, '#1a1b26'),
      ball(190, 0, 46, '#1a1b26'),
      box(-296, -64, 60, 18, '#ffe9a0'),
      box(236, -64, 60, 18, '#ffe9a0'),
    ),
    [90, 250, 800, 950].map((x, index) => ball(x, 850 + (index % 2) * 40, 110, '#c7cdea44', NO_LINE)).join(''),
    place(
      290,
      1034,
      0.86,
      ball(-92, -590, 62, '#f0efe9'),
      ball(92, -590, 62, '#f0efe9'),
      ball(0, -650, 80, '#f0efe9'),
      someone('#f0efe9', '#8a6a4a', '#e9e2d0', true),
      shape('M-48-404Q0-436 48-404Q30-384 0-392Q-30-384-48-404Z', '#e4e2da'),
    ),
    place(
      740,
      1034,
      0.86,
      someone('#211a1c', '#2a3a66', '#f2f2f2', true),
      shape('M-40-402Q0-426 40-402Q20-392 0-398Q-20-392-40-402Z', '#211a1c'),
    ),
  ].join(''),
);

/**
 * The figure's point 0, 0 lies at 1290, below the lower edge at 1280, so the body is cut off by
 * the frame. The lines and the light on the shoulder come after the person because they lie on the
 * coat. "#fffb" is white with an opacity of about 73%.
 */
export const studioPortrait = tall((canvas) =>
  [
    ground(canvas, '#8f9499', '#c3c6c9', '#777c82'),
    glow(360, 560, 520, '#eef0f2'),
    place(
      360,
      1290,
      1.36,
      someone('#2b211f', '#c5cdd6', '#eff3f6', true),
      stroke('M0-190V0M-150-190L-110 0M150-190L110 0', '#8e99a6', 8),
      shape('M-256-20C-250-140-200-200-130-214L-160-170C-210-150-236-90-240-20Z', '#fffb', NO_LINE),
    ),
  ].join(''),
);

/**
 * Takes its background from `scenes.forest`, which gets the whole canvas, instead of from
 * `ground`. The curved and the straight stroke share both end points, 210, 1024 and 240, 260, so
 * that they form a bow and its string; moving one means moving the other. The ears come before the
 * person, so that the head covers their inner ends.
 */
export const elvenArcher = square((canvas) =>
  [
    scenes.forest(canvas),
    glow(512, 470, 460, '#fff3a8'),
    stroke('M210 1024Q60 640 240 260', '#7a4a26', 22),
    stroke('M210 1024L240 260', '#f4ecd6', 4),
    place(
      500,
      1034,
      1.2,
      shape('M-88-500L-190-560L-94-440ZM88-500L190-560L94-440Z', '#e5ae8c'),
      someone('#d9b45c', '#3f7a4c', '#8fb35c'),
    ),
    place(
      740,
      790,
      1,
      shape('M-62 0C-90-110-70-190 0-194C70-190 90-110 62 0Z', '#8a6342'),
      shape('M-62-170L-70-222L-20-190ZM62-170L70-222L20-190Z', '#8a6342'),
      shape('M-36 0C-50-70-36-100 0-100S50-70 36 0Z', '#d9bd94'),
      ball(-26, -142, 24, '#fff3c9'),
      ball(26, -142, 24, '#fff3c9'),
      ball(-26, -142, 11, '#241b18'),
      ball(26, -142, 11, '#241b18'),
      shape('M-9-126H9L0-106Z', '#e59a3c'),
    ),
  ].join(''),
);

/**
 * Mountains, the far slope, trees and the near slope are layered in this order. The board and the
 * rider are both placed at a height of 1180, so they stand on the same ground. The board's corner
 * radius of 46 is half its width of 92, which makes its ends round. Hat and goggles come after the
 * walker and use its coordinates, so they scale with it.
 */
export const snowboarder = tall((canvas) =>
  [
    ground(canvas, '#5fa6dc', '#d7ecf8'),
    glow(560, 220, 300, '#fffbe0'),
    shape('M-40 900L190 380L330 620L500 300L780 900Z', '#8fb0cc'),
    shape('M190 380L110 560L180 530L210 580L262 504ZM500 300L410 480L480 440L530 510L600 500Z', '#fff'),
    shape('M0 860Q360 740 720 880V1280H0Z', '#f4fafd'),
    repeat(6, (index) => shape(`M${index * 140 - 10} 900l36-130l36 130Z`, '#3f6a5c')),
    shape('M0 960Q360 860 720 960V1280H0Z', '#fff'),
    place(
      540,
      1180,
      1,
      `<g transform="rotate(6)">${box(-46, -600, 92, 610, '#f0b32e', ' rx="46"')}${stroke('M-30-440L30-380M-30-380L30-320M-30-200L30-140', '#2f4f8f', 14)}</g>`,
    ),
    place(
      330,
      1180,
      1.62,
      walker('#4a2b1d', '#d62f2f', '#2c3550', '#3a3f4a'),
      shape('M-48-390Q-46-446 4-444Q52-442 52-394Z', '#2f4f8f'),
      ball(4, -446, 12, '#fff'),
      box(-28, -392, 66, 24, '#f0b32e', ' rx="12"'),
    ),
  ].join(''),
);

export const physicists = square((canvas) => {
  // The order of the entries is the order on the wall, three to a row. A seventh entry would start
  // a third row at 1370, with its frame wholly below the picture.
  const people: [name: string, hair: string, coat: string, isShort: boolean][] = [
    ['NEWTON', '#8a5c3c', '#5a2f38', false],
    ['CURIE', '#6a5546', '#22222c', true],
    ['EINSTEIN', '#eeece4', '#6f5a42', true],
    ['BOHR', '#3a2c24', '#39465a', true],
    ['MAXWELL', '#4a3020', '#2f3d33', false],
    ['MEITNER', '#7a7270', '#574064', true],
  ];
  // Column and row come from the index: entry 4, MAXWELL, is in column 1 of row 1, at 190 + 322 =
  // 512 and 510 + 430 = 940. Frames are 268 wide, which leaves 54 between them. Each name plate
  // hangs under its frame and ends 58 below this point, at 998 in the lower row.
  return [
    ground(canvas, '#23483b', '#17342b'),
    lettering(512, 130, 92, '#efdca8', 'GREAT PHYSICISTS'),
    people
      .map(([name, hair, coat, isShort], index) =>
        place(
          190 + (index % 3) * 322,
          510 + Math.floor(index / 3) * 430,
          1,
          box(-134, -320, 268, 320, '#8a5530'),
          box(-112, -298, 224, 276, '#d9c9a4'),
          place(0, -22, 0.385, someone(hair, coat, '#f1ead8', isShort)),
          box(-104, 14, 208, 44, '#d1a94e', ' rx="4"'),
          lettering(0, 47, 32, '#3b2a17', name),
        ),
      )
      .join(''),
  ].join('');
});

export const knight = square((canvas) => {
  // Created once, before the markup, because the breastplate and the helmet are filled with the
  // same gradient.
  const steel = shade('down', '#d8b98a', '#6f5230');
  // `steel.defs` has to be part of the result, since `steel.fill` refers to the gradient that it
  // defines. The armour follows the person so that it covers the coat and hair, and the helmet's
  // path arches over the face to leave it visible.
  return [
    ground(canvas, '#2a1a0e', '#5c3a1c', '#22150c'),
    glow(380, 330, 520, '#c98b3f'),
    steel.defs,
    place(
      512,
      1040,
      1.36,
      someone('#4a2f1c', '#7a5c38', '#a8834f', true),
      shape('M-262 10C-266-130-220-216-110-226C-60-160 60-160 110-226C220-216 266-130 262 10Z', steel.fill),
      shape(
        'M-290-20C-290-160-230-220-150-212C-120-150-150-60-190-10ZM290-20C290-160 230-220 150-212C120-150 150-60 190-10Z',
        '#a8834f',
      ),
      stroke('M0-170V0M-120-110Q0-70 120-110M-130-50Q0-10 130-50', '#4a341d', 6),
      shape('M-132-470C-140-660-70-730 0-730S140-660 132-470L100-500Q90-590 0-594T-100-500Z', steel.fill),
      shape(
        'M-132-480L-92-510V-350L-40-300L-70-260Q-130-320-132-480ZM132-480L92-510V-350L40-300L70-260Q130-320 132-480Z',
        '#a07a48',
      ),
      stroke('M0-726V-600M-80-400l24 26', '#4a341d', 7),
    ),
  ].join('');
});

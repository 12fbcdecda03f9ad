// Samples with large letters.
import { ball, box, repeat, shape } from '../canvas';
import { gear, lettering, place, stroke } from '../figures';
import { scenes } from '../scenes';
import { ground, square, tall } from './frame';

/**
 * Builds posters as strings of SVG, with fixed coordinates for 720 by 1280 in the tall ones and
 * 1024 by 1024 in the square one. Each list is painted in order, and the large letters come last
 * so that no shape covers them. Slanted parts have to agree with each other: the first line of the
 * cat's poster is turned by -19 degrees around its own position, because the upper edge of the
 * dark band climbs 250 over a width of 720, which is about 19 degrees.
 */
export const constructivistCat = tall((canvas) =>
  [
    ground(canvas, '#efe0c0', '#e6d2a8'),
    shape('M0 860L720 300V1280H0Z', '#c62f22'),
    shape('M0 130L720-120V60L0 330Z', '#26211e'),
    place(560, 720, 1, gear(130, '#26211e', '#efe0c0')),
    place(640, 940, 1, gear(90, '#efe0c0', '#c62f22')),
    box(400, 1000, 320, 280, '#26211e'),
    stroke('M430 1060H690M430 1110H690', '#efe0c0', 10),
    stroke('M360 840L500 700L520 640', '#3b3531', 70),
    shape('M80 1280C90 960 130 760 270 750C420 760 450 960 460 1280Z', '#3b3531'),
    shape(
      'M110 620L100 420L210 500Q270 480 330 500L440 420L430 620C430 740 350 790 270 790S110 740 110 620Z',
      '#3b3531',
    ),
    shape('M160 590L250 620L230 650L170 640ZM380 590L290 620L310 650L370 640Z', '#f3c64b'),
    shape('M252 676H288L270 698Z', '#e58a7c'),
    stroke('M236 728Q270 712 304 728M150 690L70 676M150 710L74 720M390 690L470 676M390 710L466 720', '#efe0c0', 6),
    shape('M150 800L270 850L390 800L360 900L270 860L180 900Z', '#c62f22'),
    lettering(360, 176, 104, '#efe0c0', 'LUNCH FIRST', ' transform="rotate(-19 360 176)"'),
    lettering(360, 1180, 84, '#efe0c0', 'HEROIC DEEDS'),
    lettering(360, 1256, 70, '#efe0c0', 'LATER'),
  ].join(''),
);

export const retroCyclist = tall((canvas) => {
  // The origin is on the ground midway between the wheels. Limbs and frame meet only through
  // matching numbers: the leg ends at 4,-66 near the crank at 0,-70, and the arm at 94,-214 near
  // the handlebar at 96,-210. Moving one means moving the other.
  const rider = [
    [-110, 110]
      .map((x) => `<circle cx="${x}" cy="-70" r="68" fill="none" stroke="#3a2b26" stroke-width="12"/>`)
      .join(''),
    stroke('M-110-70L-40-180H70L0-70H-110M0-70L-50-200M110-70L66-210H96', '#c7442e', 12),
    stroke('M-44-220L30-150L4-66', '#2f5a5c', 28),
    stroke('M-44-226L30-330', '#f3e2bd', 56),
    stroke('M34-320L94-214', '#f3e2bd', 20),
    ball(62, -384, 36, '#d99b76'),
    shape('M20-392Q30-436 70-430Q104-424 102-396Z', '#c7442e'),
  ];
  // The turn is around 350,1010, the same point where place puts the rider, so the tilt doesn't
  // shift the bicycle. Its 9 degrees fit the hill, whose edge rises 120 over 720.
  return [
    scenes.poster(canvas),
    shape('M0 1280V1000L720 880V1280Z', '#7a4a3a'),
    stroke('M40 1140L690 1030', '#f3e2bd', 10),
    `<g transform="rotate(-9 350 1010)">${place(350, 1010, 1.15, ...rider)}</g>`,
    lettering(360, 190, 116, '#b8412c', 'JUST KEEP'),
    lettering(360, 324, 150, '#2f5a5c', 'GOING'),
  ].join('');
});

/**
 * Each pale ellipse repeats its centre in the rotation, since SVG would otherwise turn it around
 * the corner of the picture and carry it away. The eight orange slices are 45 degrees apart and so
 * close the circle. The two inner melon seeds sit 44 lower than the outer ones to follow the round
 * rind.
 */
export const summerSale = square((canvas) =>
  [
    ground(canvas, '#ffd25e', '#ff9a6b'),
    repeat(
      9,
      (index) =>
        `<ellipse cx="${(index * 271) % 1024}" cy="${(index * 389) % 1024}" rx="120" ry="56" fill="#fff6" transform="rotate(-30 ${(index * 271) % 1024} ${(index * 389) % 1024})"/>`,
    ),
    place(
      190,
      200,
      1,
      ball(0, 0, 150, '#ff8a1f'),
      ball(0, 0, 126, '#ffe3a8'),
      repeat(8, (index) => shape('M0 0L-38-108Q0-130 38-108Z', '#ffa63b', ` transform="rotate(${index * 45})"`)),
    ),
    place(
      840,
      230,
      1,
      shape('M-190-60H190A190 190 0 0 1-190-60Z', '#3f9a52'),
      shape('M-166-60H166A166 166 0 0 1-166-60Z', '#ef4a56'),
      [-90, -30, 30, 90].map((x) => ball(x, -14 + (Math.abs(x) < 60 ? 44 : 0), 9, '#3a1d1d')).join(''),
    ),
    place(
      200,
      840,
      1,
      shape('M0 150C-120 60-130-60-60-90Q0-110 60-90C130-60 120 60 0 150Z', '#ee3d4c'),
      repeat(9, (index) => ball(((index % 3) - 1) * 44, -40 + Math.floor(index / 3) * 46, 6, '#ffe08a')),
      shape('M-80-90L-30-110L0-150L30-110L80-90L0-66Z', '#4fa35a'),
    ),
    place(
      830,
      850,
      1,
      stroke('M-60-40Q0-170 60-180Q60-100 70-20', '#4f8a45', 12),
      ball(-64, 20, 78, '#c81e3c'),
      ball(76, 40, 78, '#e02b48'),
      ball(-90, -8, 16, '#ffb0b8'),
      ball(50, 12, 16, '#ffb0b8'),
    ),
    lettering(512, 520, 210, '#fff', 'SUMMER', ' stroke-width="0"'),
    lettering(512, 720, 210, '#d6335c', 'SALE!'),
  ].join(''),
);

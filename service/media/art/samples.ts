// The samples of the image models, each drawn after the words that stand beside it.
import { ball, box, type Canvas, createCanvas, plainPaint, repeat, shade, shape } from './canvas';
import { clockFace, cup, gear, lettering, NO_LINE, place, sleepingCat, someone, stroke, walker } from './figures';
import { scenes } from './scenes';

interface Sample {
  width: number;
  height: number;
  draw: (canvas: Canvas) => string;
}

const wide = (draw: Sample['draw']): Sample => ({ width: 1280, height: 720, draw });
const tall = (draw: Sample['draw']): Sample => ({ width: 720, height: 1280, draw });
const square = (draw: Sample['draw']): Sample => ({ width: 1024, height: 1024, draw });

function ground({ width, height }: Canvas, ...colours: string[]): string {
  const { defs, fill } = shade('down', ...colours);
  return defs + box(0, 0, width, height, fill);
}

function glow(x: number, y: number, radius: number, colour: string): string {
  const { defs, fill } = shade('out', colour, `${colour}00`);
  return defs + ball(x, y, radius, fill, NO_LINE);
}

const grid = (columns: number, rows: number, draw: (column: number, row: number) => string): string =>
  repeat(columns * rows, (index) => draw(index % columns, Math.floor(index / columns)));

const readerAtTheWindow = square((canvas) =>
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

const constructivistCat = tall((canvas) =>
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

const coffeeShop = wide((canvas) =>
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

const trenchCoat = square((canvas) =>
  [
    ground(canvas, '#cfd8dd', '#e9ebe8'),
    repeat(9, (index) => {
      const tallness = 330 + ((index * 137) % 260);
      const house = box(
        index * 120 - 20,
        720 - tallness,
        112,
        tallness,
        `hsl(${200 + index * 6} 12% ${62 + (index % 3) * 7}%)`,
      );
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

const perfumeOnIce = tall((canvas) =>
  [
    scenes.product(canvas),
    repeat(9, (index) => {
      const x = 40 + index * 80;
      const top = 700 + Math.abs(index - 4) ** 1.4 * -46 + 220;
      return shape(
        `M${x - 60} 1280L${x - 34} ${top + 90}L${x} ${top}L${x + 36} ${top + 80}L${x + 60} 1280Z`,
        `hsl(${195 + index * 4} 70% ${80 - (index % 3) * 9}% / .8)`,
      );
    }),
    place(
      360,
      1100,
      0.92,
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

/** Sits on the ground and looks to the right. */
const sitter = (coat: string, hair: string): string =>
  stroke('M-10-20L70-46L104 0', '#2f3550', 30) +
  shape('M-44 0C-56-90-30-134 4-134C40-130 42-60 34 0Z', coat) +
  stroke('M6-104L70-70', coat, 20) +
  ball(8, -164, 32, '#d99b76') +
  shape('M-26-158Q-30-204 12-200Q44-196 34-172Q4-184-26-158Z', hair);

const campfire = wide((canvas) =>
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

const scientistsInTime = square((canvas) =>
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

const studioPortrait = tall((canvas) =>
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

const elvenArcher = square((canvas) =>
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

const pancakes = tall((canvas) =>
  [
    ground(canvas, '#f7e3bd', '#e9bd84'),
    glow(540, 240, 480, '#fffbe6'),
    box(0, 900, 720, 380, '#9c6238'),
    stroke('M0 1000H720M0 1120H720', '#84502c', 8),
    `<ellipse cx="360" cy="1040" rx="310" ry="70" fill="#fffaf2"/>`,
    repeat(6, (index) => {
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

const futureCity = wide((canvas) =>
  [
    ground(canvas, '#8fd0e8', '#e6f6ee'),
    repeat(9, (index) => {
      const [x, top] = [index * 150 - 20, 90 + ((index * 149) % 230)];
      const glass = shade('down', '#e9fbff', '#7fb9cf');
      const terraces = repeat(4, (level) => {
        const y = top + 90 + level * 110;
        return (
          box(x - 8, y, 126, 12, '#f6fbfa') +
          repeat(5, (bush) => ball(x + 6 + bush * 25, y - 4, 16, bush % 2 ? '#5fa866' : '#7fc27a'))
        );
      });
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

const retroCyclist = tall((canvas) => {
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
  return [
    scenes.poster(canvas),
    shape('M0 1280V1000L720 880V1280Z', '#7a4a3a'),
    stroke('M40 1140L690 1030', '#f3e2bd', 10),
    `<g transform="rotate(-9 350 1010)">${place(350, 1010, 1.15, ...rider)}</g>`,
    lettering(360, 190, 132, '#b8412c', 'JUST KEEP'),
    lettering(360, 324, 150, '#2f5a5c', 'GOING'),
  ].join('');
});

const summerSale = square((canvas) =>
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

const illustratorsDesk = wide((canvas) =>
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

const snowboarder = tall((canvas) =>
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

const physicists = square((canvas) => {
  const people: [name: string, hair: string, coat: string, isShort: boolean][] = [
    ['NEWTON', '#8a5c3c', '#5a2f38', false],
    ['CURIE', '#6a5546', '#22222c', true],
    ['EINSTEIN', '#eeece4', '#6f5a42', true],
    ['BOHR', '#3a2c24', '#39465a', true],
    ['MAXWELL', '#4a3020', '#2f3d33', false],
    ['MEITNER', '#7a7270', '#574064', true],
  ];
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

const knight = square((canvas) => {
  const steel = shade('down', '#d8b98a', '#6f5230');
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

const watchmaker = wide((canvas) =>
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

const SAMPLES: Record<string, Sample> = {
  gpt_image: readerAtTheWindow,
  gpt_image_hight: constructivistCat,
  gpt_image_1_5: coffeeShop,
  gpt_image_1_5_hight: trenchCoat,
  midjourney_7: perfumeOnIce,
  midjourney_6: campfire,
  grok_xai: scientistsInTime,
  flux_pro: studioPortrait,
  flux_schnell: elvenArcher,
  flux_ultra: pancakes,
  flux_kontext_max: futureCity,
  ideogram: retroCyclist,
  ideogram_turbo: summerSale,
  recraft: illustratorsDesk,
  google_nano_banana: snowboarder,
  google_nano_banana_pro: physicists,
  byte_dance_seedream: knight,
  qwen_lora: watchmaker,
};

export function drawSample(name: string): { width: number; height: number; drawing: string } | undefined {
  if (!Object.hasOwn(SAMPLES, name)) return undefined;
  const { width, height, draw } = SAMPLES[name] as Sample;
  return { width, height, drawing: draw(createCanvas(name, width, height, plainPaint)) };
}

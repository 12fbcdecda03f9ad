// People, animals and things that several pictures share. Each stands on the point 0, 0.
import { ball, box, shape } from './canvas';

/** For light and for lines, which no style draws a line around. */
export const NO_LINE = ' stroke="none"';

export const place = (x: number, y: number, size: number, ...parts: string[]): string =>
  `<g transform="translate(${x.toFixed(1)} ${y.toFixed(1)}) scale(${size.toFixed(3)})">${parts.join('')}</g>`;

export const stroke = (path: string, colour: string, width: number): string =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;

export const lettering = (x: number, y: number, size: number, colour: string, text: string, more = ''): string =>
  `<text x="${x}" y="${y}" font-family="Impact, 'Arial Narrow', sans-serif" font-weight="700" font-size="${size}" fill="${colour}" text-anchor="middle"${NO_LINE}${more}>${text}</text>`;

interface Looks {
  face: string;
  neck: string;
  hair: string;
  coat: string;
  collar: string;
  lines: string;
  eyes: string;
  cheeks: string;
  hasShortHair?: boolean;
}

/** From the chest up: 520 wide, 710 high. */
export function bust({ face, neck, hair, coat, collar, lines, eyes, cheeks, hasShortHair }: Looks): string {
  const hairBehind =
    'M-118-500C-140-650-60-712 8-708C98-704 142-640 128-510C122-430 150-380 140-300H-136C-150-380-112-430-118-500Z';
  const shortHair = 'M-108-470C-130-660-60-700 8-698C92-694 130-640 108-470Z';
  return [
    shape(hasShortHair ? shortHair : hairBehind, hair),
    shape('M-44-350H44V-230C44-190-44-190-44-230Z', neck),
    shape('M-260 10C-256-150-190-216-62-238C-30-190 30-190 62-238C190-216 256-150 260 10Z', coat),
    shape('M-62-238C-30-190 30-190 62-238L82-206C40-150-40-150-82-206Z', collar),
    shape('M-92-520C-92-610 92-610 92-520C94-400 50-324 0-322C-50-324-94-400-92-520Z', face),
    shape(
      'M-104-500C-96-590-30-640 44-622C20-560-50-530-104-500ZM44-622C90-610 108-560 102-490C84-530 60-580 44-622Z',
      hair,
    ),
    ball(-38, -462, 8, eyes),
    ball(38, -462, 8, eyes),
    ball(-56, -418, 16, cheeks, NO_LINE),
    ball(56, -418, 16, cheeks, NO_LINE),
    stroke('M-24-388Q0-368 24-388M-52-486Q-38-496-24-488M24-488Q38-496 52-486M0-452L-8-420H4', lines, 5),
  ].join('');
}

/** A person as in most samples: only hair and clothes differ. */
export const someone = (hair: string, coat: string, collar: string, hasShortHair = false): string =>
  bust({
    face: '#e5ae8c',
    neck: '#c98f6e',
    hair,
    coat,
    collar,
    hasShortHair,
    lines: '#7d4433',
    eyes: '#33231c',
    cheeks: '#e5604a44',
  });

/** In mid-step: 200 wide, 430 high. */
export const walker = (hair: string, coat: string, trousers: string, shoes: string): string =>
  [
    stroke('M-14-160L-58-12M16-160L62-16', trousers, 34),
    shape('M-88 0Q-86-26-50-24L-28-6V2H-88ZM40 0Q40-28 74-26L104-6V2H40Z', shoes),
    stroke('M-46-300L-84-200M46-300L86-206', coat, 28),
    ball(-86, -188, 13, '#e5ae8c'),
    ball(88, -194, 13, '#e5ae8c'),
    shape('M-54-318Q0-344 54-318L74-118H-74Z', coat),
    stroke('M-58-216H58M0-316V-122', '#0003', 5),
    ball(0, -384, 48, hair),
    ball(5, -376, 36, '#e5ae8c'),
    shape('M-34-388Q-10-430 40-396Q10-392-34-388Z', hair),
    ball(-6, -374, 4, '#33231c'),
    ball(20, -374, 4, '#33231c'),
    stroke('M-4-358Q7-349 18-358', '#7d4433', 4),
  ].join('');

export const sleepingCat = (fur: string): string =>
  [
    shape('M-90 0C-110-80-40-96 10-84C80-84 108-30 84 0Z', fur),
    stroke('M76-8C60 8 0 6-40-4', '#0003', 14),
    ball(-62, -40, 34, fur),
    shape('M-92-56L-94-92L-66-72ZM-50-72L-30-90L-32-54Z', fur),
    stroke('M-78-40q7 6 14 0M-54-40q7 6 14 0', '#2b2320', 4),
  ].join('');

export const cup = (colour: string): string =>
  [
    stroke('M32-44q34 0 22 26q-8 14-26 10', colour, 9),
    shape('M-40-60H40C40-16 24 0 0 0S-40-16-40-60Z', colour),
    `<ellipse cx="0" cy="-60" rx="40" ry="9" fill="#6d4028"/>`,
    stroke('M-12-82q-10-14 0-28t0-28M14-82q-10-14 0-28t0-28', '#fff8', 5),
  ].join('');

export const gear = (radius: number, colour: string, hole: string): string => {
  const teeth = Array.from({ length: 12 }, (_, index) =>
    box(-radius * 0.12, -radius * 1.18, radius * 0.24, radius * 0.4, colour, ` transform="rotate(${index * 30})"`),
  );
  return teeth.join('') + ball(0, 0, radius, colour) + ball(0, 0, radius * 0.42, hole);
};

export const clockFace = (radius: number, rim: string, hands: string): string =>
  ball(0, 0, radius, rim) + ball(0, 0, radius * 0.82, '#f7edd6') + stroke(hands, '#33231c', radius * 0.08);

import { drawCircle, drawPath } from './canvas';

/** The SVG attribute for shapes that have no outline in any style, such as light and cheeks. */
export const NO_OUTLINE = ' stroke="none"';

const stroke = (path: string, colour: string, width: number): string =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;

interface Looks {
  face: string;
  neck: string;
  hair: string;
  coat: string;
  collar: string;
  lines: string;
  eyes: string;
  cheeks: string;
}

/** Draws a person from the chest up, 520 wide and about 720 high. Point 0, 0 is near the middle of the lower edge. */
export function drawUpperBody({ face, neck, hair, coat, collar, lines, eyes, cheeks }: Looks): string {
  return [
    drawPath(
      'M-118-500C-140-650-60-712 8-708C98-704 142-640 128-510C122-430 150-380 140-300H-136C-150-380-112-430-118-500Z',
      hair,
    ),
    drawPath('M-44-350H44V-230C44-190-44-190-44-230Z', neck),
    drawPath('M-260 10C-256-150-190-216-62-238C-30-190 30-190 62-238C190-216 256-150 260 10Z', coat),
    drawPath('M-62-238C-30-190 30-190 62-238L82-206C40-150-40-150-82-206Z', collar),
    drawPath('M-92-520C-92-610 92-610 92-520C94-400 50-324 0-322C-50-324-94-400-92-520Z', face),
    drawPath(
      'M-104-500C-96-590-30-640 44-622C20-560-50-530-104-500ZM44-622C90-610 108-560 102-490C84-530 60-580 44-622Z',
      hair,
    ),
    drawCircle(-38, -462, 8, eyes),
    drawCircle(38, -462, 8, eyes),
    drawCircle(-56, -418, 16, cheeks, NO_OUTLINE),
    drawCircle(56, -418, 16, cheeks, NO_OUTLINE),
    stroke('M-24-388Q0-368 24-388M-52-486Q-38-496-24-488M24-488Q38-496 52-486M0-452L-8-420H4', lines, 5),
  ].join('');
}

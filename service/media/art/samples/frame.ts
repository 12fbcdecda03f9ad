// What all samples of the image models begin with.
import { ball, box, type Canvas, repeat, shade } from '../canvas';
import { NO_LINE } from '../figures';

/**
 * Defines what a sample is, a fixed size with a function that returns SVG markup, and offers the
 * backgrounds and layouts that samples share. `draw` has to be given a canvas of the same size.
 */
export interface Sample {
  width: number;
  height: number;
  draw: (canvas: Canvas) => string;
}

export const wide = (draw: Sample['draw']): Sample => ({ width: 1280, height: 720, draw });

export const tall = (draw: Sample['draw']): Sample => ({ width: 720, height: 1280, draw });

export const square = (draw: Sample['draw']): Sample => ({ width: 1024, height: 1024, draw });

export function ground({ width, height }: Canvas, ...colours: string[]): string {
  const { defs, fill } = shade('down', ...colours);
  return defs + box(0, 0, width, height, fill);
}

export function glow(x: number, y: number, radius: number, colour: string): string {
  // Appending "00" makes the colour fully transparent at the rim, which needs a six-digit colour:
  // "#ffe9a8" becomes "#ffe9a800".
  const { defs, fill } = shade('out', colour, `${colour}00`);
  return defs + ball(x, y, radius, fill, NO_LINE);
}

/**
 * Goes row by row: with 3 columns, index 4 is column 1 of row 1.
 */
export const grid = (columns: number, rows: number, draw: (column: number, row: number) => string): string =>
  repeat(columns * rows, (index) => draw(index % columns, Math.floor(index / columns)));

/*
 * Checks that spaces between the words of a TeX source become no-break spaces, while variables,
 * command arguments, text commands and comments come back unchanged. The last test repeats one
 * short piece many times, to see that the time grows only in step with the length.
 */
import { expect, test } from 'vitest';
import { MAX_LINEAR_GROWTH, measureTimeGrowth } from '~/tests/timeGrowth';
import { keepSpacesBetweenWords } from './keepSpacesBetweenWords';

test.each([
  ['Gross margin = (Revenue - Cost of goods) / Revenue', 'Gross~margin = (Revenue - Cost~of~goods) / Revenue'],
  [String.raw`\frac{Net profit}{Year 1} \times Total cost`, String.raw`\frac{Net~profit}{Year~1} \times Total~cost`],
  ['Rate of\n return \\% a year', 'Rate~of~return \\% a~year'],
  [String.raw`\textcolor{red}{Net profit}`, String.raw`\textcolor{red}{Net~profit}`],
  ['Чистая прибыль = 5', 'Чистая~прибыль = 5'],
])('keeps the spaces between the words of %j', (tex, drawn) => {
  // The expected column writes "~" for a no-break space, so a case whose source has a "~" of its
  // own would need another sign.
  expect(keepSpacesBetweenWords(tex)).toBe(drawn.replaceAll('~', '\u00a0'));
});

test.each([
  String.raw`\int f(x) dx dy = 2 \pi r \sin x`,
  String.raw`\frac 1 2 mv^2 + \sqrt x + \frac a bcd`,
  String.raw`\text{if the sum} + \operatorname*{arg max} f + \textbf {net profit}`,
  String.raw`\begin{array}{ccc ccc} a & b \end{array}`,
  'x % the first\n= y',
])('leaves the TeX source %j as it is', (tex) => {
  expect(keepSpacesBetweenWords(tex)).toBe(tex);
});

test.each<[string, length?: number]>([
  ['a'],
  [' '],
  // One run from end to end takes much memory of the engine's own, which some machines are slow to give.
  ['ab ', 5000],
  ['\\a '],
  ['\\a  b'],
  ['\\text{'],
  ['\\begin{a}{'],
  ['%'],
  ['\\'],
])('the time grows only with the length of a text of many %j', (piece, length = 100_000) => {
  // The repeat method drops the fraction of a count, so 5000 letters of "ab " are 1666 pieces.
  const read = (letters: number) => keepSpacesBetweenWords(piece.repeat(letters / piece.length));
  expect(measureTimeGrowth(read, length)).toBeLessThan(MAX_LINEAR_GROWTH);
});

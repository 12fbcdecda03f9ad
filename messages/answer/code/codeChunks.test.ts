/*
 * Checks that highlighted code keeps its colours across chunks without its markup growing out of
 * proportion.
 */
import { expect, test } from 'vitest';
import { splitMarkupIntoChunks } from './codeChunks';

const lines = (count: number, line = '\n') => line.repeat(count);

test('a colour that continues in the next chunk is opened again there', () => {
  // The 60 line breaks exactly fill the first chunk, so the second begins at "x".
  const [, second] = splitMarkupIntoChunks(`<span class="a"><span class="b">${lines(60)}x</span>y</span>z`);
  expect(second).toBe('<span class="a"><span class="b">x</span>y</span>z');
});

test('with thousands of nested colours, the markup grows only with the length of the code', () => {
  const sizeOf = (count: number) => splitMarkupIntoChunks(lines(count, '<span class="a">\n')).join('').length;
  // Linear growth gives a factor near 4; reopening all the unclosed spans in each chunk would make
  // it quadratic.
  expect(sizeOf(4000)).toBeLessThan(5 * sizeOf(1000));
});

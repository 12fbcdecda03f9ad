import { expect, test } from 'vitest';
import { splitMarkupIntoChunks } from './codeChunks';

const lines = (count: number, line = '\n') => line.repeat(count);

test('a colour that reaches over a cut goes on behind it', () => {
  const [, second] = splitMarkupIntoChunks(`<span class="a"><span class="b">${lines(60)}x</span>y</span>z`);
  expect(second).toBe('<span class="a"><span class="b">x</span>y</span>z');
});

test('colours that lie thousands deep make no more markup than the code has', () => {
  const sizeOf = (count: number) => splitMarkupIntoChunks(lines(count, '<span class="a">\n')).join('').length;
  expect(sizeOf(4000)).toBeLessThan(5 * sizeOf(1000));
});

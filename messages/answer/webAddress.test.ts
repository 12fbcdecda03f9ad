import { expect, test } from 'vitest';
import { LINEAR, timeGrowth } from '~/tests/timeGrowth';
import { createSourceReader } from './answerSources';
import { findAddresses, isMisleading } from './webAddress';

test.each([
  ['Источник: «https://b.io»', ['https://b.io']],
  ['https://b.io-это https://a-b.co-op', ['https://b.io', 'https://a-b.co-op']],
  ['https://b.io。https://b.io—ja, https://b.io的', ['https://b.io', 'https://b.io', 'https://b.io']],
  ['[docs](https://a.io/x)[2] (https://a.io/y)[3]', ['https://a.io/x', 'https://a.io/y']],
  ['(https://a.io/x_(y)?z[0]=1) and https://a.io/x[1].', ['https://a.io/x_(y)?z[0]=1', 'https://a.io/x']],
  ['{"url":"https://a.io/x","at":"http://b.io:80/"}', ['https://a.io/x', 'http://b.io:80/']],
  ['https://пример.рф/путь, **https://a.io/?q=1**', ['https://пример.рф/путь', 'https://a.io/?q=1']],
  ['https://bank.example@a.io https://', []],
])('in %j stand the addresses %j', (text, addresses) => {
  expect(findAddresses(text).map(({ address }) => address)).toEqual(addresses);
});

test('the numbers of an answer lead to the addresses that it shows', () => {
  const answer = 'See [docs](https://a.io/x_(y))[2]\nИсточник: «https://b.io»\n1. https://c.io/a.';
  const sources = ['https://a.io/x_(y)', 'https://b.io', 'https://c.io/a', 'https://a.io/x_(y)'];
  expect(createSourceReader()(answer, false)).toEqual(sources);
});

test.each([
  ['docs', 'https://a.io/x', false],
  ['https://www.a.io/long…', 'https://a.io/long/way', false],
  ['https://a.io', 'https://b.io/a.io', true],
  ['www.a.io', 'https://b.io', true],
])('the label %j of a link to %s misleads: %s', (label, address, misleads) => {
  expect(isMisleading(label, address)).toBe(misleads);
});

test.each([
  'https://a',
  'https://a/(',
  'https://a/)',
  'https://a/[1]',
  '[1]',
  'https://a.',
  '](https://a/',
  '](https://a(b)',
])('keeps pace with a long run of %j', (piece) => {
  const find = (length: number) => findAddresses(`https://a/${piece.repeat(length / piece.length)}`);
  expect(timeGrowth(find, 200_000)).toBeLessThan(LINEAR);
});

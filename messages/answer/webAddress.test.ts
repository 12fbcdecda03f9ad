/*
 * Checks how web addresses are found in an answer, which of them become its sources, how far a
 * link's label is shortened, and whether a label names another site than the one that the link
 * opens. Some tests list inputs with their expected results. Others repeat a short piece up to a
 * given length and hold the measured growth in time against `MAX_LINEAR_GROWTH`, so that a search
 * whose time grows much faster than its text fails.
 */
import { expect, test } from 'vitest';
import { MAX_LINEAR_GROWTH, measureTimeGrowth } from '~/tests/timeGrowth';
import { readSources, removeSourceNumbers } from './answerSources';
import { findAddresses, isMisleadingLabel, shortLabelLength } from './webAddress';

// Brackets stay where they are part of an address: "x_(y)?z[0]=1" keeps both pairs, but the ")"
// that closes a bracket opened before the address is left out, and so is a source number such as
// "[1]" behind it. An address with a user name before "@" isn't found at all.
test.each([
  ['Источник: «https://b.io»', ['https://b.io']],
  ['https://b.io-это https://a-b.co-op', ['https://b.io', 'https://a-b.co-op']],
  ['https://b.io。https://b.io—ja, https://b.io的', ['https://b.io', 'https://b.io', 'https://b.io']],
  ['[docs](https://a.io/x)[2] (https://a.io/y)[3]', ['https://a.io/x', 'https://a.io/y']],
  ['(https://a.io/x_(y)?z[0]=1) and https://a.io/x[1].', ['https://a.io/x_(y)?z[0]=1', 'https://a.io/x']],
  ['{"url":"https://a.io/x","at":"http://b.io:80/"}', ['https://a.io/x', 'http://b.io:80/']],
  ['https://пример.рф/путь, **https://a.io/?q=1**', ['https://пример.рф/путь', 'https://a.io/?q=1']],
  ['https://bank.example@a.io https://', []],
])('finds in %j the addresses %j', (text, addresses) => {
  expect(findAddresses(text).map(({ address }) => address)).toEqual(addresses);
});

/**
 * This host has 43 characters, more than the 40 at which ordinary labels are cut. Its end tells
 * which site it is, so a cut within it would show just the familiar start.
 */
const HOST = 'signin.my-accounts.v3.bank.com.evil.example';

test.each([
  ['Go to Bank/signin.accounts.v3.google.com.evil.example', 'Go to Bank/signin.accounts.v3.google.com.evil.example'],
  ['See v1.0/signin.accounts.my.google.com.evil.example/x', 'See v1.0/signin.accounts.my.google.com.evil.example...'],
  ['Forty letters and no more of long titles, as ever', 'Forty letters and no more of long titles...'],
  ['https://a.example/news/a.title.that.has.many.parts', 'https://a.example/news/a.title.that.has....'],
  [`https://${HOST}/login`, `https://${HOST}...`],
  [`https:///${HOST}/login`, `https:///${HOST}...`],
  [`https://${HOST}`, `https://${HOST}`],
  [`${HOST}?next=/`, `${HOST}...`],
  [`Sign in at https://${HOST}/login`, `Sign in at https://${HOST}...`],
  [`Sign in https:// ${HOST}:80/login`, `Sign in https:// ${HOST}:80...`],
])('shortens the label %j, but never within a host', (label, shown) => {
  const end = shortLabelLength(label);
  expect(label.slice(0, end) + (end < label.length ? '...' : '')).toBe(shown);
});

test('the source numbers of an answer lead to the addresses that it contains', () => {
  const answer = 'See [docs](https://a.io/x_(y))[3]\nИсточник: «https://b.io»\n1. https://c.io/a.';
  // The answer has three addresses, but the list has four entries: the address linked just before
  // "[3]" comes first, and again at index 3.
  const sources = ['https://a.io/x_(y)', 'https://b.io', 'https://c.io/a', 'https://a.io/x_(y)'];
  expect(readSources(answer)).toEqual(sources);
});

const HOTEL = 'Stay at https://hotel.io [1], see https://b.io/x [2].';

// Two or more addresses at the end of an answer are its sources, and those in the text above them
// are dropped. In the last two cases a single address follows, and the paragraph's first address
// counts too.
test.each([
  ['lines of addresses', `${HOTEL}\n\nhttps://c.io\nhttps://d.io\n`, ['https://c.io', 'https://d.io']],
  [
    'numbered and labelled addresses',
    `${HOTEL}\n\n1. https://c.io\n**Source:** https://d.io`,
    ['https://c.io', 'https://d.io'],
  ],
  [
    'numbered addresses with Chinese letters',
    `${HOTEL}\n\n1. https://c.io/iPhone手机\n2. https://d.io/2024年`,
    ['https://c.io/iPhone手机', 'https://d.io/2024年'],
  ],
  [
    'addresses with blank lines between them',
    `${HOTEL}\n\n[1] https://c.io\n\n[2] https://d.io`,
    ['https://c.io', 'https://d.io'],
  ],
  [
    'addresses below a paragraph with another address',
    `${HOTEL}\nhttps://e.io\n\nhttps://c.io\nhttps://d.io`,
    ['https://c.io', 'https://d.io'],
  ],
  [
    'addresses, and contains other numbers in brackets',
    `${HOTEL} [2011] \`a[3]\`\nhttps://c.io\nhttps://d.io`,
    ['https://c.io', 'https://d.io'],
  ],
  ['only one address', `${HOTEL}\nhttps://c.io`, ['https://hotel.io', 'https://c.io']],
  ['text behind the last address', `${HOTEL}\nhttps://c.io is it`, ['https://hotel.io', 'https://c.io']],
])('finds the sources of an answer that ends with %s', (_end, answer, sources) => {
  expect(readSources(answer)).toEqual(sources);
});

test.each(['[1]', '[1](https://a', '`', '1. https://a\n', '\n', ': https://a\n', 'a:', '- '])(
  'the time to find the sources grows only with the length of an answer of many %j',
  (piece) => {
    const read = (length: number) => {
      // Dividing by the piece's length makes the texts about equally long for all pieces. `repeat`
      // drops a fraction, so a length of 100,000 gives 33,333 times "[1]".
      const text = `${piece.repeat(length / piece.length)}https://a`;
      removeSourceNumbers(text, readSources(text));
    };
    expect(measureTimeGrowth(read, 100_000)).toBeLessThan(MAX_LINEAR_GROWTH);
  },
);

test.each([
  ['docs', 'https://a.io/x', false],
  ['https://www.a.io/long…', 'https://a.io/long/way', false],
  ['https://a.io', 'https://b.io/a.io', true],
  ['www.a.io', 'https://b.io', true],
  ...[
    'bank.com',
    'bank.com/login',
    'BANK.com',
    'bank．com',
    'bank。com',
    'bankꓸcom',
    'bank.com⧸login',
    '\u202enigol/elpmaxe.knab',
    'ba\u200bnk\u2060.com',
    'bank.com.',
    'bank.com:443',
    'user@bank.com',
    'xn--80ak6aa92e.com',
    'банк.рф',
    '→ bank.com ✓',
    '(bank.com)',
    'bank.com › login',
    'https:// bank.com',
    `bank.com${' '.repeat(30)}x`,
    'bank.com\nx',
    'bank.com.b.io',
    'allegro.pl',
    'bank.com()',
    'bank.de()',
    'bank.org()',
    'bank.pl/x()',
    'bank.com.py',
  ].map((label): [string, string, boolean] => [label, 'https://b.io/bank.com', true]),
  ...[
    'Node.js',
    'index.html',
    'main.py',
    'e.g.',
    'U.S.',
    'example.com docs',
    'GPT-4.1-mini',
    'version 2.0.1',
    'J.K.Rowling',
    'Done. Next',
    'numpy.array',
    'Array.prototype.map',
    'README.md',
    'install.sh',
    'St.Petersburg',
    'Program.cs',
    'torch.nn',
    'Math.PI',
    'Array.of()',
    'df.info()',
    'date.today()',
    'java.io',
    'System.IO',
    'ASP.NET',
    'b.io',
    'B.io/x',
    'HTTPS://b.io',
  ].map((label): [string, string, boolean] => [label, 'https://b.io/x', false]),
  ['wikipedia.org', 'https://en.wikipedia.org/wiki/A', false],
  ['пример.рф', 'https://xn--e1afmkfd.xn--p1ai/', false],
])('the label %j of a link to %s misleads: %s', (label, address, misleads) => {
  expect(isMisleadingLabel(label, address)).toBe(misleads);
});

test.each(['a.', 'a', '!', ' ', 'a@', 'a. ', '/', 'a.b ', '//', 'a:', '\u0301'])(
  'the time to check a label grows only with its length: many %j',
  (piece) => {
    const judge = (length: number) => {
      const label = piece.repeat(length / piece.length);
      isMisleadingLabel(label, 'https://b.io');
      // Here the pieces follow what looks like the start of a host, and a last word keeps them
      // from being the label's end.
      isMisleadingLabel(`b.c${label} d`, 'https://b.io');
    };
    expect(measureTimeGrowth(judge, 100_000)).toBeLessThan(MAX_LINEAR_GROWTH);
  },
);

test.each([
  'https://a',
  'https://a/1を',
  'https://a/(',
  'https://a/)',
  'https://a/[1]',
  '[1]',
  'https://a.',
  '](https://a/',
  '](https://a(b)',
])('the time to find addresses grows only with the length of a text of many %j', (piece) => {
  // The text begins with an address, so the first piece directly continues its path.
  const find = (length: number) => findAddresses(`https://a/${piece.repeat(length / piece.length)}`);
  expect(measureTimeGrowth(find, 200_000)).toBeLessThan(MAX_LINEAR_GROWTH);
});

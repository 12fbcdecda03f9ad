/*
 * Tests the inline parser with two tables of cases. In the first, each text goes through
 * `parseInline`, and `write` turns the resulting pieces into one string, which is compared with
 * the expected one. So a change to the short form that `write` produces also changes what the
 * expected strings must look like. The second table repeats a short fragment up to a given length
 * and checks how the parsing time grows, not what the parser returns.
 */
import { describe, expect, test } from 'vitest';
import { MAX_LINEAR_GROWTH, measureTimeGrowth } from '~/tests/timeGrowth';
import { type InlineOptions, type InlinePiece, parseInline } from './markdownInline';

/** Writes the result in a short form, so that each test case fits on a line. */
const write = (pieces: InlinePiece[]): string =>
  pieces
    .map((piece) => {
      // A string gets no wrapper, so marks that stay text look the same in the expected result as
      // in the input, as in "2**3".
      if (typeof piece === 'string') return piece;
      // The tag is the name of the mark, not what was typed: "<b>" is written as "<strong>".
      // Children are written recursively, which shows the nesting. In "***d***", the closing run
      // first uses two asterisks for "strong" and then the remaining one for "em", so "em" is
      // outside.
      if (piece.kind === 'mark') return `<${piece.mark}>${write(piece.children)}</${piece.mark}>`;
      if (piece.kind === 'code') return `{code ${piece.text}}`;
      // The source isn't trimmed, so "$ a + b $" gives two spaces after "math". The "…" appears
      // only if the end of the formula hasn't arrived, which needs `isOpen`.
      if (piece.kind === 'formula')
        return `{${piece.isDisplayed ? 'display' : 'math'} ${piece.source}${piece.isArriving ? '…' : ''}}`;
      // A bare URL is its own label, so it appears on both sides of the arrow.
      if (piece.kind === 'link') return `{${piece.label} → ${piece.address}}`;
      // Only breaks and sources are left here, which is why TypeScript accepts `piece.number`. The
      // address that a source can have isn't written.
      return piece.kind === 'break' ? '{break}' : `{source ${piece.number}}`;
    })
    .join('');

// The order of the cases doesn't matter: each call creates its own `InlineParser`, and `matchAt`
// sets `lastIndex` before it uses one of the shared patterns.
describe('parseInline', () => {
  test.each<[string, string, InlineOptions?]>([
    [
      '**a *b* c** and ***d*** ~~e~~ _f_',
      '<strong>a <em>b</em> c</strong> and <em><strong>d</strong></em> <s>e</s> <em>f</em>',
    ],
    ['**Итог:**текст', '<strong>Итог:</strong>текст'],
    ['5 * 3 * 2, 2**3 + x**2, snake_case_name, ____', '5 * 3 * 2, 2**3 + x**2, snake_case_name, ____'],
    ['lone ** here\nand **there**', 'lone ** here\nand <strong>there</strong>'],
    ['`a **b**` and ``c ` d``', '{code a **b**} and {code c ` d}'],
    ['\\*no\\* &lt;b&gt;', '*no* <b>'],
    ['<code>a &#124; b&nbsp;</code>', '{code a | b&nbsp;}', { isCell: true }],
    ['a<br/>b H<sub>2</sub>O', 'a{break}b H<sub>2</sub>O'],
    [
      'So: <ul class="x"><li>Fast</li> <li><p><b id="b">Cheap</b></p></li></ul><p>End</p>',
      'So: {break}• Fast{break}• <strong>Cheap</strong>{break}End',
      { isCell: true },
    ],
    [
      '<a href="https://a.example/?b&amp;c" target="_blank"><i>A</i></a> <a href="javascript:b">B</a> <a href=\'x\'>C</a>',
      '{A → https://a.example/?b&c} B C',
      { isCell: true },
    ],
    [
      '<span style="color: red">List<String></span> <img src="https://a.example">x<y>',
      'List<String> x<y>',
      { isCell: true },
    ],
    ['<ul> and <ol>', '<ul> and <ol>', { isCell: true }],
    ['<div></div>', '<div></div>', { isCell: true }],
    ['<ul><li>Fast', '• Fast', { isCell: true, isOpen: true }],
    ['<ul><li>a</li></ul>', '<ul><li>a</li></ul>'],

    ['It costs $5 or $6.', 'It costs $5 or $6.'],
    ['От 100$ до 200$', 'От 100$ до 200$'],
    [
      '$100 \\text{ km}$, $0 = Rc - p$, $2\\lambda xp$',
      '{math 100 \\text{ km}}, {math 0 = Rc - p}, {math 2\\lambda xp}',
    ],
    ['$\\$5 + \\$6$', '{math \\$5 + \\$6}'],
    ['From $5 today to 10$ tomorrow', 'From $5 today to 10$ tomorrow'],
    ['$x$ and $ a + b $ and \\(c\\) and $AB$', '{math x} and {math  a + b } and {math c} and {math AB}'],
    ['$x$ and $AB$', '{math x} and $AB$', { isCell: true }],
    // Price levels, prices, variables, names of shares such as "$AAPL", and spreadsheet cells aren't formulas, and stay
    // as typed.
    ...[
      'Price range: $$–$$$, or from $$ to $$$$',
      '$ = cheap, $$ = moderate (10-25), $$$ = expensive',
      'Price: $$\nRating: 4.5\nPrice: $$',
      "Ann's ($$, Thai), Joe's ($$, Italian)",
      '$HOME and $PATH, $HOME/$USER',
      '$a = $b + $c; $_GET and $_POST; $x and $y = 5',
      '=$A$1*$B$2, $AAPL rose, $TSLA fell',
      'costs $5 and y costs $7',
      'It costs 100 $ or 200 $, (100$) or (200$)',
      '5$/month, 10$/year; 10$-20$',
      '$1 = 0.92€, and 1€ = 1.09$',
      'R$ 50 e R$ 70, US$ and A$ only',
      '人均$$，环境好；人均$$',
    ].map((text): [string, string] => [text, text]),
    ['价格$5，数量$n$', '价格$5，数量{math n}'],
    ['$x$ costs $5, $y$ costs $7', '{math x} costs $5, {math y} costs $7'],
    ['$2x+1$, $5$, $n=3$ and $x^2 $', '{math 2x+1}, {math 5}, {math n=3} and {math x^2 }'],
    ['the $n$th, 2$x$, 10$^{-3}$, $a$$b$', 'the {math n}th, 2{math x}, 10{math ^{-3}}, {math a}{math b}'],
    ['$$Net Profit = Total Revenue$$', '{display Net Profit = Total Revenue}'],
    // These are formulas, although they look like other text. For example, they begin with a minus, contain a bar or
    // words, or have a space at one end.
    ...[
      '- x',
      '| \\psi \\rangle',
      '| x | = 5',
      ' - \\frac{1}{2} ',
      '3 | 12',
      'Gross Margin \\times 2',
      'dx dy',
      'a + b ',
      ' f(x)',
      'a \\\\',
    ].map((source): [string, string] => [`$${source}$ and $$${source}$$`, `{math ${source}} and {display ${source}}`]),
    ['Price: $$ – Thai, near the', 'Price: $$ – Thai, near the', { isOpen: true }],
    ['$$\nGross mar', '{display \nGross mar…}', { isOpen: true }],
    [
      '$$\nGross margin of all our shops and services = x',
      '{display \nGross margin of all our shops and services = x…}',
      { isOpen: true },
    ],
    [
      '$$\nGreat pizza and pasta right behind the station',
      '$$\nGreat pizza and pasta right behind the station',
      { isOpen: true },
    ],
    ['so $$a\n=b$$ or \\[c\\]', 'so {display a\n=b} or {display c}'],

    ['See [the *page*](https://a.example/x_(y)).', 'See {the page → https://a.example/x_(y)}.'],
    [
      'At https://a.example/x. Or (https://b.example)',
      'At {https://a.example/x → https://a.example/x}. Or ({https://b.example → https://b.example})',
    ],
    [
      'https://a.io/1の\nhttps://b.io/1のこと。',
      '{https://a.io/1の → https://a.io/1の}\n{https://b.io/1 → https://b.io/1}のこと。',
    ],
    ['«https://a.io»、https://b.io。', '«{https://a.io → https://a.io}»、{https://b.io → https://b.io}。'],
    ['[[1]](https://a.io) [arr[0] docs](https://b.io)', '{[1] → https://a.io} {arr[0] docs → https://b.io}'],
    ['a &mdash; b &#8594; c &nosuch; d\\\ne', 'a — b → c &nosuch; d{break}e'],
    ['Said [1][22] and a[i]', 'Said {source 1}{source 22} and a[i]'],
    ['[**bank**.`com`](https://a.io)', '{bank.com → https://a.io}'],
    ['![chart](https://a.example/p.png)', '{chart → https://a.example/p.png}'],

    ['now **bo', 'now <strong>bo</strong>', { isOpen: true }],
    ['now `co', 'now {code co}', { isOpen: true }],
    ['now \\(x + ', 'now {math x + …}', { isOpen: true }],
    ['now [page](https://a.exa', 'now page', { isOpen: true }],
  ])('reads %j', (text, expected, options) => {
    expect(write(parseInline(text, options))).toBe(expected);
  });

  // Many of these fragments begin something that never ends, over and over. For example, "\\(a"
  // fits 33,333 times into 100,000 characters. Without the remembered result in
  // `InlineParser.find`, each of them would search the rest of the text for "\\)" again, and the
  // time would grow with the square of the length.
  test.each([
    ['brackets', '['],
    ['links without an end', '[a](http://x'],
    ['links with an incomplete address', '[a](h'],
    ['addresses and brackets', 'https://a))'],
    ['addresses without spaces', 'https://a/1の'],
    ['asterisks', '*a '],
    ['backticks', '`` ` '],
    ['dollar signs', '$a '],
    ['double dollar signs', '$$a '],
    ['tags', '<b>'],
    ['formulas without an end', '\\(a'],
    ['mixed marks', '*a _b ~~c '],
    ['entities', '&lt'],
    ['escaped dollar signs', '$a \\$'],
    ['brackets within brackets', '[[a] '],
    ['line breaks of TeX', '$\\\\'],
    ['list items', '<li> </li>'],
    ['links without an end', '<a href="https://a.example">'],
    ['links without an address', '<a href="x"></a>'],
    ['unfinished tags', '<a '],
  ])('the time grows only with the length of a text of many %s', (_name, piece) => {
    // The results are dropped, because only the time counts. The three calls take different paths:
    // with `isOpen`, the first "\\(" takes the whole rest as an arriving formula, while "<li>" is
    // read as a tag only with `isCell`.
    const read = (length: number) => {
      // `repeat` rounds the count down, so the text can be slightly shorter than `length` before
      // the ending is added. The "b" in the ending matters for the list items: `hasWords` needs
      // text besides tags, or else the cell parser would leave "<li>" as typed and skip the code
      // to be measured.
      const text = `${piece.repeat(length / piece.length)} b$$`;
      parseInline(text);
      parseInline(text, { isOpen: true });
      parseInline(text, { isCell: true });
    };
    // `read` is passed without being called, so the helper decides when it runs and with which
    // lengths. A result equal to the limit fails too.
    expect(measureTimeGrowth(read, 100_000)).toBeLessThan(MAX_LINEAR_GROWTH);
  });
});

/*
 * Checks how an answer is split into blocks, how its list items are read, how code that broke off
 * gets its end, and how a growing answer is parsed piece by piece. The results of parseBlocks for
 * a whole text serve as the measure for createAnswerParser, which must return the same blocks at
 * the end, grouped into sections. The sample answer below is shared by the tests of all three, so
 * a change to it affects each of them.
 */
import { describe, expect, test } from 'vitest';
import { MAX_LINEAR_GROWTH, measureTimeGrowth } from '~/tests/timeGrowth';
import { createAnswerParser } from './answerParser';
import { type AnswerBlock, closeUnfinishedCode, parseBlocks, parseListItems } from './markdownBlocks';

/**
 * Holds the kinds of block close together, often without a blank line between them. It begins with
 * four spaces, which make its first line indented code, and ends inside an open fence. Text that
 * is appended must therefore begin with a line break and three backticks, or it becomes part of
 * that code. The "\n\n" inside the print call is a real blank line, followed by a line that looks
 * like a heading but must stay code.
 */
const ANSWER = `    indented = 1

Intro with **bold**
second line

# Title
Text right below:
- one
- two
  - nested

  more of two
1. first

\`\`\`python
print("a\n\n# not a heading")
\`\`\`
2. second

   \`\`\`python
   x = 1

   y = 2
   \`\`\`

| a | b |

|---|:-:|
| 1 | 2 |

| 3 | 4 |
Sum:
$$
a

- b
$$
> quote
> - \`\`\`python
>   z
>   \`\`\`

---
\\[ x
+ y \\]

~~~html
<b>
~~~
1999. A year

| c |
|---|

| d |
|---|

See https://a.example/x
https://b.example
https://c.example

\`\`\`python
open`;

/** Returns the kinds and texts of the blocks, without their positions in the answer. */
const shapeOf = (blocks: AnswerBlock[]) =>
  blocks.map((block) => (block.kind === 'divider' ? 'divider' : `${block.kind}: ${block.text.trimEnd()}`));

describe('parseBlocks', () => {
  test('finds every kind of block', () => {
    // The last paragraph lacks the two addresses below its first line, because addresses that
    // stand alone at the end of a paragraph can count as its sources. The shapes show only the
    // text; a later test reads the sources.
    expect(shapeOf(parseBlocks(ANSWER))).toEqual([
      'code: indented = 1',
      'paragraph: Intro with **bold**\nsecond line',
      'heading: Title',
      'paragraph: Text right below:',
      'list: - one\n- two\n  - nested\n\n  more of two',
      'list: 1. first',
      'code: print("a\n\n# not a heading")',
      'list: 2. second\n\n   ```python\n   x = 1\n\n   y = 2\n   ```',
      'table: | a | b |\n\n|---|:-:|\n| 1 | 2 |\n\n| 3 | 4 |',
      'paragraph: Sum:\n$$\na\n\n- b\n$$',
      'quote: > quote\n> - ```python\n>   z\n>   ```',
      'divider',
      'paragraph: \\[ x\n+ y \\]',
      'code: <b>',
      'list: 1999. A year',
      'table: | c |\n|---|',
      'table: | d |\n|---|',
      'paragraph: See https://a.example/x',
      'code: open',
    ]);
  });

  // Each case has a name for the test title, the answer, and the expected shapes. Many cases pair
  // a block with something that looks like it. For example, a blank line doesn't end the table in
  // the sample answer when another row follows, but here "| b |" begins a second table, because a
  // row of dashes comes below it. Likewise, "$$" before a blank line is a price level, while the
  // "$$" after "We get" opens a formula that runs across a blank line.
  test.each([
    [
      'two separate tables',
      '| a |\n|---|\n| 1 |\n\n| b |\n|---|\n| 2 |',
      ['table: | a |\n|---|\n| 1 |', 'table: | b |\n|---|\n| 2 |'],
    ],
    [
      'a table without outer bars whose first heading is "#", and titles that look similar',
      '# | a\n--|--\n1 | b\n\n# C | D\n## | E\n# F\tG',
      ['table: # | a\n--|--\n1 | b', 'heading: C | D', 'heading: | E', 'heading: F\tG'],
    ],
    [
      'indented code',
      'So:\n\n    # note\n    a = 1\n\n    b = 2\nDone\n    # wrapped',
      ['paragraph: So:', 'code: # note\na = 1\n\nb = 2', 'paragraph: Done\n    # wrapped'],
    ],
    [
      'the blocks below a price level',
      'Price: $$\n\n- a\n\nWe get $$\nx\n\n+ y\n$$\n$$$\n\nPrice: $$',
      ['paragraph: Price: $$', 'list: - a', 'paragraph: We get $$\nx\n\n+ y\n$$\n$$$', 'paragraph: Price: $$'],
    ],
    [
      'a formula made of words, and the blocks below it',
      '$$\nGross margin = (Revenue - COGS) / Revenue\n- Cost\n$$\n# So\n$$\nNet profit\n\\times 2\n$$\n- a',
      [
        'paragraph: $$\nGross margin = (Revenue - COGS) / Revenue\n- Cost\n$$',
        'heading: So',
        'paragraph: $$\nNet profit\n\\times 2\n$$',
        'list: - a',
      ],
    ],
    [
      'restaurants with their price levels',
      "Joe's\n$$\nGreat pizza: https://a.io/?q=1\n- Thai\n\nAnn's = best\n$$\nFine food\n\n- a",
      [
        "paragraph: Joe's\n$$\nGreat pizza: https://a.io/?q=1",
        'list: - Thai',
        "paragraph: Ann's = best\n$$\nFine food",
        'list: - a',
      ],
    ],
    [
      'restaurants with an equals sign in their lines',
      "Joe's\n$$\nMenu: joes.io/?id=4\n\n### Ann's\n$$\nFine food",
      ["paragraph: Joe's\n$$\nMenu: joes.io/?id=4", "heading: Ann's", 'paragraph: $$\nFine food'],
    ],
    [
      'a formula made of words, with Windows line breaks',
      '$$\r\nNet profit\r\n- Cost = x\r\n$$',
      ['paragraph: $$\r\nNet profit\r\n- Cost = x\r\n$$'],
    ],
    ['no code in a list', '- a\n\n      b', ['list: - a\n\n      b']],
    [
      'code whose fence follows other words in its line',
      'Here: ```python\na = 1\nb = 2```\nSo: ```js:main.js\nc\n```\nDone ```a``` and\n```b```, ```https://a\nc```',
      [
        'paragraph: Here:',
        'code: a = 1\nb = 2',
        'paragraph: So:',
        'code: c',
        'paragraph: Done ```a``` and\n```b```, ```https://a\nc```',
      ],
    ],
    [
      'code that begins beside its fence, but not a file name there',
      '```sql SELECT *\nFROM a\n```\n```Привет, Анна!\nДо завтра\n```\n```print(1)\n```\n```js title="b c"\nd\n```\n```rust,no_run\ne\n```',
      ['code: SELECT *\nFROM a', 'code: Привет, Анна!\nДо завтра', 'code: print(1)', 'code: d', 'code: e'],
    ],
    [
      'code whose comments contain code',
      '```rust\n/// ```\n/// f();\n/// ```\nfn f() {}\n```\n```js\n/**\n * ```js\n * g();\n * ```\n */\n```',
      ['code: /// ```\n/// f();\n/// ```\nfn f() {}', 'code: /**\n * ```js\n * g();\n * ```\n */'],
    ],
    [
      'code directly behind a number or a dash',
      'So:\n1.```js\na\n```\n-<code lang="js">b\nc</code>',
      ['paragraph: So:', 'paragraph: 1.', 'code: a', 'paragraph: -', 'code: b\nc'],
    ],
    [
      'code with such a fence in a list and in a quote',
      '- Run ```sh\n  a\n\nb```\n- c\n\n> So: ```js\n> d\n> ```\nDone',
      ['list: - Run ```sh\n  a\n\nb```\n- c', 'quote: > So: ```js\n> d\n> ```', 'paragraph: Done'],
    ],
    [
      'code between tags',
      'So: <code lang="js">a &lt; b&nbsp;</code>\nUse <code lang="js">b</code> and <code>c</code>\n<code>\nd\n\n- e</code>\nSee <code> and\n| `f` | <code lang="js">g</code> |',
      [
        'paragraph: So:',
        'code: a < b&nbsp;',
        'paragraph: Use <code lang="js">b</code> and <code>c</code>',
        'code: d\n\n- e',
        'paragraph: See <code> and\n| `f` | <code lang="js">g</code> |',
      ],
    ],
    [
      'no code where a text is about the tag',
      'Put it between <pre><code>\nand the end.\nA <code lang="js"> opens it.\n\nOr write ``<code lang="js">`` there.\n\n- Done',
      [
        'paragraph: Put it between <pre><code>\nand the end.\nA <code lang="js"> opens it.',
        'paragraph: Or write ``<code lang="js">`` there.',
        'list: - Done',
      ],
    ],
    [
      'an SVG drawing only at the start of an answer',
      '\n<svg>\n\n- <g/>\n</svg> \nDone\n<svg>\n\n> <svg>',
      ['code: <svg>\n\n- <g/>\n</svg>', 'paragraph: Done\n<svg>', 'quote: > <svg>'],
    ],
  ])('finds %s', (_name, text, shapes) => {
    expect(shapeOf(parseBlocks(text))).toEqual(shapes);
  });

  test.each([
    '```js title="a b"',
    '```python showLineNumbers {1,3}',
    '```ts twoslash {1, 3}',
    '```{r setup, echo=FALSE}',
    '```{r, fig.cap="A: b"}',
    '```diff lang=ts',
    '```c++',
    '```objective-c',
    '```plain text',
    '```1С',
    '```код',
    '```python: main.py',
    '```python (main.py)',
    '```tsx:app/(auth)/[id]/page.tsx',
    'So: ```tsx:./app/page.tsx',
    'So: ```bash:.env',
  ])('doesn’t show what describes the code in %s', (opening) => {
    // Takes the last block, because the openings that begin with "So:" put a paragraph before the
    // code. The code must be exactly "x", without any rest of the opening line.
    expect(shapeOf(parseBlocks(`${opening}\nx\n\`\`\``)).at(-1)).toBe('code: x');
  });

  // Here the words beside the fence are themselves the first line of the code, so they must stay
  // above "x" and not be dropped like a language or file name.
  test.each(['{', '[', '{"a": [', 'graph TD', '# main.py'])('keeps the code %s beside a fence', (code) => {
    expect(shapeOf(parseBlocks(`\`\`\`json ${code}\nx\n\`\`\``))).toEqual([`code: ${code}\nx`]);
  });

  test.each(['Total: 12.50', 'Website: hotel.example', 'URL: https://a.example/b.html', 'print (order.total)'])(
    'keeps the words of "%s" beside a fence',
    (line) => {
      // Looks only for the second word, such as "12.50", in all the shapes together. The words
      // must not get lost, but the test leaves open which kind of block holds them.
      expect(shapeOf(parseBlocks(`\`\`\`${line}\nx\n\`\`\``)).join()).toContain(line.split(' ')[1]);
    },
  );

  // The last case has a text and an address like the first, but is parsed at depth 1, as the
  // content of a list item. There the address stays ordinary text.
  test.each<[string, string, string[], depth?: number]>([
    ['at the end', 'Text\nhttps://a.example\nhttps://b.example\n', ['https://a.example', 'https://b.example']],
    ['before code', 'Text\n\nhttps://a.example\n\n```js\n1\n```', ['https://a.example']],
    ['with text below', 'Text\nhttps://a.example\n\nMore', []],
    ['without other text', 'https://a.example\nhttps://b.example', []],
    ['in a list', 'Text\nhttps://a.example', [], 1],
  ])('decides whether addresses %s are sources', (_name, text, sources, depth = 0) => {
    expect(parseBlocks(text, { depth }).flatMap((block) => (block.kind === 'paragraph' ? block.sources : []))).toEqual(
      sources,
    );
  });

  // The items under "1. a" are indented by two spaces, less than the three places that "1. "
  // takes, and must still belong to it. Two spaces are removed from each line, so "    - c"
  // becomes "  - c" and stays nested under "- b".
  test('reads nested items with any indent', () => {
    expect(parseListItems('1. a\n  - b\n    - c\n2. d')).toEqual([
      { number: 1, text: 'a\n- b\n  - c' },
      { number: 2, text: 'd' },
    ]);
    // An item whose first line is empty keeps the line break before its text, but loses the
    // carriage return. A dash gives null as the number.
    expect(parseListItems('-\r\n  a')).toEqual([{ number: null, text: '\na' }]);
  });
});

describe('closeUnfinishedCode', () => {
  // The added end must fit the opening: four backticks need four, since the three inside belong to
  // the code. An end is added on a line of its own, without a second line break if the text
  // already has one. Code below the first line of a list item gets an indented fence, but code
  // that begins in that first line gets one without indent. A quote needs no end, because the text
  // that follows it without ">" closes it together with its code.
  test.each([
    ['a fence of three backticks', '```js\nlet a', '```js\nlet a\n```'],
    ['a fence of four backticks', '````md\n```js\n```\n', '````md\n```js\n```\n````'],
    ['a fence of tildes', '~~~\na', '~~~\na\n~~~'],
    ['a fence behind other words', 'So: ```js\na', 'So: ```js\na\n```'],
    ['a fence without code', 'So: ```js', 'So: ```js\n```'],
    ['a tag', '<code lang="js">\na', '<code lang="js">\na\n</code>'],
    ['code in a list', '- a\n  ```js\n  b', '- a\n  ```js\n  b\n  ```'],
    ['code that begins in the first line of its list item', '1. ```js\n   b', '1. ```js\n   b\n```'],
    ['an HTML page without a fence', '<!doctype html>\n<p>a', '<!doctype html>\n<p>a\n</html>'],
    ['an SVG drawing', '<svg width="9">\n<g>', '<svg width="9">\n<g>\n</svg>'],
    ['code in a quote needs none', '> ```js\n> a', '> ```js\n> a'],
    ['code that has an end needs none', '```js\na\n```', '```js\na\n```'],
  ])('adds the missing end: %s', (_name, text, closed) => {
    expect(closeUnfinishedCode(text)).toBe(closed);
  });

  test('keeps a notice below the answer out of the code, wherever the answer broke off', () => {
    // The first fence closes the code that the sample answer leaves open. Code behind words, code
    // between tags with a blank line and a list sign inside, and an HTML page follow.
    const text = `${ANSWER}\n\`\`\`\n\nSo: \`\`\`js\nlet a;\`\`\`\nAs: <code lang="js">a\n\n- b</code>\n<html>\n<p>a\n</html>`;
    // Cuts the text after every single character, so a break also falls inside fences, tags and
    // list signs.
    for (let end = 1; end <= text.length; end++) {
      // The blank line before the notice matters: the notice must begin a paragraph, even after a
      // list, a table or a quote that broke off.
      const last = parseBlocks(`${closeUnfinishedCode(text.slice(0, end))}\n\nNotice`).at(-1);
      // If the notice fell into unfinished code, the kind of the last block would be "code".
      // Comparing both values at once shows in a failure which of them is wrong.
      expect([last?.kind, last?.text.endsWith('Notice')]).toEqual(['paragraph', true]);
    }
  });
});

describe('createAnswerParser', () => {
  /** Returns pseudo-random lengths, which are the same in each test run. */
  function* pieceLengths(seed: number) {
    // The generator never ends, so its caller must leave the loop. A seed divisible by 3 gives
    // lengths from 1 to 3, any other seed lengths from 1 to 40. With seed 1, the state becomes
    // 48271, whose remainder by 40 is 31, so the first piece has 32 characters.
    for (let state = seed; ; ) {
      state = (state * 48271) % 2147483647;
      yield 1 + (state % (seed % 3 === 0 ? 3 : 40));
    }
  }

  test('returns the same blocks as for the whole text, wherever the pieces end', () => {
    // In the first formula, the "=" comes only after lines that look like list items and a
    // heading. While the answer grows, the meaning of those lines can change, and blocks found
    // earlier must be replaced.
    const words =
      '$$\nNet profit\n- Costs\n# of all\n- years\n1. = x\n$$\n$$\nGood food\n- a\n# b\n- c\n\nd = e\n\n$$\nFine = food\n- a\n\n- b\n$$\nFine food\n\n';
    const text = `${ANSWER}\n\`\`\`\n\n${words}So: \`\`\`js\nlet a;\`\`\`\nAs: <code lang="js">a\n\n- b</code> or\n<code>\n# c\n\nd</code>\n${ANSWER}`;
    const whole = parseBlocks(text);
    for (let seed = 1; seed <= 24; seed++) {
      const cut = createAnswerParser();
      let end = 0;
      // The parser gets the whole text up to the current end each time, not just the new piece.
      // The end may pass the length of the text, which slice allows.
      for (const length of pieceLengths(seed)) {
        end += length;
        const sections = cut(text.slice(0, end));
        // Comparing after each piece parses the whole beginning again, which is slow for many
        // short pieces, so only two seeds do it. The blocks are compared with their positions, not
        // only by shape.
        if (seed <= 2) expect(sections.flat()).toEqual(parseBlocks(text.slice(0, end)));
        if (end >= text.length) break;
      }
      // The loop has already passed the complete text, so this call also checks that the same text
      // given twice changes nothing.
      expect(cut(text).flat()).toEqual(whole);
    }
  });

  test.each<[string, (length: number) => string]>([
    ['spaces behind backticks', (length) => `x\`\`\`${' '.repeat(length)}!\n`],
    ['spaces behind backticks in a list', (length) => `- x\`\`\`${' '.repeat(length)}!`],
    ['backticks before the fence', (length) => `a${'`'.repeat(length)}x \`\`\`py\n`],
    ['code tags without an end', (length) => 'a <code>b\n'.repeat(length / 10)],
    ['lines with nothing but a code tag', (length) => '<code>\n'.repeat(length / 7)],
    ['code between tags in one line', (length) => `${'<code lang="js">a</code> '.repeat(length / 25)}\n`],
    ['code tags in one line', (length) => `${'<code lang="js"> <code>'.repeat(length / 20)}\n`],
  ])('the time grows only with the length of an answer that has many %s', (_name, write) => {
    // Each measurement needs a parser of its own, because a parser remembers its last text. The
    // four calls pass a quarter, a half, three quarters and all of the text. That is 2.5 times its
    // length in total, so even reading everything again in each call stays linear.
    const grow = (length: number) => {
      const text = write(length);
      const cut = createAnswerParser();
      for (let piece = 1; piece <= 4; piece++) {
        cut(text.slice(0, (text.length * piece) / 4));
      }
    };
    expect(measureTimeGrowth(grow, 40_000)).toBeLessThan(MAX_LINEAR_GROWTH);
  });

  test('keeps the objects of unchanged blocks, and starts again for another text', () => {
    const cut = createAnswerParser();
    const text = 'One paragraph.\n\n'.repeat(40);
    const before = cut(text);
    const after = cut(`${text}More`);
    // Compares the sections by identity, not by content, so a caller can tell from the object
    // alone that a section is unchanged.
    expect(after.slice(0, 3).every((section, place) => section === before[place])).toBe(true);
    // The fourth section may be a new array, but its first block must still be the same object.
    expect(after[3]?.[0]).toBe(before[3]?.[0]);
    // "Other" doesn't continue the earlier text, so nothing remembered from that text may appear
    // in the result.
    expect(cut('Other').flat()).toEqual(parseBlocks('Other'));
  });
});

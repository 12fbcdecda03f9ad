/*
 * Checks how a message is cut into text and code, and that long, awkward input doesn't slow this
 * down. The first table compares the whole list of parts, so their order counts, and so does the
 * joining of neighbouring texts into one part. The second table ignores the result and measures
 * only the time. The calls share no state, so cases can be added or moved freely.
 */
import { describe, expect, test } from 'vitest';
import { type CodeBlockPart, splitCodeBlocks } from './codeBlocks';

const text = (value: string): CodeBlockPart => ({ code: false, text: value });
/**
 * `lang` is the name expected in the result, after translation: a fence marked "c++" needs 'cpp'
 * here.
 */
const code = (lang: string, value: string): CodeBlockPart => ({ code: true, text: value, lang });

describe('splitCodeBlocks', () => {
  // Each row holds a name, the message and its parts. Several rows differ in one detail that
  // decides the case: `<br>` makes a message with a link prose, while a link alone is one html
  // part. In "if a <b and c < d", `<b` doesn't count as a layout tag because no ">" follows.
  test.each<[string, string, CodeBlockPart[]]>([
    ['nothing', '', []],
    ['prose', 'a < b & c', [text('a < b & c')]],
    [
      'a fence within prose',
      'Intro\n```sql\nselect 1\n```\nOutro',
      [text('Intro\n'), code('sql', 'select 1\n'), text('\nOutro')],
    ],
    ['the names of C++ and C#', '```c++\na``````c#\nb```', [code('cpp', 'a'), code('csharp', 'b')]],
    ['a fence without a language, or empty', '```\n  x```-``````', [code('', 'x'), text('-'), code('', '')]],
    ['a fence that is still arriving', 'See:\n```html\n<a>1</a>', [text('See:\n```html\n<a>1</a>')]],
    [
      'an open fence after a closed one',
      '```js\n1```then ```html\n<code>2</code>',
      [code('js', '1'), text('then ```html\n<code>2</code>')],
    ],
    [
      'code elements inside a fence, which are code',
      '```html\n<code>npm i</code> now\n```',
      [code('html', '<code>npm i</code> now\n')],
    ],
    [
      'code elements outside of fences',
      '<p>Run <code lang="c#">x &lt; y</code>, not <code>z</code>.\n```\n1```',
      [text('<p>Run '), code('csharp', 'x < y'), text(', not '), code('', 'z'), text('.\n'), code('', '1')],
    ],
    ['a code element that is never closed', '<b>x</b> <code>y', [text('<b>x</b> <code>y')]],
    [
      'entities, once in code and never in text',
      '&lt;```&lt;div&gt; &amp;lt;```',
      [text('&lt;'), code('', '<div> &lt;')],
    ],
    ['markup alone', '<a href="/x" download>1 &amp; 2</a>', [code('html', '<a href="/x" download>1 &amp; 2</a>')]],
    ['markup with a quote left open', '<a title="x>', [code('html', '<a title="x>')]],
    ['prose with layout tags', 'one<br>two <a href="/x">3</a>', [text('one<br>two <a href="/x">3</a>')]],
    ['comparisons that only look like tags', 'if a <b and c < d', [text('if a <b and c < d')]],
  ])('cuts %s', (_name, message, parts) => {
    expect(splitCodeBlocks(message)).toEqual(parts);
  });

  // Each message repeats a piece that could make a search start over or go back many times. For
  // example, `b="c d="` can be read as one quoted attribute, or as `b="c` followed by `d="`.
  // Without the set of tried positions, these choices would multiply with each repetition.
  test.each([
    ['an open fence and blanks', `\`\`\`js${' '.repeat(200_000)}`],
    ['open code elements', '<code>'.repeat(35_000)],
    ['open layout tags', '<p '.repeat(70_000)],
    ['attributes that can be read in two ways', `<a ${'b="c d=" '.repeat(25_000)}`],
    ['tags within attributes', '<a b=<a c="<a d=\' '.repeat(12_000)],
    ['blanks in a tag', `<a${' '.repeat(200_000)}`],
    ['many fences', '```js\nx\n```\ny '.repeat(15_000)],
  ])('stays quick on 200 KB of %s', (_name, message) => {
    const start = performance.now();
    splitCodeBlocks(message);
    // A few milliseconds, on a busy machine more; time that grows with the square would be many seconds.
    expect(performance.now() - start).toBeLessThan(10_000);
  });
});

// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { httpClient } from '~/foundation/http/httpClient';
import { activateTexts } from '~/foundation/shell/language';
import chat from '~/packages/shared/locales/en/chat.json';
import common from '~/packages/shared/locales/en/common.json';
import { AnswerText, type AnswerTextProps } from './AnswerText';

/**
 * Builds the element without rendering it, so a test can pass the next one to `rerender` and the
 * same mounted component keeps what it remembers of the earlier text. `chatModel` goes into the
 * message. All other props are spread after `isGrowing={false}`, so a test that passes `isGrowing:
 * true` overrides the default.
 */
function show(text: string, { chatModel, ...props }: Partial<AnswerTextProps> & { chatModel?: string } = {}) {
  const message = { id: 'a', messageId: 7, isAssistant: true, label: 'Tavrin', text, chatModel };
  return <AnswerText message={message} isGrowing={false} {...props} />;
}

// The tests find buttons by their English labels, such as "Expand", "Run" and "Copy", so these
// texts must be active before anything is rendered.
beforeEach(() => activateTexts('en', { common, chat }));
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

describe('an answer', () => {
  // Holds one sample of nearly every block kind, joined by blank lines. Other tests rely on its
  // details: it contains exactly two formulas, `$x$` and `\[ y \]`, and it ends with two
  // addresses, to which the numbers [1] and [2] refer.
  const RICH = [
    'Intro **b** and $x$',
    '| a | b |\n|---|---|\n| `1` | [2] |',
    '- one\n  1. two\n\n```js\nlet a = 1;\n```',
    '> quote\n\n# Head\n\nName\tAge\nAnn\t30\n\n---\n\n\\[ y \\]',
    'End [1]\nhttps://a.example/1\nhttps://a.example/2',
  ].join('\n\n');

  // Compares a component that has seen many prefixes of the text with a new one that has only seen
  // the whole. A difference would mean that something remembered from a shorter text, for example
  // by the parser, still shapes the result.
  test('looks the same whether it arrived in pieces or at once', async () => {
    const { container, rerender } = render(show('', { isGrowing: true, chatModel: 'perplexity' }));
    for (let end = 1; end <= RICH.length; end += 3) {
      rerender(show(RICH.slice(0, end), { isGrowing: true, chatModel: 'perplexity' }));
    }
    // The steps of three characters can stop just short of the end, so this render supplies the
    // complete text and also ends the growing state.
    rerender(show(RICH, { chatModel: 'perplexity' }));
    const fresh = render(show(RICH, { chatModel: 'perplexity' }));
    // Formulas are drawn with a delay. Without this wait, the two pages could be compared, and
    // found equal, before either of them shows its formulas.
    await waitFor(() => expect(fresh.container.querySelectorAll('.katex').length).toBe(2));
    await waitFor(() => expect(container.innerHTML).toBe(fresh.container.innerHTML));
  });

  // The number [1] takes the first address of the list, at index 0. The collapsed list stays in
  // the page with the `hidden` attribute, and a search by role skips hidden elements. That is why
  // the second link is only found after the click.
  test('of a search model collapses its sources, and links their numbers', () => {
    render(show(RICH, { chatModel: 'perplexity' }));
    expect(screen.getByText('[1]').getAttribute('href')).toBe('https://a.example/1');
    expect(screen.queryByRole('link', { name: 'https://a.example/2' })).toBeNull();
    fireEvent.click(screen.getByText('Expand'));
    const link = screen.getByRole('link', { name: 'https://a.example/2' });
    expect(link.getAttribute('href')).toBe('https://a.example/2');
  });

  // Without a search model the sources context is null. Addresses then become plain spans instead
  // of links, and the list is shown in full, without a button to expand it.
  test('of any other model shows its sources as text', () => {
    const { container } = render(show(`${RICH}\n`));
    expect(container.querySelector('a')).toBeNull();
    expect(screen.getByText('https://a.example/2')).toBeTruthy();
    expect(screen.queryByText('Expand')).toBeNull();
  });

  // The label is compared after its formatting is removed: bold "bank" and the code "com" together
  // read "bank.com". Only the model changes between the two renders. The text stays the same, so
  // the new value has to reach the memoized blocks through the context.
  test('shows the address of a link whose label names another site', () => {
    const text = '[**bank**.`com`](https://a.example/x)';
    const plain = render(show(text));
    expect(plain.container.textContent).toBe('bank.com');
    plain.rerender(show(text, { chatModel: 'perplexity' }));
    expect(plain.container.querySelector('a')?.textContent).toBe('https://a.example/x');
  });
});

describe('hostile text', () => {
  const ATTACKS = [
    '<script>window.ran = 1</script>',
    '<img src=x onerror="window.ran = 1">',
    '<b onclick="window.ran = 1">x</b><svg/onload=window.ran=1>',
    '[x](javascript:window.ran=1) [x](data:text/html,<script>1</script>) [x](  JaVaScRiPt:1)',
    '<a href="javascript:window.ran=1">x</a> <javascript:1>',
    'javascript:window.ran=1//https://x.example',
    '[1](javascript:1) [1] ![x](javascript:1)',
    '$\\href{javascript:window.ran=1}{x}$ and $\\url{javascript:1}$',
    '$\\htmlStyle{position:fixed}{x} \\includegraphics{https://x.example/p.png} = 1$',
    '$= <img src=x onerror=window.ran=1>$',
    '</code></pre><iframe srcdoc="<script>parent.ran = 1</script>"></iframe>',
    '"><style>*{display:none}</style><form action="https://x.example"><input>',
    '<code lang="x chosen-class">x</code>',
  ];
  // Each function wraps the same text in another syntax, so that it passes through another part of
  // the parser and another component. The code entry also puts quotes and an `onclick` behind the
  // language name, where the text could end up in an attribute.
  const PLACES: [string, (attack: string) => string][] = [
    ['a paragraph', (attack) => attack],
    ['a table cell', (attack) => `| a | b |\n|---|---|\n| ${attack} | 1 |`],
    ['a plain table', (attack) => `a\tb\n${attack}\t1`],
    ['a heading, a list and a quote', (attack) => `# ${attack}\n- ${attack}\n> ${attack}`],
    [
      'code',
      (attack) =>
        `\`${attack}\`\n\`\`\`html" onclick="window.ran=1\n${attack}\n\`\`\`\n<code lang="js">${attack}</code>`,
    ],
    ['a formula', (attack) => `\\(${attack}\\) $$${attack}$$`],
    ['the sources', (attack) => `Text [1] [2]\n\n${attack} https://x.example\nhttps://x.example/"onclick=1`],
  ];

  // Checks the page in three ways: no forbidden element, no event attribute or foreign address on
  // any element, and no trace of code that ran. An `svg` is only forbidden together with `onload`.
  // The last check asks whether `ran` exists at all, so its value doesn't matter.
  function expectHarmless(container: HTMLElement) {
    const forbidden = 'script, img, svg[onload], iframe, style, form, input, object, embed, link, base, .chosen-class';
    expect(container.querySelectorAll(forbidden).length).toBe(0);
    for (const element of container.querySelectorAll('*')) {
      for (const { name, value } of element.attributes) {
        expect(name).not.toMatch(/^on/i);
        if (name === 'href' || name === 'src' || name === 'xlink:href') expect(value).toMatch(/^https:\/\/x/);
      }
    }
    expect('ran' in window).toBe(false);
  }

  test.each(PLACES)('does nothing in %s, complete or in pieces', async (_place, put) => {
    for (const attack of ATTACKS) {
      const text = put(attack);
      const { container, rerender, unmount } = render(show('', { isGrowing: true, chatModel: 'perplexity' }));
      // Every prefix is checked too, because a half-finished tag, link or fence can be parsed
      // differently from the complete one.
      for (let end = 1; end < text.length; end += 5) {
        rerender(show(text.slice(0, end), { isGrowing: true, chatModel: 'perplexity' }));
        expectHarmless(container);
      }
      // The finished answer also gets `onRunHtml`, so that the controls for web pages are part of
      // what is checked. The check then waits until nothing is pending, since formulas appear
      // later than the text.
      rerender(show(text, { chatModel: 'perplexity', onRunHtml: () => {} }));
      await waitFor(() => expect(container.querySelector('[data-pending]')).toBeNull());
      expectHarmless(container);
      unmount();
    }
  });
});

describe('the work to draw an answer grows only with its length, also with', () => {
  const many = (piece: string, count: number) => piece.repeat(count);

  // Takes the length of the finished HTML as the measure of work. It doesn't measure time, so the
  // result doesn't depend on the speed of the computer.
  async function sizeOf(text: string): Promise<number> {
    const { container, unmount } = render(show(text, { chatModel: 'perplexity' }));
    await waitFor(() => expect(container.querySelector('[data-pending]')).toBeNull());
    const { length } = container.innerHTML;
    unmount();
    return length;
  }

  // In each case two parts grow with `count`, and a simple implementation would multiply them.
  // Filling up every short row of the first table, for example, would give 50 × 50 = 2 500 cells
  // for a count of 50, but 200 × 200 = 40 000 for 200.
  test.each<[string, (count: number) => string]>([
    ['short table rows below a wide header', (count) => `${many('|a', count)}|\n|-|\n${many('|b\n', count)}`],
    ['short rows below a wide header, separated by tabs', (count) => `a${many('\t', count)}b${many('\nc', count)}`],
    ['a command that the formula defines', (count) => `$$\\def\\a{${many('x+', count)}}${many('\\a ', count)}$$`],
    ['a command with a parameter', (count) => `$$\\def\\a#1{${many('#1', count)}}\\a{\\a{x}}$$`],
    ["the renderer's internal commands", (count) => `$$\\tag*{${many('x ', count)}}${many('\\df@tag ', count)}$$`],
    ['a colour', (count) => `$$\\color{${many('a', 5 * count)}}${many('x+', count)}$$`],
  ])('%s', async (_name, write) => {
    // The input is four times as long, so linear work gives a factor of about 4 and quadratic work
    // about 16. The limit of 8 lies between the two and leaves room for fixed parts of the page.
    expect(await sizeOf(write(200))).toBeLessThan(8 * (await sizeOf(write(50))));
  });

  // The browser's work grows with the square of the number of combining marks on a letter.
  test.each<[string, string]>([
    ['marks', many('\u0301', 400)],
    ['skin tones', many('🏽', 400)],
    ['marks with invisible characters between them', many(`${many('\u0301', 20)}\u2060`, 20)],
    ['marks that are written as character codes', many('&#769;', 400)],
    ['marks in separate elements', many('<u>\u0301\u0301</u>', 200)],
    ['marks in separate links', many('[\u0301\u0301](https://a.example)', 200)],
  ])('%s that are stacked on one letter: only the first ones are drawn, also in a growing answer', (_name, marks) => {
    const tower = `a${marks}`;
    // Puts the letter with its marks wherever text can be drawn: in plain and bold text, a link, a
    // formula with an unknown command, a heading, a list, a quote, a table, code and a source
    // address.
    const answer = [
      `${tower} **${tower}** [${tower}](https://a.example/${tower}) $\\unknown{${tower}$`,
      `# ${tower}\n- ${tower}\n> ${tower}`,
      `| ${tower} | b |\n|---|---|\n| ${tower} | 1 |`,
      `\`\`\`${tower}\n${tower}\n\`\`\`\n<code lang="js">${tower}</code>`,
      `Text\nhttps://a.example/${tower}`,
    ].join('\n\n');
    const { container, rerender } = render(show('', { isGrowing: true }));
    // The limit goes 700 beyond the length, so exactly one round, the last, shows the whole
    // answer. With a length of 1 500, for example, `end` takes the values 1, 701, 1 401 and 2 101,
    // and only the last one sets `isGrowing` to false.
    for (let end = 1; end < answer.length + 700; end += 700) {
      rerender(show(answer.slice(0, end), { isGrowing: end < answer.length }));
      // Fails at 31 marks in a row, so up to 30 are allowed. Invisible joiners between marks don't
      // interrupt the row, and neither do element borders, because `textContent` joins the text of
      // all elements.
      expect(container.textContent).not.toMatch(/(?:[\u0301\u{1f3fd}]\u2060*){31}/u);
    }
    // Makes sure that some marks are left. Otherwise, removing every mark would pass the test as
    // well.
    expect(container.textContent).toMatch(/[\u0301\u{1f3fd}]/u);
  });

  test('a long text without spaces: it is drawn in parts, because the browser reads all of a part for each line', () => {
    const run = many('1x', 5000);
    const { container } = render(show(`${run} <u>${run}</u> \`${run}\` [${run.slice(0, 900)}](https://a.example)`));
    const texts = document.createTreeWalker(container, NodeFilter.SHOW_TEXT);
    let longest = 0;
    // Looks at single text nodes rather than at elements, because one element can hold many parts.
    while (texts.nextNode()) longest = Math.max(longest, texts.currentNode.textContent?.length ?? 0);
    expect(longest).toBeLessThanOrEqual(1000);
    // Splitting must not lose or change a character. The run has 10 000 characters, which makes
    // ten places for a line break, one for each 1 000.
    expect(container.querySelector('u')?.textContent).toBe(run);
    // Without places where a line can end, the browser would search all the remaining text for one.
    expect(container.querySelectorAll('u wbr')).toHaveLength(10);
  });

  test.each([
    ['\\left(', '\\right)'],
    ['\\binom{1}{', '}'],
    ['\\sqrt{\\text{$', '$}}'],
  ])('nested formulas: a few levels of %s are drawn, and too many are shown as typed', async (start, end) => {
    // Repeats the opening part, then closes it equally often: a depth of 2 gives
    // `\left(\left(x\right)\right)`. Both depths stand in one answer, so the single `.katex`
    // element found below shows that the formula with too many levels doesn't affect the other
    // one.
    const nested = (depth: number) => `$$${many(start, depth)}x${many(end, depth)}$$`;
    const { container } = render(show(`${nested(8)}\n\n${nested(60)}`));
    await waitFor(() => expect(container.querySelector('[data-pending]')).toBeNull());
    expect(container.querySelectorAll('.katex')).toHaveLength(1);
  });

  test('a formula keeps the commands that it defines for itself', async () => {
    // KaTeX also writes a hidden MathML copy of each formula. The test therefore reads only
    // `.katex-html`, or the text would occur twice.
    const { container } = render(show('$$\\newcommand{\\norm}[1]{\\lVert #1 \\rVert} \\norm{x} \\le \\norm{y}$$'));
    await waitFor(() => expect(container.querySelector('.katex-html')?.textContent).toBe('∥x∥≤∥y∥'));
  });

  // In math mode, spaces in the source normally have no effect. The one between two words must
  // stay, as a no-break space, while those around "=" don't appear in the text.
  test('the words of a formula keep the spaces between them', async () => {
    const { container } = render(show('$$Gross margin = x$$'));
    await waitFor(() => expect(container.querySelector('.katex-html')?.textContent).toBe('Gross\u00a0margin=x'));
  });
});

describe('code', () => {
  // Contains two Python programs, numbered 0 and 1, and a web page. The second program stands in a
  // list item and ends with two spaces and a blank line, which the copying test needs.
  const PROGRAMS = '```python\nprint(1)\n```\n\n- Then\n  ```python\n  print(2)  \n\n  ```\n\n```html\n<b>1</b>\n```';

  test('runs on the service, which finds it by its number, and shows the output', async () => {
    const post = vi.spyOn(httpClient, 'postData').mockResolvedValueOnce({ stdout: '2', stderr: 'warning' });
    // jsdom has no layout, so it can't scroll.
    const scrollIntoView = vi.fn();
    HTMLElement.prototype.scrollIntoView = scrollIntoView;
    render(show(PROGRAMS));
    const [, second] = screen.getAllByText('Run');
    // The same button is clicked three times, for a run with output, one without and one that
    // fails. Each `findByText` waits for the result before the next click.
    fireEvent.click(second as HTMLElement);
    expect(await screen.findByText('warning')).toBeTruthy();
    expect(scrollIntoView).toHaveBeenCalled();
    expect(post).toHaveBeenCalledWith('/message/run-code', { messageId: 7, blockIndex: 1 });

    post.mockResolvedValueOnce({ stdout: '', stderr: '' });
    fireEvent.click(second as HTMLElement);
    expect(await screen.findByText(common.code_executed_no_output)).toBeTruthy();

    post.mockRejectedValueOnce(new Error());
    fireEvent.click(second as HTMLElement);
    expect(await screen.findByText(common.unknown_error_repeat)).toBeTruthy();
  });

  // The last column maps the text of each program that has a "Run" button to the number that must
  // be sent. In the first case, the program within the sentence has no button but still counts, so
  // the next one gets number 1.
  test.each<[string, string, Record<string, number>]>([
    ['a program within a sentence', 'Use ```python print(0)``` or\n```python\nprint(1)\n```', { 'print(1)': 1 }],
    [
      'a file name behind the language',
      '```python:a.py\nprint(0)\n```\n```PYTHON\nprint(1)\n```',
      { 'print(0)': 0, 'print(1)': 1 },
    ],
    ['"~~~", where the service finds no program', '~~~python\na\n~~~\n```python\nprint(0)\n```', { 'print(0)': 0 }],
    ['another language', '```python3\na\n```\n\n> - ```python\n>   print(0)\n>   ```', { 'print(0)': 0 }],
    [
      'a program between tags',
      '<code lang="python">print(0)</code>\n1. ```python\n   print(1)\n   ```',
      { 'print(0)': 0, 'print(1)': 1 },
    ],
  ])('"Run" runs the program that it belongs to, also with %s', (_name, text, programs) => {
    const post = vi.spyOn(httpClient, 'postData').mockResolvedValue({});
    render(show(text));
    // Collects the code beside each button before the clicks. The buttons are then clicked in the
    // same order, so the code and the request at the same place belong together.
    const shown = screen.getAllByText('Run').map((run) => run.closest('.code-block-wrapper')?.querySelector('pre'));
    for (const run of screen.getAllByText('Run')) fireEvent.click(run);
    const numbers = post.mock.calls.map(([, body]) => (body as { blockIndex: number }).blockIndex);
    // Compares the whole object, so a button on a block that isn't listed, such as the one in
    // `python3`, fails the test too.
    expect(Object.fromEntries(shown.map((code, place) => [code?.textContent, numbers[place]]))).toEqual(programs);
  });

  test('of a shared chat runs only if it is a complete web page, and never on the service', () => {
    const onRunHtml = vi.fn();
    // Cutting off five characters removes the closing fence, the line break and the last ">", so
    // the web page is still incomplete.
    const { rerender } = render(show(PROGRAMS.slice(0, -5), { isReadOnly: true, onRunHtml, isGrowing: true }));
    expect(screen.queryByText('Run')).toBeNull();
    rerender(show(PROGRAMS, { isReadOnly: true, onRunHtml }));
    // `getByText` throws if it finds more than one match. This also proves that the two Python
    // programs have no button here.
    fireEvent.click(screen.getByText('Run'));
    expect(onRunHtml).toHaveBeenCalledWith('<b>1</b>\n');
  });

  test('gets new colours when the complete program replaces the first half', async () => {
    class Highlighter extends EventTarget {
      /**
       * Stands in for the worker that colours code. It sends back the `id` of the request and
       * answers in a microtask, so the reply arrives after `postMessage` has returned, as with a
       * real worker.
       */
      postMessage({ id, code }: { id: number; code: string }) {
        const data = { id, chunks: [`<span class="hljs-keyword">${code}</span>`] };
        queueMicrotask(() => this.dispatchEvent(new MessageEvent('message', { data })));
      }
    }
    vi.stubGlobal('Worker', Highlighter);
    const { container, rerender } = render(show('```js\nlet half'));
    const colored = () => container.querySelector('.hljs-keyword')?.textContent;
    await waitFor(() => expect(colored()).toBe('let half'));
    rerender(show('```js\nlet half = whole;\n```'));
    // Checked without waiting: the new code must be readable at once, and the colours of the old
    // half must not stay until the worker answers.
    expect(container.querySelector('pre')?.textContent).toBe('let half = whole;');
    await waitFor(() => expect(colored()).toBe('let half = whole;'));
  });

  test('is shown and copied without the invisible characters that would show it in another order', async () => {
    const writeText = vi.fn().mockResolvedValue(undefined);
    vi.stubGlobal('navigator', { clipboard: { writeText } });
    const { container } = render(show('`a\u202eb`\n```js\na\u202e\u2066b\u2069\n```'));
    fireEvent.click(screen.getByLabelText('Copy'));
    // The copied text keeps the line break at the end of the block, while the page shows the code
    // without it.
    await waitFor(() => expect(writeText).toHaveBeenCalledWith('ab\n'));
    expect([...container.querySelectorAll('code')].map((code) => code.textContent)).toEqual(['ab', 'ab']);
  });

  test('is copied together with the blank lines at its end', async () => {
    const writeText = vi.fn().mockResolvedValue(undefined);
    vi.stubGlobal('navigator', { clipboard: { writeText } });
    render(show(PROGRAMS));
    fireEvent.click(screen.getAllByLabelText('Copy')[1] as HTMLElement);
    // The two spaces that indent the code within the list item are removed, but the spaces behind
    // the code and the blank line belong to the program and stay.
    await waitFor(() => expect(writeText).toHaveBeenCalledWith('print(2)  \n\n'));
  });
});

// @vitest-environment jsdom
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { textKeyFromService } from '~/foundation/format/translate';
import { activateTexts } from '~/foundation/shell/language';
import { Markup } from './Markup';

/**
 * Registers the text under the key that `Markup` looks up, so each call tests the whole way from
 * the stored text to the HTML.
 */
function draw(text: string, values = {}): string {
  activateTexts('en', { profile: { text } });
  return render(<Markup of="profile:text" values={values} />).container.innerHTML;
}

test('the tags of interface texts become elements', () => {
  const text =
    "Read <br/><a href='{{href}}' target='_blank' style='color: {{color}}; position: fixed'>the <b>terms</b></a>";
  // Of the two styles only `color` remains, `target` brings a `rel` with it, and `&` is escaped as
  // the HTML is written out.
  expect(draw(text, { href: 'https://tavrin.example/?a=1&b=2', color: 'red' })).toBe(
    'Read <br><a style="color: red;" href="https://tavrin.example/?a=1&amp;b=2" target="_blank" rel="noopener noreferrer">the <b>terms</b></a>',
  );
});

test.each([
  '<img src=x onerror=alert(1)>',
  '</b><script>alert(1)</script>',
  "<a href='javascript:alert(1)'>x</a>",
  '{{other}}',
])('the value %s is shown as plain text', (value) => {
  // `other` has a value so that the case `{{other}}` would show "leak" if inserted values were
  // searched for placeholders again.
  const html = draw('Hello, <b>{{name}}</b>', { name: value, other: 'leak' });
  // Parsing the HTML again shows what a browser would make of it: the one `<b>` from the text, and
  // no element from the value.
  const shown = document.createElement('div');
  shown.innerHTML = html;
  expect(shown.textContent).toBe(`Hello, ${value}`);
  expect(shown.querySelectorAll('b')).toHaveLength(1);
  expect(shown.querySelectorAll('*')).toHaveLength(1);
});

test('an unsafe address does not become a link', () => {
  // The link text stays, but the element has no `href`.
  expect(draw("<a href='{{url}}'>x</a>", { url: 'javascript:alert(1)' })).toBe('<a>x</a>');
});

test.each([
  ['a missing text is shown as its key', 'common:lost', 'lost'],
  ['a string that is no key is shown unchanged', 'Not deleted: it is locked', 'Not deleted: it is locked'],
])('%s', (_, key, shown) => {
  // With no texts loaded, each lookup misses.
  activateTexts('en', {});
  expect(render(<Markup of={textKeyFromService(key)} />).container.textContent).toBe(shown);
});

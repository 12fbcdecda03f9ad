// @vitest-environment jsdom
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { updateTranslatedTexts } from './translatedTexts';

/**
 * A count of 5 gives a single text node, "5 requests", between the two elements. Without
 * `requests`, React removes that node.
 */
const Price = ({ requests, isLoading = false }: { requests?: number; isLoading?: boolean }) => (
  <p>
    {isLoading && <b>Loading</b>}
    {requests && `${requests} requests`}
    <i>!</i>
  </p>
);

/** Replaces each text beside other elements, as browsers do. The page hears of each change a moment later. */
async function translate(element: Element) {
  // Observers run in a microtask. After a rerender, this wait lets the changed text node return to
  // the page in place of its old `<font>`, or the loop would find no text to replace.
  await Promise.resolve();
  for (const text of [...element.childNodes].filter((node) => node instanceof Text)) {
    const translation = document.createElement('font');
    translation.textContent = text.data.replace('requests', 'Anfragen');
    text.replaceWith(translation);
  }
  // Now the observer links the text node to its `<font>`, which the next rerender needs.
  await Promise.resolve();
}

test('while the browser translates a page, texts change and disappear as usual', async () => {
  updateTranslatedTexts();
  const { container, rerender } = render(<Price requests={5} />);
  const price = container.firstElementChild as Element;
  await translate(price);
  expect(price.textContent).toBe('5 Anfragen!');
  // React inserts `<b>` before a text node that is no longer in the paragraph.
  rerender(<Price requests={5} isLoading />);
  expect(price.textContent).toBe('Loading5 Anfragen!');
  rerender(<Price requests={4} />);
  await translate(price);
  expect(price.textContent).toBe('4 Anfragen!');
  rerender(<Price />);
  expect(price.textContent).toBe('!');
});

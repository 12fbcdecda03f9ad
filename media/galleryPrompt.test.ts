/*
 * Checks that a prompt splits into its links, in their order, and the trimmed remaining text.
 */
import { expect, test } from 'vitest';
import { parseGalleryPrompt } from './galleryPrompt';

// A scheme with nothing after it stays in the description.
test.each([
  [undefined, [], ''],
  ['Two cats', [], 'Two cats'],
  ['https://a.example/1.png  Make it blue', ['https://a.example/1.png'], 'Make it blue'],
  ['Both http://a.example/1 https://b.example/2', ['http://a.example/1', 'https://b.example/2'], 'Both'],
  ['Say https:// aloud', [], 'Say https:// aloud'],
])('%j has the links %j and the description %j', (prompt, links, description) => {
  expect(parseGalleryPrompt(prompt)).toEqual({ links, description });
});

// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { copyText } from '~/foundation/ui/copyText';
import { PromptBox } from './PromptBox';

// Replaces the clipboard access with a function that reports success and records the text.
vi.mock('~/foundation/ui/copyText', () => ({ copyText: vi.fn(async () => true) }));

test.each([
  { isFilm: false, copied: 'original Make it snow' },
  { isFilm: true, copied: 'https://a.example/1.png Make it snow' },
])('only the prompt of a picture is copied without its web addresses (film: $isFilm)', async ({ isFilm, copied }) => {
  // The picture's address is copied as the word "original", while the film's prompt stays
  // unchanged.
  const { unmount } = render(<PromptBox prompt="https://a.example/1.png Make it snow" modelLabel="" isFilm={isFilm} />);
  fireEvent.click(screen.getByRole('button', { name: 'copy' }));
  expect(copyText).toHaveBeenLastCalledWith(copied, undefined);
  // Otherwise the second case could find two "copy" buttons, and `getByRole` throws on more than
  // one.
  unmount();
});

// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { RetryingPicture } from './RetryingPicture';

test('a picture that has failed to load is loaded again when the browser is back online', async () => {
  render(<RetryingPicture src="/p/1" alt="fox" />);
  // Kept for comparison, because a retry changes the `key` and React then creates a new element.
  const missed = screen.getByAltText('fox');
  fireEvent.error(missed);
  fireEvent(window, new Event('online'));
  // The retry starts after a delay, which the default timeout might not outlast.
  await vi.waitFor(() => expect(screen.getByAltText('fox')).not.toBe(missed), { timeout: 10_000 });
});

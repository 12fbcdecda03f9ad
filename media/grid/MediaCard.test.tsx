// @vitest-environment jsdom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { MediaCard } from './MediaCard';

test('a picture that was missed for want of a line is asked for again when that is back', async () => {
  render(<MediaCard item={{ id: 1, mediaType: 'image', imageUrl: '/p/1', prompt: 'fox' }} isMobile />);
  const missed = screen.getByAltText('fox');
  fireEvent.error(missed);
  fireEvent(window, new Event('online'));
  // A retry shows as a new element in place of the failed one, so the test compares identity. The
  // retry may take longer than the default timeout.
  await vi.waitFor(() => expect(screen.getByAltText('fox')).not.toBe(missed), { timeout: 10_000 });
});

// @vitest-environment jsdom
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { NewsCard } from './NewsCard';

// Searches the whole HTML, so the link, the picture's address and the date are all covered by one
// check.
test('a link from the feed cannot run a script, and an invalid date is not shown', () => {
  const { container } = render(
    <NewsCard
      title="News"
      link="javascript:alert(1)"
      imageLink="javascript:alert(1)"
      content=""
      pubDate={new Date('?')}
    />,
  );
  expect(container.innerHTML).not.toMatch(/javascript:|NaN|Invalid/);
});

test('a card leads to its article', () => {
  // Months count from 0, so 11 is December.
  render(<NewsCard title="News" link="https://news.example/1" content="" pubDate={new Date(2025, 11, 5)} />);
  expect(screen.getByRole('link').getAttribute('href')).toBe('https://news.example/1');
  // `getByText` throws if the date is missing, so no `expect` is needed.
  screen.getByText('05.12.2025');
});

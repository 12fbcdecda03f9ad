// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { LayoutProvider } from '~/frame/layout/layoutContext';
import { NewsPanel } from './NewsPanel';
import type { NewsItem } from './newsFeed';
import { useNewsFeed } from './useNewsFeed';

/**
 * `vi.mock` is moved above the imports, so its factory can only use a variable that is created
 * just as early. A plain `const` would not be initialised yet when `./newsFeed` is first imported.
 */
const loadNews = vi.hoisted(() => vi.fn());
vi.mock('./newsFeed', () => ({ loadNews }));

/**
 * The titles run from "News 0" upwards, which is the form that `cards` looks for.
 */
const newsOf = (count: number): NewsItem[] =>
  Array.from({ length: count }, (_, index) => ({ title: `News ${index}`, link: 'https://news.example/', content: '' }));

interface Place {
  hasRoom: boolean;
  isSubscriber?: boolean;
}

/**
 * Joins the real hook to the real panel, so the tests cover the whole path from the loaded feed to
 * the stored count. The button's text makes `isNotificationNews` readable, and a click on it opens
 * the news.
 */
function Page({ hasRoom, isSubscriber = true }: Place) {
  const news = useNewsFeed();
  return (
    <MantineProvider>
      <LayoutProvider layoutWidth={850} sidebarRef={() => {}} sidebarElement={null} isResizing={false} news={news}>
        <button type="button" onClick={news.openNews.onOpen}>
          {news.isNotificationNews ? 'unread' : 'read'}
        </button>
        <NewsPanel
          {...news.openNews}
          isShowNewsForSmallScreen={hasRoom}
          possibilityOfHideNews={isSubscriber}
          newsItem={news.newsItem}
          setNewsQuantity={news.setNewsQuantity}
          isLoading={news.isLoadingNews}
          isSidebarVisible
        />
      </LayoutProvider>
    </MantineProvider>
  );
}

/**
 * Needs fake timers. The 3000 ms are longer than both the 500 ms timer and the 2000 ms limit of
 * `whenIdle`, so the feed is requested in either case. The second wait is for the toggle and the
 * drawer, which are imported on demand.
 */
async function openPage(place: Place, items: NewsItem[] | Error) {
  loadNews.mockImplementation(async () => {
    if (items instanceof Error) throw items;
    return items;
  });
  const page = render(<Page {...place} />);
  await act(() => vi.advanceTimersByTimeAsync(3000));
  await act(() => vi.dynamicImportSettled());
  return page;
}

/**
 * `queryAllByRole` returns an empty array when nothing matches, so a test can also expect 0 cards.
 */
const cards = () => screen.queryAllByRole('heading', { name: /^News \d/ });

beforeEach(() => {
  vi.useFakeTimers();
});
// The stored count and the choice to hide the news outlive a page, so they would change the result
// of the next test.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  localStorage.clear();
});

test('the news counts as read after the drawer was open, until the feed has new items', async () => {
  const first = await openPage({ hasRoom: false }, newsOf(10));
  expect(cards()).toHaveLength(0);
  fireEvent.click(screen.getByRole('button', { name: 'unread' }));
  // `findByRole` waits with timers, which would stand still while they are faked.
  vi.useRealTimers();
  expect(await screen.findByRole('dialog')).toBeTruthy();
  expect(cards()).toHaveLength(6);
  // The whole feed counts as seen, although only the first 6 of the 10 items are drawn.
  expect(localStorage.getItem('news_quantity')).toBe('10');
  first.unmount();

  vi.useFakeTimers();
  // The storage still holds 10 here: 10 > 10 is false, so the button says "read". With 11 items,
  // 11 > 10 gives "unread".
  (await openPage({ hasRoom: false }, newsOf(10))).getByText('read');
  cleanup();
  (await openPage({ hasRoom: false }, newsOf(11))).getByText('unread');
});

test('beside the column, the news counts as read at once, and the button shows six more', async () => {
  await openPage({ hasRoom: true }, newsOf(14));
  screen.getByText('read');
  expect(cards()).toHaveLength(6);
  // The limit grows from 6 to 12 and then to 18. The feed ends at 14, and 14 > 18 is false, so the
  // button disappears.
  fireEvent.click(screen.getByRole('button', { name: 'show_more' }));
  fireEvent.click(screen.getByRole('button', { name: 'show_more' }));
  expect(cards()).toHaveLength(14);
  expect(screen.queryByRole('button', { name: 'show_more' })).toBeNull();
});

test('only subscribers can hide the news', async () => {
  const visitor = await openPage({ hasRoom: true, isSubscriber: false }, newsOf(2));
  fireEvent.click(screen.getByRole('button', { name: 'hiding_news_is_available' }));
  expect(cards()).toHaveLength(2);
  visitor.unmount();

  await openPage({ hasRoom: true }, newsOf(2));
  fireEvent.click(screen.getByRole('button', { name: 'hide_latest_news' }));
  expect(cards()).toHaveLength(0);
  // The stored value says whether the news is shown, contrary to its key, so "false" means hidden.
  expect(localStorage.getItem('hide_news')).toBe('false');
  fireEvent.click(screen.getByRole('button', { name: 'show_latest_news' }));
  expect(cards()).toHaveLength(2);
});

test('a failed feed leaves an empty list, and does not change the number of seen items', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  // A count that differs from 0 proves that the empty list of a failed feed doesn't overwrite it.
  localStorage.setItem('news_quantity', '5');
  const failure = new Error('offline');
  await openPage({ hasRoom: true }, failure);
  expect(log).toHaveBeenCalledWith('Error fetching news:', failure);
  expect(cards()).toHaveLength(0);
  expect(localStorage.getItem('news_quantity')).toBe('5');
  log.mockRestore();
});

// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import type { RequestHistoryPage } from '../../profileApi';
import { useShownHistory } from './requestHistory';

/**
 * Vitest moves `vi.mock` above the imports, so the array its factory uses must be hoisted too.
 * Each entry resolves one request.
 */
const asked = vi.hoisted(() => [] as ((page: RequestHistoryPage) => void)[]);

// Both ways of loading share one numbering: 0 is the first load, 1 `loadMore`, 2 `choosePeriod`.
vi.mock('~/account/profileApi', () => {
  const ask = () => new Promise((resolve) => asked.push(resolve));
  return { getRequestHistory: ask, useRequestHistory: () => ({ mutate: ask }) };
});

test('a late response never mixes two periods', async () => {
  const { result } = renderHook(useShownHistory);
  const answer = (request: number, count: number) =>
    act(async () =>
      asked[request]?.({ data: [{ createdAt: '', type: 'text', count, source: 'SUB_REQUESTS' }], hasMore: true }),
    );
  const counts = () => result.current.rows.map(({ count }) => count);

  // Without these rows, `loadMore` would send no request.
  await answer(0, 7);
  act(() => void result.current.loadMore());
  act(() => void result.current.choosePeriod(30));
  await answer(2, 30);
  // Request 1 is no longer the latest, so its 8 is dropped.
  await answer(1, 8);
  expect(counts()).toEqual([30]);
  expect(result.current.period).toBe(30);
});

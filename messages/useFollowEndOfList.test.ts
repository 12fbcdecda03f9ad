// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useFollowEndOfList } from './useFollowEndOfList';

afterEach(() => void vi.unstubAllGlobals());

test('a list that is sent back to its end on the way to the start follows the end, until the user scrolls up', () => {
  vi.stubGlobal('CSS', { supports: () => true });
  const list = document.createElement('div');
  Object.defineProperties(list, { scrollHeight: { value: 5000 }, clientHeight: { value: 500 } });
  // `scrollTo` does nothing here, because the test moves the list itself, step by step, as a browser does.
  list.scrollTo = () => {};
  const { result } = renderHook(() => useFollowEndOfList());
  const { scroller, goToStart, goToEnd, isAtEnd, onScroll } = result.current;
  scroller.current = list;
  const moveTo = (top: number) => {
    list.scrollTop = top;
    act(onScroll);
    return isAtEnd();
  };

  expect(moveTo(4500)).toBe(true);
  goToStart('smooth');
  expect(moveTo(900)).toBe(false);
  goToEnd('smooth');
  expect([40, 0, 700, 3000].map(moveTo)).toEqual([true, true, true, true]);
  expect(moveTo(2900)).toBe(false);

  // `goToStart` turns scroll anchoring off while the list moves. A list that is already at its start doesn't move, so
  // scroll anchoring must stay on.
  moveTo(0);
  goToStart('smooth');
  expect(list.style.getPropertyValue('overflow-anchor')).toBe('');

  // The same goes for the way to the end. Otherwise the list would no longer follow its end if a message above shrinks.
  goToEnd('smooth');
  expect(list.style.getPropertyValue('overflow-anchor')).toBe('none');
  moveTo(4500);
  expect(list.style.getPropertyValue('overflow-anchor')).toBe('');
});

// @vitest-environment jsdom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storeAndNotifyListeners, useLocalStorageState } from './useLocalStorageState';

beforeEach(() => localStorage.clear());
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

test('is absent at first, then the stored value; an initial value written in place does not loop', () => {
  localStorage.setItem('folders', '[1,2]');
  const seen: unknown[] = [];
  renderHook(() => seen.push(useLocalStorageState<number[]>('folders', [])[0]));
  expect(seen).toEqual([undefined, [1, 2]]);
});

test('stores the initial value, and each change that has a value', () => {
  const { result } = renderHook(() => useLocalStorageState('count', 1));
  expect(localStorage.getItem('count')).toBe('1');

  act(() => {
    result.current[1]((count = 0) => count + 1);
    result.current[1]((count = 0) => count + 1);
  });
  expect(result.current[0]).toBe(3);
  expect(localStorage.getItem('count')).toBe('3');

  act(() => result.current[1](undefined));
  expect(result.current[0]).toBeUndefined();
  expect(localStorage.getItem('count')).toBe('3');
});

test('an unreadable entry gives way to the initial value', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  localStorage.setItem('draft', 'not json');
  const { result } = renderHook(() => useLocalStorageState('draft', 'new'));
  expect(result.current[0]).toBe('new');
  expect(localStorage.getItem('draft')).toBe('"new"');
  expect(log).toHaveBeenCalledWith('Error retrieving the state', expect.any(SyntaxError));
});

test('another key brings its own value and leaves the earlier entry alone', () => {
  localStorage.setItem('a', '"first"');
  localStorage.setItem('b', '"second"');
  const { result, rerender } = renderHook(({ key }) => useLocalStorageState(key, ''), { initialProps: { key: 'a' } });
  rerender({ key: 'b' });
  expect(result.current[0]).toBe('second');
  expect([localStorage.getItem('a'), localStorage.getItem('b')]).toEqual(['"first"', '"second"']);
});

test('an announced value reaches those who listen for its key', () => {
  const listening = renderHook(() => useLocalStorageState('draft', '', true));
  const deaf = renderHook(() => useLocalStorageState('draft', ''));
  act(() => {
    storeAndNotifyListeners('draft', 'hello');
    storeAndNotifyListeners('other', 'bye');
  });
  expect(listening.result.current[0]).toBe('hello');
  expect(deaf.result.current[0]).toBe('');
  expect(localStorage.getItem('draft')).toBe('"hello"');
});

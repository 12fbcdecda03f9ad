// @vitest-environment jsdom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storeAndNotifyListeners, useLocalStorageState } from './useLocalStorageState';

beforeEach(() => localStorage.clear());
// Unmounting also removes the hooks' listeners from `window`, which all tests here share.
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

test('the value is undefined at first, then the stored one; a new initial array on each render causes no loop', () => {
  localStorage.setItem('folders', '[1,2]');
  const seen: unknown[] = [];
  // Each render passes a new `[]`, but the effect depends on its JSON text "[]", which stays
  // equal. It therefore runs once, after the first render, and causes exactly one more. A loop
  // would add further entries to `seen`.
  renderHook(() => seen.push(useLocalStorageState<number[]>('folders', [])[0]));
  expect(seen).toEqual([undefined, [1, 2]]);
});

test('the initial value and each later value are stored, except undefined', () => {
  const { result } = renderHook(() => useLocalStorageState('count', 1));
  expect(localStorage.getItem('count')).toBe('1');

  // Both calls run before the next render. The second still gets 2 rather than 1, because the
  // setter reads the ref that the first call has updated, so the result is 3.
  act(() => {
    result.current[1]((count = 0) => count + 1);
    result.current[1]((count = 0) => count + 1);
  });
  expect(result.current[0]).toBe(3);
  expect(localStorage.getItem('count')).toBe('3');

  // Undefined empties the state but is never written, so the entry keeps "3" and would be loaded
  // again at the next mount.
  act(() => result.current[1](undefined));
  expect(result.current[0]).toBeUndefined();
  expect(localStorage.getItem('count')).toBe('3');
});

test('the initial value replaces an entry that is not JSON', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  localStorage.setItem('draft', 'not json');
  const { result } = renderHook(() => useLocalStorageState('draft', 'new'));
  expect(result.current[0]).toBe('new');
  expect(localStorage.getItem('draft')).toBe('"new"');
  expect(log).toHaveBeenCalledWith('Error retrieving the state', expect.any(SyntaxError));
});

test('a new key loads its own value and does not change the entry of the earlier key', () => {
  localStorage.setItem('a', '"first"');
  localStorage.setItem('b', '"second"');
  const { result, rerender } = renderHook(({ key }) => useLocalStorageState(key, ''), { initialProps: { key: 'a' } });
  // The new key also makes a new setter, so the value loaded from "b" is written back to "b" and
  // not to "a".
  rerender({ key: 'b' });
  expect(result.current[0]).toBe('second');
  expect([localStorage.getItem('a'), localStorage.getItem('b')]).toEqual(['"first"', '"second"']);
});

test('a value stored with storeAndNotifyListeners reaches only components that listen for its key', () => {
  const listening = renderHook(() => useLocalStorageState('draft', '', true));
  const deaf = renderHook(() => useLocalStorageState('draft', ''));
  // This hook uses the same key without `listen`, so it keeps the '' from its mount although the
  // entry below it changes.
  act(() => {
    storeAndNotifyListeners('draft', 'hello');
    storeAndNotifyListeners('other', 'bye');
  });
  expect(listening.result.current[0]).toBe('hello');
  expect(deaf.result.current[0]).toBe('');
  expect(localStorage.getItem('draft')).toBe('"hello"');
});

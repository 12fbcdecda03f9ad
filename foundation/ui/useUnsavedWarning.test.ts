// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { useUnsavedWarning } from './useUnsavedWarning';

// The attribute belongs to the document that all tests here share, and would silence the warning
// in a later one.
afterEach(() => document.documentElement.removeAttribute('hidden'));

/**
 * Without `cancelable`, `preventDefault` would have no effect and `isHeld` would always be false.
 */
function leave(): { isHeld: boolean; returnValue: unknown } {
  const event = new Event('beforeunload', { cancelable: true });
  // As browsers have it: a text, which is empty at first.
  Object.defineProperty(event, 'returnValue', { value: '', writable: true });
  window.dispatchEvent(event);
  return { isHeld: event.defaultPrevented, returnValue: event.returnValue };
}

test('the browser asks before the user leaves unsaved work, but not if all is saved or the document is hidden', () => {
  const { rerender } = renderHook(useUnsavedWarning, { initialProps: true });
  expect(leave()).toEqual({ isHeld: true, returnValue: true });
  // The work is still unsaved, so only the hidden document can explain the missing question.
  document.documentElement.hidden = true;
  expect(leave()).toEqual({ isHeld: false, returnValue: '' });
  // Visible again, so that the next result depends on `isUnsaved` alone.
  document.documentElement.hidden = false;
  rerender(false);
  expect(leave()).toEqual({ isHeld: false, returnValue: '' });
});

// @vitest-environment jsdom
import { notifications, notificationsStore } from '@mantine/notifications';
import { beforeEach, expect, test, vi } from 'vitest';
import { toasts } from './toasts';

/**
 * Reads the store, not the page, so no component has to be rendered. Each toast becomes one short
 * row.
 */
const shown = () =>
  notificationsStore.getState().notifications.map(({ message, position, autoClose }) => [message, position, autoClose]);

// The store is shared by all tests of the file, so toasts of an earlier test would be counted,
// too. `matches: true` stands for a wide window, where corners are used.
beforeEach(() => {
  notifications.clean();
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
});

test('each kind has its place and time', () => {
  toasts.errorToast('Refused');
  toasts.errorToast('Refused', 'top-right');
  toasts.successToast('Saved', 2500);
  toasts.loadingToast('Loading');
  expect(shown()).toEqual([
    ['Refused', 'top-center', 3000],
    ['Refused', 'top-right', 3000],
    ['Saved', 'top-right', 2500],
    ['Loading', 'top-right', 3000],
  ]);
});

test('on a narrow screen all stand in one column', () => {
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  toasts.successToast('Saved');
  expect(shown()).toEqual([['Saved', 'top-center', 3000]]);
});

// A space is enough to show that the text is trimmed before the check.
test('a message without text does not appear', () => {
  toasts.errorToast(' ');
  expect(shown()).toEqual([]);
});

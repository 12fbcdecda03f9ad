// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AnnouncementRegion } from '../announcements';
import { reserveDialogSlot } from '../controls/openDialogs';
import { ToastHost } from './ToastHost';
import { toastStore, toasts } from './toasts';

/**
 * Moves the fake clock on inside `act`, so that React has applied the updates from expired timers
 * before the next check. The async variant also lets promise callbacks run.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

// The fake clock comes before the render, so that it also controls the timers of `ToastHost`. The
// store outlives a test, so toasts of the previous test must be cleared.
beforeEach(() => {
  vi.useFakeTimers();
  toastStore.setState({ shown: [] });
  render(<ToastHost />);
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('each kind of toast has its own position and duration', () => {
  act(() => {
    toasts.errorToast('Refused');
    toasts.errorToast('Refused', 'top-right');
    toasts.successToast('Saved', 2500);
    toasts.loadingToast('Loading');
  });
  // The two errors stay separate because the position is part of the id: "error,top,Refused" and
  // "error,top-right,Refused".
  expect(toastStore.getState().shown).toMatchObject([
    { status: 'error', position: 'top', duration: 3000 },
    { status: 'error', position: 'top-right', duration: 3000 },
    { status: 'success', position: 'top-right', duration: 2500 },
    { status: 'loading', position: 'top-right', duration: 3000 },
  ]);
  expect(screen.getAllByRole('alert')).toHaveLength(2);
});

test('a toast closes by itself, but not while the pointer is on it', async () => {
  act(() => void toasts.errorToast('Refused'));
  await wait(2000);
  fireEvent.pointerEnter(screen.getByRole('alert'));
  await wait(5000);
  fireEvent.pointerLeave(screen.getByRole('alert'));
  // The pointer came after 2000 ms, but the toast is still there 2900 ms after it left. So the
  // full 3000 ms start again, not just the remaining 1000.
  await wait(2900);
  expect(screen.getByRole('alert')).toBeTruthy();
  // At 3100 ms the time is over and the fade-out begins. The second wait lets it end.
  await wait(200);
  await wait(200);
  expect(screen.queryByRole('alert')).toBeNull();
});

test('when the same message comes again, there is still one toast, and its time starts again', async () => {
  const refuse = () => act(() => void toasts.errorToast('Refused'));
  // All six calls produce the same id, so `showToast` replaces the entry instead of adding one.
  for (let press = 0; press < 6; press++) refuse();
  expect(screen.getAllByRole('alert')).toHaveLength(1);
  await wait(2900);
  refuse();
  await wait(2900);
  expect(screen.getAllByRole('alert')).toHaveLength(1);
  // After this wait, the toast is fading out. Then the same message comes again.
  await wait(200);
  refuse();
  // The repeated message must also stop the fade-out that had begun, or the toast would be gone by
  // now.
  await wait(2900);
  expect(screen.getAllByRole('alert')).toHaveLength(1);
  await wait(200);
  await wait(200);
  expect(screen.queryByRole('alert')).toBeNull();
});

test('the user can close one of two toasts', async () => {
  act(() => {
    toasts.successToast('First');
    toasts.successToast('Second');
  });
  fireEvent.click(screen.getAllByRole('button')[0] as HTMLElement);
  await wait(200);
  // `getByRole` throws if it finds two buttons, so this also proves that the first toast has left
  // the page.
  expect(screen.getByRole('button').parentElement?.textContent).toBe('Second');
});

test('a new error is an alert; other toasts and repeated errors are announced in the live region', async () => {
  // jsdom has no `matchMedia`, which `MantineProvider` calls.
  vi.stubGlobal('matchMedia', () => ({ matches: false, addEventListener() {}, removeEventListener() {} }));
  render(<AnnouncementRegion />, { wrapper: MantineProvider });
  act(() => {
    toasts.errorToast('Refused');
    toasts.attentionToast('Wait');
    toasts.successToast('Saved');
  });
  await wait(0);
  expect(screen.getAllByRole('alert').map(({ textContent }) => textContent)).toEqual(['Refused']);
  expect([...screen.getByRole('status').children].map(({ textContent }) => textContent)).toEqual(['Wait', 'Saved']);

  // After 2000 of 3000 ms the toasts are still shown, so the next calls count as repeats.
  await wait(2000);
  act(() => {
    toasts.errorToast('Refused');
    toasts.successToast('Saved');
  });
  await wait(0);
  // The region keeps its earlier texts, and the repeats follow them.
  expect(screen.getByRole('status').textContent).toBe('WaitSavedRefusedSaved');
});

test('an error in a dialog is announced once, in the live region, even if it outlives the dialog', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: false, addEventListener() {}, removeEventListener() {} }));
  render(<AnnouncementRegion />, { wrapper: MantineProvider });
  // No dialog is rendered. The reserved slot alone makes the toast behave as if one were open.
  const closeDialog = reserveDialogSlot();
  act(() => void toasts.errorToast('Refused'));
  await wait(0);
  // The toast is still shown when the slot is released. If it became an alert now, screen readers
  // would read it twice.
  act(closeDialog);
  await wait(0);
  const region = screen.getByRole('status');
  expect([region.textContent, region.getAttribute('aria-live')]).toEqual(['Refused', 'assertive']);
  expect(screen.queryByRole('alert')).toBeNull();
});

test('a message without text does not appear', () => {
  expect(toasts.errorToast(' ')).toBe('');
  expect(toastStore.getState().shown).toEqual([]);
});

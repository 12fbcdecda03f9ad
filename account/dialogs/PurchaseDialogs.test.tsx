// @vitest-environment jsdom
import { act, fireEvent, render } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { closeDialog, dialogStore } from '~/foundation/shell/dialogs';
import { userStore } from '~/foundation/shell/user';
import { PurchaseDialogs } from './PurchaseDialogs';

// Replaces the dialog with an empty component, because the test only looks at the dialog store.
vi.mock('~/account/packages/BuyRequestsModal', () => ({ default: () => null }));

test('after a reload, the page tells of a payment that could not be verified, once, and not while the user types', async () => {
  vi.useFakeTimers();
  const left = { id: '1', goods: { kind: 'requests' }, dialog: 'extraRequests', state: 'unknown' };
  localStore.setItem(storageKeys.UNFINISHED_PAYMENT, JSON.stringify(left));
  userStore.setState({ user: { id: 1 } as UserRecord });
  const isTold = () => dialogStore.getState().extraRequests !== undefined;

  render(<PurchaseDialogs />, { wrapper: MemoryRouter });
  // Typing makes the user count as busy. The dialog must still be closed 4 seconds later, and be
  // open after 6 seconds.
  act(() => void fireEvent.input(document.body));
  // The payment code is loaded with a dynamic import, which the fake clock doesn't control, so the
  // test waits for it separately.
  await act(() => vi.dynamicImportSettled());
  await act(() => vi.advanceTimersByTimeAsync(4000));
  expect(isTold()).toBe(false);
  await act(() => vi.advanceTimersByTimeAsync(2000));
  expect(isTold()).toBe(true);

  // `PaymentResumer` drops the payment before it opens the dialog, so closing the dialog must not
  // bring it back, even 10 seconds later.
  act(() => closeDialog('extraRequests'));
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect(isTold()).toBe(false);
});

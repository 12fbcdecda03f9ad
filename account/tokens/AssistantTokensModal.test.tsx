// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, test, vi } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { fakeService } from '~/foundation/http/testing/fakeService';
import { UserProvider } from '~/foundation/shell/UserProvider';
import { refetchUser } from '~/foundation/shell/user';
import AssistantTokensModal from './AssistantTokensModal';

afterEach(cleanup);

// The page shows an outdated balance when the purchase starts. In the first case it shows 0 while
// the account already has 6000, so comparing with the shown 0 would report a payment that never
// happened.
test.each([
  ['bought in another browser tab', 0, 6000],
  ['used by an assistant', 6000, 5500],
])('tokens that were %s do not count as this purchase', async (_, shownBalance, balance) => {
  // The empty subscription is enough to skip the plan step, so the payment step follows directly
  // after "add".
  const user = { id: 7, email: 'ann@example.org', subscription: {}, assistantToken: shownBalance } as UserRecord;
  // The service reads this object on each request, so changing its balance below changes what the
  // next refetch returns.
  const account = { ...user, assistantToken: balance };
  fakeService({
    'GET /user': () => account,
    'POST /payment/assistant-subscription/init': { paymentUrl: '/card', paymentUrlSbp: '/sbp' },
  });
  const onClose = vi.fn();
  render(
    <MantineProvider env="test">
      <MemoryRouter>
        <UserProvider initialUser={user}>
          <AssistantTokensModal isOpen onClose={onClose} />
        </UserProvider>
      </MemoryRouter>
    </MantineProvider>,
  );
  fireEvent.click(screen.getByRole('button', { name: 'add' }));
  await screen.findByText('pay');

  // Loads the same balance that `initPurchase` took as its starting point, and an equal balance
  // doesn't end the purchase.
  await act(refetchUser);
  expect(onClose).not.toHaveBeenCalled();
  // An assistant uses more tokens than the user then buys.
  account.assistantToken -= 700;
  await act(refetchUser);
  expect(onClose).not.toHaveBeenCalled();
  // The first case goes from 6000 to 5300 and then to 5800. That is still below the starting
  // balance, so the purchase is noticed only because each balance is compared with the one loaded
  // before it.
  account.assistantToken += 500;
  await act(refetchUser);
  expect(onClose).toHaveBeenCalledOnce();
  // Later the user buys more tokens on another device.
  account.assistantToken += 500;
  await act(refetchUser);
  // The dialog is still mounted, as `onClose` is a mock, but it stopped watching after the first
  // increase.
  expect(onClose).toHaveBeenCalledOnce();
});

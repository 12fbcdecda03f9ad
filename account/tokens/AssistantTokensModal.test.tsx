// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { act, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import type { UserRecord } from '~/foundation/api/types';
import { fakeService } from '~/foundation/http/testing/fakeService';
import { UserProvider } from '~/foundation/shell/UserProvider';
import { refetchUser } from '~/foundation/shell/user';
import AssistantTokensModal from './AssistantTokensModal';

test('tokens that were bought in another browser tab do not count as this purchase', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true, addEventListener() {}, removeEventListener() {} }));
  const user = { id: 7, email: 'ann@example.org', subscription: {}, assistantToken: 0 } as UserRecord;
  const account = { ...user, assistantToken: 6000 };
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

  await act(refetchUser);
  expect(onClose).not.toHaveBeenCalled();
  account.assistantToken += 500;
  await act(refetchUser);
  expect(onClose).toHaveBeenCalledOnce();
});

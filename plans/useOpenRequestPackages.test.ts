// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { closeDialog, dialogStore, openDialog } from '~/foundation/shell/dialogs';
import { toastStore } from '~/foundation/ui/toasts/toasts';
import { useOpenRequestPackages } from './useOpenRequestPackages';

// Toast titles are text keys this way, whatever the language.
vi.mock('~/foundation/shell/language', () => ({ translate: (key: string) => key }));

const offer = { extraRequests: [{ price: 149, requestsCount: 250 }], cards: [] };

// The stores outlive a test, so a dialog or toast from one case would otherwise show up in the
// next. The price list has to be open at the start, because one case closes it during the load.
beforeEach(() => {
  toastStore.setState({ shown: [] });
  closeDialog('extraRequests');
  openDialog('subscription');
});

// Each row holds the service's answer, what the user does during the load, the expected props of
// the dialog and the expected toast titles. Undefined props mean that the dialog stays closed.
test.each<[string, unknown, (unmount: () => void) => void, object | undefined, string[]]>([
  ['opens with the packages', offer, () => {}, { offer }, []],
  ['does not open if they fail to load', errorResponse(503), () => {}, undefined, ['common:error_payment_repeat']],
  ['does not open if the user has closed the price list', offer, () => closeDialog('subscription'), undefined, []],
  ['does not open if the user has left the page', offer, (unmount) => unmount(), undefined, []],
])('the dialog for packages %s', async (_, answer, leave, opened, toasts) => {
  fakeService({ 'GET /payment/extra-requests': answer });
  const { result, unmount } = renderHook(useOpenRequestPackages);
  await act(async () => {
    // The promise is awaited only after `leave`, so that the user acts while the packages are
    // still loading.
    const opening = result.current.open();
    expect(dialogStore.getState().extraRequests).toBeUndefined();
    leave(unmount);
    await opening;
  });
  expect(dialogStore.getState().extraRequests).toEqual(opened);
  expect(toastStore.getState().shown.map(({ title }) => title)).toEqual(toasts);
});

// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter, useLocation } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { toasts } from '~/foundation/ui/toasts/toasts';
import SignUpModal from './SignUpModal';

/**
 * Replaced for the whole file, so that the tests can check the message of a failure. `mockClear`
 * forgets the calls before each test but keeps this return value.
 */
const errorToast = vi.spyOn(toasts, 'errorToast').mockReturnValue('');

// The dialog reads its first step from session storage when it mounts. A step left there by one
// test would open in the next, so the storage is cleared before anything is rendered.
beforeEach(() => {
  vi.useFakeTimers();
  sessionStorage.clear();
  errorToast.mockClear();
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * An `output` element has the role `status`, by which a test finds the current path.
 */
const Address = () => <output>{useLocation().pathname}</output>;

/**
 * Builds the same tree for each call, so `rerender` with another `isOpen` updates the mounted
 * dialog and its state survives.
 */
function dialog(isOpen: boolean, onRegister?: () => void) {
  return (
    <MantineProvider env="test">
      <MemoryRouter initialEntries={['/free-chat']}>
        <SignUpModal isOpen={isOpen} onClose={() => {}} onRegister={onRegister} />
        <Address />
      </MemoryRouter>
    </MantineProvider>
  );
}

/**
 * Gives null for an element that isn't rendered, in spite of the cast. The tests use this to show
 * that a step is not open.
 */
const element = (testId: string) => document.querySelector(`[data-test-id="${testId}"]`) as HTMLInputElement;
const type = (testId: string, value: string) => fireEvent.change(element(testId), { target: { value } });
/**
 * The validation and the requests go on after the click. Advancing by 0 ms inside `act` lets them
 * settle before the test continues.
 */
const press = (target: Element) =>
  act(async () => {
    fireEvent.click(target);
    await vi.advanceTimersByTimeAsync(0);
  });

/**
 * Needs the e-mail step with a clear policy checkbox, because the press toggles it: a second call
 * in the same dialog would withdraw the consent.
 */
async function passEmailStep() {
  type('sign_up_form_email', 'ann@example.org');
  await press(element('sign_up_form_checkbox_is_policy_accepted'));
  await press(element('sign_up_form_submit'));
}

async function passPasswordStep() {
  type('sign_up_form_password', 'long enough');
  type('sign_up_form_repeat_password', 'long enough');
  await press(element('sign_up_form_submit'));
}

test('the visitor can only go on after they accept the privacy policy', async () => {
  const { requests } = fakeService();
  render(dialog(true));
  type('sign_up_form_email', 'ann@example.org');
  await press(element('sign_up_form_submit'));
  // The address is valid, so only the missing consent can have held the form at this step.
  expect(element('sign_up_form_password')).toBeNull();
  expect(element('sign_up_form_checkbox_is_policy_accepted').getAttribute('aria-invalid')).toBe('true');

  await passEmailStep();
  expect(element('sign_up_form_password')).not.toBeNull();
  expect(requests).toEqual([]);
});

test('two different passwords are refused, and only the needed fields are sent', async () => {
  const { requests } = fakeService();
  const onRegister = vi.fn();
  render(dialog(true, onRegister));
  await passEmailStep();
  type('sign_up_form_password', 'long enough');
  // Has 11 characters like the first password and differs only in the last one, so the length
  // can't be the reason for the refusal.
  type('sign_up_form_repeat_password', 'long enougg');
  await press(element('sign_up_form_submit'));
  expect(screen.getByText('passwordsMismatch')).toBeDefined();
  expect(requests).toEqual([]);

  await passPasswordStep();
  // The refused attempt sent nothing, so the first request is the one with equal passwords.
  expect(Object.keys(requests[0]?.body as object)).not.toContain('passwordRepeat');
  expect(onRegister).toHaveBeenCalledOnce();
  expect(element('sign_up_form_confirmation_code')).not.toBeNull();
});

test('a wrong code is cleared and explained, and a correct one opens the account', async () => {
  fakeService({ 'POST /register/verify': () => errorResponse(400, { message: 'No' }) });
  render(dialog(true));
  await passEmailStep();
  await passPasswordStep();
  type('sign_up_form_confirmation_code', '1');
  await press(element('sign_up_form_submit_code'));
  expect(errorToast).toHaveBeenCalledWith('No');
  // The dialog empties the field and leaves the explanation to the toast. It sets no error on the
  // field, unlike the form of the page.
  expect(element('sign_up_form_confirmation_code').value).toBe('');
  expect(element('input_form_error_message')).toBeNull();

  fakeService();
  type('sign_up_form_confirmation_code', '123456');
  await press(element('sign_up_form_submit_code'));
  // The next page opens one second after the code was accepted.
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(screen.getByRole('status').textContent).toBe('/verify');
});

test('the dialog keeps the typed values when it is closed', async () => {
  fakeService();
  const { rerender } = render(dialog(true));
  type('sign_up_form_email', 'ann@example.org');
  rerender(dialog(false));
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(element('sign_up_form_email')).toBeNull();
  rerender(dialog(true));
  await act(() => vi.advanceTimersByTimeAsync(1000));
  // No step was opened, so the address was never stored. It survives because `SignUpModal` stays
  // mounted and holds the form outside `AppModal`.
  expect(element('sign_up_form_email').value).toBe('ann@example.org');
});

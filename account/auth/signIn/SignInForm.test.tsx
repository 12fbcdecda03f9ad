// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter, useLocation } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { SignInForm } from './SignInForm';

/**
 * The spies are installed once for the whole file, so their calls are cleared before each test.
 * `mockClear` forgets the calls but keeps the mocked return value.
 */
const errorToast = vi.spyOn(toasts, 'errorToast').mockReturnValue('');
const successToast = vi.spyOn(toasts, 'successToast').mockReturnValue('');

beforeEach(() => {
  vi.useFakeTimers();
  errorToast.mockClear();
  successToast.mockClear();
});
// The form is unmounted while the timers are still fake, so a running countdown clears its
// interval on the same clock that created it.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Makes the router's current address readable: an `output` element has the implicit role `status`,
 * by which a test can find it.
 */
const Address = () => {
  const { pathname, search } = useLocation();
  return <output>{pathname + search}</output>;
};

/**
 * The query becomes part of the first address, because the form reads the e-mail address from
 * there.
 */
function openForm(query = '') {
  render(
    <MantineProvider>
      <MemoryRouter initialEntries={[`/auth/sign-in${query}`]}>
        <SignInForm />
        <Address />
      </MemoryRouter>
    </MantineProvider>,
  );
}

const element = (testId: string) => document.querySelector(`[data-test-id="${testId}"]`) as HTMLInputElement;
const type = (testId: string, value: string) => fireEvent.change(element(testId), { target: { value } });
/**
 * Advancing by 0 ms lets validation and the faked answers settle without moving the clock, so a
 * countdown doesn't lose a second through a press.
 */
const press = (testId: string) =>
  act(async () => {
    fireEvent.click(element(testId));
    await vi.advanceTimersByTimeAsync(0);
  });

// The refused lengths are 0, 7 and 33 characters. The address is filled in from the query, so the
// password alone stops the submit.
test.each([
  ['', 'required'],
  ['1234567', 'password_length_more'],
  ['x'.repeat(33), 'password_length_no_more'],
])('the password "%s" is refused before anything is sent', async (password, message) => {
  const service = fakeService();
  openForm('?email=ann%40example.org');
  type('sign_in_form_password', password);
  await press('sign_in_form_submit');
  expect(screen.getByText(message)).toBeDefined();
  expect(service.requests).toEqual([]);
});

test('signing in opens the chat without the query', async () => {
  const service = fakeService({ 'POST /login': { token: 'session' } });
  openForm('?email=ann%40example.org&utm_source=feed');
  type('sign_in_form_password', 'long enough');
  await press('sign_in_form_submit');
  // The address arrives decoded, with `@` in place of `%40`, and the other query parameter isn't
  // sent.
  expect(service.requests).toEqual([
    { call: 'POST /login', body: { email: 'ann@example.org', password: 'long enough' } },
  ]);
  // The location has no `cameFrom` state here, so the form falls back to `/chat`.
  expect(screen.getByRole('status').textContent).toBe('/chat');
  // The form stores the token itself only on a native platform, so the one in this answer must not
  // turn up in the page's cookies.
  expect(document.cookie).not.toContain('session');
});

test('after a refusal the typed values stay, and the user can try again', async () => {
  fakeService({ 'POST /login': () => errorResponse(401) });
  openForm('?email=ann%40example.org');
  type('sign_in_form_password', 'long enough');
  await press('sign_in_form_submit');
  expect(errorToast).toHaveBeenCalledWith('unknown_error_repeat');
  expect(element('sign_in_form_password').value).toBe('long enough');
  // The refusal has to end the loading state, or the user could not submit again.
  expect(element('sign_in_form_submit').disabled).toBe(false);
});

test('the first e-mail can be repeated at once, and the second one starts the countdown', async () => {
  const service = fakeService();
  openForm('?email=ann%40example.org');
  await press('sign_in_form_link_forgot_password');
  await press('sign_in_form_forgot_password_button_ok');
  expect(successToast).toHaveBeenCalledTimes(1);
  expect(element('sign_in_form_forgot_password_button_ok').disabled).toBe(false);

  // The buttons of both steps have the same test id, so this press reaches the one in
  // `LetterSentStep`.
  await press('sign_in_form_forgot_password_button_ok');
  expect(successToast).toHaveBeenCalledTimes(2);
  expect(service.requests.map(({ call }) => call)).toEqual(['POST /restore', 'POST /restore']);
  expect(element('sign_in_form_forgot_password_button_ok').disabled).toBe(true);

  // Thirty ticks of one second bring the countdown to 0. `act` is needed because the ticks change
  // React state outside any event.
  await act(() => vi.advanceTimersByTimeAsync(30_000));
  expect(element('sign_in_form_forgot_password_button_ok').disabled).toBe(false);
  // The end of the countdown only enables the button; it doesn't send a third e-mail.
  expect(successToast).toHaveBeenCalledTimes(2);
});

// @vitest-environment jsdom
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { MemoryRouter, useLocation } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { nativeBridge, setNativeBridge } from '~/foundation/native/nativeBridge';
import { createFakeBridge } from '~/foundation/native/testing/fakeBridge';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { useRegistration } from './useRegistration';

/**
 * The password is only needed in the request for a code and in the sign-in that follows a lost
 * response.
 */
const account = { email: 'ann@example.org', password: 'long enough', isAdvertisingAccepted: false };
const errorToast = vi.spyOn(toasts, 'errorToast').mockReturnValue('');

// The hook waits between one and thirty seconds in these tests, so they move the clock themselves.
beforeEach(() => {
  vi.useFakeTimers();
  errorToast.mockClear();
});
afterEach(() => void vi.useRealTimers());

/**
 * Runs the hook in a router that starts at the sign-up page with the given query. Read
 * `result.current` anew after each `act`, because every render replaces it.
 */
function openRegistration(query = '', onRegister?: () => void) {
  const wrapper = ({ children }: { children: ReactNode }) => (
    <MemoryRouter initialEntries={[`/auth/sign-up${query}`]}>{children}</MemoryRouter>
  );
  const { result } = renderHook(
    () => {
      // Read in the same callback as the hook, so that a navigation by the hook renders again and
      // shows up in `address`.
      const { pathname, search } = useLocation();
      return { registration: useRegistration(onRegister), address: pathname + search };
    },
    { wrapper },
  );
  return result;
}

test('the sign-up sends the campaign and the invitation', async () => {
  const service = fakeService();
  const onRegister = vi.fn();
  const result = openRegistration('?utm_source=feed&utm_campaign=may&connectBusiness=b1', onRegister);
  await act(() => result.current.registration.requestCode(account));
  // Compares the whole list, so an additional request or an unexpected field would fail the test
  // too. Of `mainSiteUrl`, only the ending matters.
  expect(service.requests).toEqual([
    {
      call: 'POST /register',
      body: {
        ...account,
        mainSiteUrl: expect.stringMatching(/\/api$/),
        utmSource: 'feed',
        utmCampaign: 'may',
        connectBusiness: 'b1',
      },
    },
  ]);
  expect(onRegister).toHaveBeenCalledOnce();
});

test.each([
  ['with a message', { message: 'Taken' }, 'Taken'],
  ['without a message', {}, 'unknown_error_repeat'],
])('a refusal %s is always explained', async (_, refusal, shown) => {
  // The second row answers with an empty body, for which a general message must take the place of
  // the service's own.
  fakeService({ 'POST /register': errorResponse(400, refusal) });
  const onRegister = vi.fn();
  const result = openRegistration('', onRegister);
  // The forms stay at their step when they get `false`.
  expect(await act(() => result.current.registration.requestCode(account))).toBe(false);
  expect(errorToast).toHaveBeenCalledWith(shown);
  expect(onRegister).not.toHaveBeenCalled();
});

// The invitation is `a&b`, written as `a%26b` in the address. It must be encoded again for the
// request, or else `&b` would start another parameter. An invitation that fails doesn't hold up
// the sign-up: the user goes on like any other visitor.
test.each([
  ['a visitor', '', {}, '/verify'],
  ['an invited member', '?connectBusiness=a%26b', {}, '/profile?tab=subscribe'],
  [
    'a member whose invitation fails',
    '?connectBusiness=a%26b',
    { 'GET /user/connect-user?token=a%26b': errorResponse(400, { message: 'Full' }) },
    '/verify',
  ],
])('a correct code takes %s on, and the button stays busy until then', async (_, query, refusals, destination) => {
  fakeService({ 'POST /register/verify': { jwtToken: 'j' }, ...refusals });
  const result = openRegistration(query);
  await act(async () => {
    // Not awaited, because the promise can't settle before the fake clock moves on, and that
    // happens in the next line.
    void result.current.registration.confirmCode(account, '123456');
    await vi.advanceTimersByTimeAsync(999);
  });
  // One millisecond before the page changes, the button is still busy, so the code can't be
  // submitted twice.
  expect(result.current.registration.isConfirmingCode).toBe(true);
  expect(result.current.address).toBe(`/auth/sign-up${query}`);

  await act(() => vi.advanceTimersByTimeAsync(1));
  expect(result.current.address).toBe(destination);
});

/**
 * `fetch` rejects with a `TypeError` when no response arrives. The service may have handled the
 * request all the same.
 */
const lost = () => Promise.reject(new TypeError('Failed to fetch'));

// In the second row, the first attempt has used up the invitation and only its response was lost,
// so the retry gets 410. The account then has to show whether the user became a member.
test.each([
  { name: 'failed at first', answers: [() => errorResponse(503), () => ({})] },
  {
    name: 'was accepted, but whose response was lost,',
    answers: [lost, () => errorResponse(410, { message: 'Used' })],
  },
])('an invitation that $name still makes the user a member', async ({ answers }) => {
  // A copy, because `shift` would empty the array of the test's row.
  const left = [...answers];
  fakeService({
    'GET /user/connect-user?token=b1': () => left.shift()?.(),
    'GET /user': () => ({ id: 1, subscription: { type: 'business', isDependentUser: true } }),
  });
  const result = openRegistration('?connectBusiness=b1');
  await act(async () => {
    void result.current.registration.confirmCode(account, '123456');
    // Leaves time for the retry as well as for the second before the page changes.
    await vi.advanceTimersByTimeAsync(5000);
  });
  expect(result.current.address).toBe('/profile?tab=subscribe');
  expect(errorToast).not.toHaveBeenCalled();
});

test('an invitation is not accepted for another user who signs in while it is being retried', async () => {
  // User 2 is a member too. If the hook only looked at the subscription, it would take the failed
  // invitation for an accepted one and open the profile.
  const { sent } = fakeService({
    'GET /user/connect-user?token=b1': () => errorResponse(503),
    'GET /user': () => ({ id: 2, subscription: { type: 'business', isDependentUser: true } }),
  });
  const result = openRegistration('?connectBusiness=b1');
  await act(async () => {
    void result.current.registration.confirmCode(account, '123456');
    // By now the first attempt has failed. The session changes before the next one is due.
    await vi.advanceTimersByTimeAsync(2000);
    // biome-ignore lint/suspicious/noDocumentCookie: sets the cookie like the service.
    document.cookie = 'token=another; path=/';
    await vi.advanceTimersByTimeAsync(5000);
  });
  // biome-ignore lint/suspicious/noDocumentCookie: removes the cookie like the service.
  document.cookie = 'token=; path=/; max-age=0';
  // The cookie is already removed here, so a failed expectation can't leave it to the next test.
  // One call means that no retry followed after the session had changed.
  expect(sent('GET /user/connect-user?token=b1')).toHaveLength(1);
  expect(result.current.address).toBe('/verify');
});

test('if the response to a correct code is lost, the user is signed in with their password', async () => {
  const lose = () => Promise.reject(new TypeError('Failed to fetch'));
  // The sign-in works, which shows that the account exists and the code was accepted.
  const service = fakeService({ 'POST /register/verify': lose, 'POST /login': { token: 't' } });
  const result = openRegistration();
  await act(async () => {
    // The digits 1, 2 and 3 come from the Arabic, Devanagari and Bengali scripts, and there are
    // spaces and an invisible direction mark around them. The hook must send plain `123456`.
    void result.current.registration.confirmCode(account, ' ١२৩\u00a0456\u200f');
    await vi.advanceTimersByTimeAsync(1000);
  });
  expect(service.requests[0]?.body).toMatchObject({ token: '123456' });
  expect(result.current.address).toBe('/verify');
  const { email, password } = account;
  // The sign-in gets just these two fields, without the consent to advertising.
  expect(service.requests).toContainEqual(expect.objectContaining({ call: 'POST /login', body: { email, password } }));
});

test('without a password, a lost response to a correct code leads to the chat if it started a session, or else to the sign-in', async () => {
  // The state after a reload at the code step: the address is known but the password is gone, so
  // the hook can't sign the user in by itself.
  const forgetful = { ...account, password: '' };
  const lose = () => Promise.reject(new TypeError('Failed to fetch'));
  // Eleven seconds are longer than the ten for which the hook keeps checking after a lost
  // response.
  const confirm = (result: ReturnType<typeof openRegistration>) =>
    act(async () => {
      void result.current.registration.confirmCode(forgetful, '123456');
      await vi.advanceTimersByTimeAsync(11_000);
    });
  // The session belongs to the same address, so the lost response must have been a success.
  // `VerifyPage` then leads on to the chat.
  fakeService({ 'POST /register/verify': lose, 'GET /user': { id: 1, email: account.email } });
  const lucky = openRegistration();
  await confirm(lucky);
  expect(lucky.current.address).toBe('/verify');

  // Without a session it stays unknown whether the code was accepted, so the user remains on the
  // page and can try again.
  fakeService({ 'POST /register/verify': lose, 'GET /user': () => errorResponse(401) });
  const unlucky = openRegistration();
  await confirm(unlucky);
  expect(unlucky.current.address).toBe('/auth/sign-up');
  // From now on the service refuses every code.
  fakeService({ 'POST /register/verify': () => errorResponse(400) });
  // The service may have accepted "123456", because only the response was lost. But "654321" is simply wrong.
  expect(await act(() => unlucky.current.registration.confirmCode(forgetful, '654321'))).toBe('incorrect_code');
  expect(unlucky.current.address).toBe('/auth/sign-up');
  // The same code as in the lost attempt. Its refusal now suggests that it was used up then, so
  // the user is sent to the sign-in with the address filled in.
  await confirm(unlucky);
  expect(unlucky.current.address).toContain('/auth/sign-in?email=ann%40example.org');
});

test('if the response to a code is lost, the user can only submit again after the account was checked', async () => {
  const lose = () => Promise.reject(new TypeError('Failed to fetch'));
  // The refused sign-in leaves open whether the account is ready, so the hook goes on checking.
  fakeService({ 'POST /register/verify': lose, 'POST /login': () => errorResponse(401) });
  const result = openRegistration();
  await act(async () => {
    void result.current.registration.confirmCode(account, '123456');
    // Stops one millisecond short of the ten seconds. If the button were free earlier, the user
    // could submit a code that is still being checked.
    await vi.advanceTimersByTimeAsync(9999);
  });
  expect(result.current.registration.isConfirmingCode).toBe(true);
  await act(() => vi.advanceTimersByTimeAsync(1));
  expect(result.current.registration.isConfirmingCode).toBe(false);
});

test("the phone app stores the session's token", async () => {
  // Kept so that the bridge of the browser can be put back at the end.
  const browser = nativeBridge();
  const phone = createFakeBridge();
  setNativeBridge(phone);
  fakeService({ 'POST /register/verify': { jwtToken: 'session' } });
  const result = openRegistration();
  await act(async () => {
    void result.current.registration.confirmCode(account, '123456');
    await vi.advanceTimersByTimeAsync(1000);
  });
  // The token may be written after the hook has finished, so this polls until it is there.
  await vi.waitFor(async () => expect(await phone.preferences.get('token')).toBe('session'));
  // The bridge is shared by the whole module, and later tests would otherwise run as the phone
  // app.
  setNativeBridge(browser);
});

test('too many wrong codes lock the code until a new one is sent', async () => {
  const service = fakeService({
    'POST /register/verify': errorResponse(400, { message: 'Enough', type: 'TooManyAttemptsError' }),
  });
  const result = openRegistration();
  // The form shows the returned text below the field.
  expect(await act(() => result.current.registration.confirmCode(account, '1'))).toBe('Enough');
  expect(result.current.registration).toMatchObject({ isCodeLocked: true, countdown: { secondsLeft: 30 } });

  // The end of the countdown doesn't unlock the code. It only allows the user to request a new
  // one, and that request unlocks it.
  await act(() => vi.advanceTimersByTimeAsync(30_000));
  expect(result.current.registration).toMatchObject({ isCodeLocked: true, countdown: { isWaiting: false } });

  await act(() => result.current.registration.requestCode(account));
  expect(result.current.registration.isCodeLocked).toBe(false);
  // Two requests in all: the hook doesn't ask for a new code by itself when the countdown ends.
  expect(service.requests.map(({ call }) => call)).toEqual(['POST /register/verify', 'POST /register']);
});

// With 400 the code is at fault, so the hook returns a text for the field. With 503 it returns
// undefined, and the forms keep the typed code.
test.each([
  ['a wrong code', 400, 'incorrect_code'],
  ['a broken service', 503, undefined],
])('%s: the field only shows problems with the code itself', async (_, status, problem) => {
  fakeService({ 'POST /register/verify': () => errorResponse(status, { message: 'No' }) });
  const result = openRegistration();
  expect(await act(() => result.current.registration.confirmCode(account, '1'))).toBe(problem);
  // The toast shows the service's message in both cases, whatever the field gets.
  expect(errorToast).toHaveBeenCalledWith('No');
});

// @vitest-environment jsdom
import { MantineProvider } from '@mantine/core';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test } from 'vitest';
import { errorResponse, fakeService } from '~/foundation/http/testing/fakeService';
import { SignUpPageForm } from './SignUpPageForm';

/**
 * Gives null when the element is missing, which the last test uses to check that the code step is
 * open.
 */
const element = (testId: string) => document.querySelector(`[data-test-id="${testId}"]`) as HTMLInputElement;

/**
 * Fills in one field and submits its step. The code step needs another `submit`, because its
 * button has an id of its own.
 */
async function answer(testId: string, value: string, submit = 'sign_up_form_submit') {
  fireEvent.change(element(testId), { target: { value } });
  await act(async () => fireEvent.click(element(submit)));
}

// A stored step would make the next test start in the middle of a sign-up.
beforeEach(() => {
  sessionStorage.clear();
});

/**
 * After `cleanup`, another call acts like a reload: the state of the components is gone and only
 * the storage carries over.
 */
const open = () =>
  render(
    <MantineProvider env="test">
      <MemoryRouter>
        <SignUpPageForm />
      </MemoryRouter>
    </MantineProvider>,
  );

test('after a reload the form continues at the same step with the same choices, and no password was stored', async () => {
  const { sent } = fakeService({ 'POST /register/verify': errorResponse(400, { type: 'TooManyAttemptsError' }) });
  open();
  // The consent is given by default, so this click withdraws it, and `false` is expected in the
  // request below.
  fireEvent.click(element('sign_up_form_is_advertising_accepted_checkbox'));
  await answer('sign_up_form_email', 'ann@example.org');
  cleanup();

  open();
  await answer('sign_up_form_password', 'long enough');
  expect(sent('POST /register')).toMatchObject([{ email: 'ann@example.org', isAdvertisingAccepted: false }]);
  cleanup();
  // Spreading both storages covers all of their keys, so the password would be found wherever it
  // was written.
  expect(JSON.stringify({ ...sessionStorage, ...localStorage })).not.toContain('long enough');

  open();
  await answer('sign_up_form_confirmation_code', '1', 'sign_up_form_submit_code');
  // The address comes from the storage, as nobody has typed it since the second reload.
  expect(sent('POST /register/verify')).toMatchObject([{ email: 'ann@example.org', token: '1' }]);
});

test("the service's message about a code is shown unchanged below the field", async () => {
  const message = 'Too many attempts: ask for a new code';
  fakeService({ 'POST /register/verify': errorResponse(400, { message, type: 'TooManyAttemptsError' }) });
  open();
  await answer('sign_up_form_email', 'ann@example.org');
  await answer('sign_up_form_password', 'long enough');
  await answer('sign_up_form_confirmation_code', '1', 'sign_up_form_submit_code');
  expect(element('input_form_error_message').textContent).toBe(message);
});

test('the address and the consent to advertising stay as they are while a code is being requested', async () => {
  // Each call of `POST /register` replaces this function with the `resolve` of its own promise, so
  // the test decides when the service answers.
  let respond: (answer: unknown) => void = () => {};
  const { sent } = fakeService({ 'POST /register': () => new Promise((resolve) => (respond = resolve)) });
  open();
  await answer('sign_up_form_email', 'ann@example.org');
  await answer('sign_up_form_password', 'long enough');
  // Goes back to the e-mail step while the request is still open.
  fireEvent.click(screen.getByRole('button', { name: 'back' }));
  expect(element('sign_up_form_email').readOnly).toBe(true);
  expect(element('sign_up_form_is_advertising_accepted_checkbox').disabled).toBe(true);
  expect(element('sign_up_form_submit').disabled).toBe(true);

  // The refusal ends the request without changing the step, so the e-mail step stays open and its
  // fields can be edited again.
  await act(async () => respond(errorResponse(400, { message: 'No' })));
  await answer('sign_up_form_email', 'bob@example.org');
  await answer('sign_up_form_password', 'long enough');
  // Now `respond` belongs to the second request.
  await act(async () => respond({}));
  expect(element('sign_up_form_confirmation_code')).not.toBeNull();
  // The second request still has the consent, so disabling the checkbox for a while hasn't changed
  // its value.
  expect(sent('POST /register')).toMatchObject([
    { email: 'ann@example.org', isAdvertisingAccepted: true },
    { email: 'bob@example.org', isAdvertisingAccepted: true },
  ]);
});

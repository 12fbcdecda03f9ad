// Stores an unfinished sign-up, because a phone may unload the page while the user looks for the code in their e-mails.
// The step, the e-mail and the consent to advertising are stored, but never the password.
import { type FormEvent, useState } from 'react';
import type { UseFormReturn } from 'react-hook-form';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';
import type { NewAccount } from '../types';

/** Stored as `step` of `StoredSignUp`, so the values must stay. */
type SignUpStep = 'email' | 'password' | 'code';

/** Stored in session storage under `sign_up`, so its fields must keep their names. */
interface StoredSignUp extends Omit<NewAccount, 'password'> {
  step: SignUpStep;
}

/** Returns the unfinished sign-up from session storage, or the values of a new one. */
export const readStoredSignUp = (): StoredSignUp => ({
  step: 'email',
  email: '',
  isAdvertisingAccepted: true,
  ...(sessionStore.readJson(storageKeys.SIGN_UP) as Partial<StoredSignUp> | null),
});

export const removeStoredSignUp = (): void => sessionStore.removeItem(storageKeys.SIGN_UP);

/**
 * Returns the current step of a sign-up form, a function that opens another step, and the submit handler of the e-mail
 * step. Each change of the step also stores the step, the e-mail and the consent to advertising.
 */
export function useSignUpStep<Account extends NewAccount>(form: UseFormReturn<Account>) {
  const [step, setStep] = useState(() => readStoredSignUp().step);

  function openStep(next: SignUpStep) {
    const account = form.getValues();
    // All steps use the same form. It must not count as submitted in the next step, because the rules would then run
    // from the first character that the user types there. The typed values are kept.
    form.reset(account);
    setStep(next);
    const { email, isAdvertisingAccepted } = account;
    const kept: StoredSignUp = { step: next, email, isAdvertisingAccepted };
    sessionStore.setItem(storageKeys.SIGN_UP, JSON.stringify(kept));
  }

  async function submitEmail(event: FormEvent) {
    let isValid = false;
    await form.handleSubmit(() => {
      isValid = true;
    })(event);
    // Not inside `handleSubmit`, because it marks the form as submitted at its end.
    if (isValid) openStep('password');
  }

  return { step, openStep, submitEmail };
}

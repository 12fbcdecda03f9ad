// Stores an unfinished sign-up, because a phone may unload the page while the user looks for the code in their e-mails.
// The step, the e-mail and the consent to advertising are stored, but never the password.
import { useState } from 'react';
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
 * Works like `useState` for the current step. Each change also stores the step, the e-mail and the consent to
 * advertising.
 */
export function useStoredSignUpStep(readAccount: () => NewAccount): [SignUpStep, (step: SignUpStep) => void] {
  const [step, setStep] = useState(() => readStoredSignUp().step);

  function goTo(next: SignUpStep) {
    setStep(next);
    const { email, isAdvertisingAccepted } = readAccount();
    const kept: StoredSignUp = { step: next, email, isAdvertisingAccepted };
    sessionStore.setItem(storageKeys.SIGN_UP, JSON.stringify(kept));
  }

  return [step, goTo];
}

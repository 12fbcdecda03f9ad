// A phone may drop the page while its user looks for the code in his mail. The step, the address and whether he agreed to
// advertising come back, never the password.
import { useState } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';
import type { NewAccount } from '../types';

type SignUpStep = 'email' | 'password' | 'code';

interface StoredSignUp extends Omit<NewAccount, 'password'> {
  step: SignUpStep;
}

export const readStoredSignUp = (): StoredSignUp => ({
  step: 'email',
  email: '',
  isAdvertisingAccepted: true,
  ...(sessionStore.readJson(storageKeys.SIGN_UP) as Partial<StoredSignUp> | null),
});

export const removeStoredSignUp = (): void => sessionStore.removeItem(storageKeys.SIGN_UP);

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

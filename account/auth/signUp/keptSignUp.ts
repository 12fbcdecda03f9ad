// A phone may drop the page while its user looks for the code in his mail. The step and the address come back, never the
// password.
import { useState } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';

type SignUpStep = 'email' | 'password' | 'code';

interface KeptSignUp {
  step: SignUpStep;
  email: string;
}

export const readSignUp = (): KeptSignUp =>
  (sessionStore.readJson(storageKeys.SIGN_UP) as KeptSignUp | null) ?? { step: 'email', email: '' };

export const forgetSignUp = (): void => sessionStore.removeItem(storageKeys.SIGN_UP);

export function useKeptStep(readEmail: () => string): [SignUpStep, (step: SignUpStep) => void] {
  const [step, setStep] = useState(() => readSignUp().step);

  function goTo(next: SignUpStep) {
    setStep(next);
    sessionStore.setItem(storageKeys.SIGN_UP, JSON.stringify({ step: next, email: readEmail() } satisfies KeptSignUp));
  }

  return [step, goTo];
}

// Gets to know a new user: half of all accounts are asked, once in a browser, and not while another dialog is open.
import { lazy, Suspense, useEffect, useState } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { HttpError } from '~/foundation/http/httpError';
import { userStore } from '~/foundation/shell/user';
import { useIsAnyDialogOpen } from '~/foundation/ui/controls/AppModal';
import { type OnboardingQuestions, useOnboardingQuestions } from '~/settings/onboardingApi';

const OnboardingModal = lazy(() => import('./OnboardingModal').then((module) => ({ default: module.OnboardingModal })));

const isAsked = (userId: number) => userId % 2 === 1;
const wasAskedHere = () => localStorage.getItem(storageKeys.IS_ONBOARDING_OFFERED) !== null;

export function OnboardingTrigger() {
  const userId = userStore(({ user }) => user?.id);
  const hasSettings = userStore(({ user }) => Boolean(user?.settings));
  const { mutate: loadQuestions } = useOnboardingQuestions();
  const [questions, setQuestions] = useState<OnboardingQuestions>();
  /** Undefined until it has opened. */
  const [isOpen, setIsOpen] = useState<boolean>();
  const isInterrupting = useIsAnyDialogOpen();

  useEffect(() => {
    if (userId === undefined || !isAsked(userId) || wasAskedHere()) return;
    loadQuestions().then((answer) => {
      if (!(answer instanceof HttpError)) setQuestions(answer);
    });
  }, [userId, loadQuestions]);

  const isDue = questions && hasSettings && !isInterrupting;
  useEffect(() => {
    if (!isDue || wasAskedHere()) return;
    localStorage.setItem(storageKeys.IS_ONBOARDING_OFFERED, 'true');
    setIsOpen(true);
  }, [isDue]);

  if (!questions || isOpen === undefined) return null;
  return (
    <Suspense>
      <OnboardingModal isOpen={isOpen} data={questions} onClose={() => setIsOpen(false)} />
    </Suspense>
  );
}

// Opens the onboarding dialog automatically, for half of all accounts and only once in each browser.
import { useEffect, useState } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { HttpError } from '~/foundation/http/httpError';
import { localStore } from '~/foundation/native/storage';
import { userStore } from '~/foundation/shell/user';
import { useAutoOpen } from '~/foundation/ui/controls/autoOpen';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { type OnboardingQuestions, useOnboardingQuestions } from '~/settings/onboardingApi';

const load = () => import('./OnboardingModal');
/**
 * Uses the same `load` as `useAutoOpen` below. An import that has finished isn't loaded again, so
 * the two share one copy of the code.
 */
const OnboardingModal = lazyOverlay(load);

/**
 * Accounts with an odd id are asked: 7 is, 8 isn't. The result depends on nothing else, so it is
 * the same on each visit.
 */
const isAsked = (userId: number) => userId % 2 === 1;
/**
 * Any stored value counts, not just `'true'`.
 */
const wasAskedHere = () => localStore.getItem(storageKeys.IS_ONBOARDING_OFFERED) !== null;
const rememberAsking = () => localStore.setItem(storageKeys.IS_ONBOARDING_OFFERED, 'true');

/** Opens the onboarding dialog automatically, for half of all accounts and only once in each browser. */
export function OnboardingTrigger() {
  const userId = userStore(({ user }) => user?.id);
  const hasSettings = userStore(({ user }) => Boolean(user?.settings));
  const { mutate: loadQuestions } = useOnboardingQuestions();
  const [questions, setQuestions] = useState<OnboardingQuestions>();
  // Waits for the user's settings as well as the questions, because the steps show the answers
  // that are already saved.
  const { isOpen, close } = useAutoOpen(Boolean(questions) && hasSettings, { load, onSeen: rememberAsking });

  useEffect(() => {
    // Checked before the request, so the questions aren't loaded for users who won't see the
    // dialog.
    if (userId === undefined || !isAsked(userId) || wasAskedHere()) return;
    loadQuestions().then((answer) => {
      // After an error, `questions` stays undefined, and the component renders nothing.
      if (!(answer instanceof HttpError)) setQuestions(answer);
    });
  }, [userId, loadQuestions]);

  if (!questions) return null;
  return <OnboardingModal isOpen={isOpen} data={questions} onClose={close} />;
}

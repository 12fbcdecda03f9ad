import type { OnboardingAnswers } from '~/foundation/api/types';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { saveAnswers } from './onboardingApi';
import { saveSetting } from './userSettings';

/** Keeps an answer with the user's settings, then tells the questionnaire. Resolves with whether both have it. */
export async function saveOnboardingAnswer<Key extends keyof OnboardingAnswers>(
  key: Key,
  answer: OnboardingAnswers[Key],
): Promise<boolean> {
  if (!(await saveSetting(key, answer))) return false;
  try {
    await saveAnswers({ [key]: answer });
    return true;
  } catch (failure) {
    toastFailure(failure, 'common:error');
    return false;
  }
}

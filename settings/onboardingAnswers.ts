import { create } from 'zustand';
import type { OnboardingAnswers } from '~/foundation/api/types';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { useUnsavedWarning } from '~/foundation/ui/useUnsavedWarning';
import { saveAnswers } from './onboardingApi';
import { saveSetting, useSetting } from './userSettings';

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

export type OnboardingTextAnswerKey = 'onboardingAboutUser' | 'onboardingCustomInstructions';

/** Until the service has them: a refusal costs no words, also when their dialog has been closed. */
const typedAnswers = create<Partial<Record<OnboardingTextAnswerKey, string>>>(() => ({}));

export const setTypedOnboardingAnswer = (key: OnboardingTextAnswerKey, text: string): void =>
  typedAnswers.setState({ [key]: text });

export function useOnboardingTextAnswer(key: OnboardingTextAnswerKey): string {
  const saved = useSetting(key);
  const typed = typedAnswers((answers) => answers[key]);
  useUnsavedWarning(typed !== undefined);
  return typed ?? saved;
}

const sent = new Map<OnboardingTextAnswerKey, string>();

/** For whoever leaves the field. Once more while it is on its way sends nothing new. */
export async function saveTypedOnboardingAnswer(key: OnboardingTextAnswerKey): Promise<void> {
  const text = typedAnswers.getState()[key];
  if (text !== undefined && text !== sent.get(key)) await saveOnboardingTextAnswer(key, text);
}

export async function saveOnboardingTextAnswer(key: OnboardingTextAnswerKey, text: string): Promise<boolean> {
  sent.set(key, text);
  const isSaved = await saveOnboardingAnswer(key, text);
  sent.delete(key);
  if (isSaved && typedAnswers.getState()[key] === text) typedAnswers.setState({ [key]: undefined });
  return isSaved;
}

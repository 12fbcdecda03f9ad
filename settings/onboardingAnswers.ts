import { create } from 'zustand';
import type { OnboardingAnswers } from '~/foundation/api/types';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { askBeforeUnload } from '~/foundation/ui/useUnsavedWarning';
import { saveAnswers } from './onboardingApi';
import { saveSetting, useSetting } from './userSettings';

/**
 * Saves an answer in the user's settings, and after that among the answers of the questionnaire. Resolves with true if
 * both have succeeded.
 */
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

/** The two questions of the questionnaire that the user answers with a text. */
export type OnboardingTextAnswerKey = 'onboardingAboutUser' | 'onboardingCustomInstructions';

/**
 * Typed answers that the service hasn't saved yet. They outlive their dialog, so that no text is lost if the service
 * refuses it after the dialog has closed.
 */
const typedAnswers = create<Partial<Record<OnboardingTextAnswerKey, string>>>(() => ({}));

/** Keeps the text that the user is typing, without saving it. */
export const setTypedOnboardingAnswer = (key: OnboardingTextAnswerKey, text: string): void =>
  typedAnswers.setState({ [key]: text });

// Not `useUnsavedWarning`, because the user may have left the field before its text is saved.
typedAnswers.subscribe((answers) => {
  const isUnsaved = Object.values(answers).some((text) => text !== undefined);
  if (isUnsaved) window.addEventListener('beforeunload', askBeforeUnload);
  else window.removeEventListener('beforeunload', askBeforeUnload);
});

/** Returns the typed text, otherwise the saved one. */
export function useOnboardingTextAnswer(key: OnboardingTextAnswerKey): string {
  const saved = useSetting(key);
  const typed = typedAnswers((answers) => answers[key]);
  return typed ?? saved;
}

const sent = new Map<OnboardingTextAnswerKey, string>();

/** Saves the typed text when the user leaves the field or the dialog, unless the same text is already being saved. */
export async function saveTypedOnboardingAnswer(key: OnboardingTextAnswerKey): Promise<void> {
  const text = typedAnswers.getState()[key];
  if (text !== undefined && text !== sent.get(key)) await saveOnboardingTextAnswer(key, text);
}

/**
 * Saves the given text as an answer, for example when the user presses "Next". When the user only leaves the field, call
 * `saveTypedOnboardingAnswer`. For answers that the user chooses from a list, call `saveOnboardingAnswer`. Resolves with
 * true if the text is saved.
 */
export async function saveOnboardingTextAnswer(key: OnboardingTextAnswerKey, text: string): Promise<boolean> {
  sent.set(key, text);
  const isSaved = await saveOnboardingAnswer(key, text);
  sent.delete(key);
  if (isSaved && typedAnswers.getState()[key] === text) typedAnswers.setState({ [key]: undefined });
  return isSaved;
}

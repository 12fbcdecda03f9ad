// Requests for the questionnaire that new users answer.
import type { OnboardingAnswers } from '~/foundation/api/types';
import { httpClient } from '~/foundation/http/httpClient';
import { useApiRequest } from '~/foundation/http/useApiRequest';

/** One of the answers from which the user can choose. */
export interface OnboardingOption {
  key: string;
  description: string;
  icon?: { light: string };
}

export interface OnboardingChoiceQuestion {
  question: string;
  options: OnboardingOption[];
}

export interface OnboardingTextQuestion {
  question: string;
  maxLength: number;
}

/** The questions of the questionnaire, as the service sends them. A newer service may no longer have all of them. */
export interface OnboardingQuestions {
  onboardingGoals?: OnboardingChoiceQuestion | null;
  onboardingExperience?: OnboardingChoiceQuestion | null;
  onboardingResponseLength?: OnboardingChoiceQuestion | null;
  onboardingStyle?: OnboardingChoiceQuestion | null;
  onboardingAboutUser?: OnboardingTextQuestion | null;
  onboardingCustomInstructions?: OnboardingTextQuestion | null;
}

const getQuestions = () => httpClient.getData<OnboardingQuestions>('/onboarding');
/** Returns a function that loads the questions, and the state of its request. */
export const useOnboardingQuestions = () => useApiRequest(getQuestions);

/** Saves the user's answers to the questionnaire. */
export const saveAnswers = (answers: OnboardingAnswers) => httpClient.postData<unknown>('/onboarding', answers);

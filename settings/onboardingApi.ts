// Requests for the questionnaire that new users answer.
import type { OnboardingAnswers } from '~/foundation/api/types';
import { httpClient } from '~/foundation/http/httpClient';
import { useApiRequest } from '~/foundation/http/useApiRequest';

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

export interface OnboardingQuestions {
  onboardingGoals: OnboardingChoiceQuestion;
  onboardingExperience: OnboardingChoiceQuestion;
  onboardingResponseLength: OnboardingChoiceQuestion;
  onboardingStyle: OnboardingChoiceQuestion;
  onboardingAboutUser: OnboardingTextQuestion;
  onboardingCustomInstructions: OnboardingTextQuestion;
}

const getQuestions = () => httpClient.getData<OnboardingQuestions>('/onboarding');
export const useOnboardingQuestions = () => useApiRequest(getQuestions);

/** Saves the user's answers to the questionnaire. */
export const saveAnswers = (answers: OnboardingAnswers) => httpClient.postData<unknown>('/onboarding', answers);

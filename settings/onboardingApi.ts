// Requests for the questionnaire that new users answer.
import type { OnboardingAnswers } from '~/foundation/api/types';
import { httpClient } from '~/foundation/http/httpClient';
import { useApiRequest } from '~/foundation/http/useApiRequest';

export interface OnboardingOption {
  key: string;
  description: string;
  icon?: { light: string };
}

export interface OnboardingChoice {
  question: string;
  options: OnboardingOption[];
}

export interface OnboardingText {
  question: string;
  maxLength: number;
}

export interface OnboardingQuestions {
  onboardingGoals: OnboardingChoice;
  onboardingExperience: OnboardingChoice;
  onboardingResponseLength: OnboardingChoice;
  onboardingStyle: OnboardingChoice;
  onboardingAboutUser: OnboardingText;
  onboardingCustomInstructions: OnboardingText;
}

const getQuestions = () => httpClient.getData<OnboardingQuestions>('/onboarding');
export const useOnboardingQuestions = () => useApiRequest(getQuestions);

export const saveAnswers = (answers: OnboardingAnswers) => httpClient.postData<unknown>('/onboarding', answers);

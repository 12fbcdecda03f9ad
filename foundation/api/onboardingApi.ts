// The questions for new users, and the history of requests.
import { httpClient } from '~/foundation/http/httpClient';
import { useApiRequest } from '~/foundation/http/useApiRequest';
import type { OnboardingAnswers } from './types';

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

/**
 * The keys are those of `OnboardingAnswers`, so an answer is saved under the key of its question.
 * Only the answer about goals is a list. The other three choices take a single string.
 */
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

/**
 * Posts to the path that `getQuestions` reads. Each answer can be missing or null, so a partly
 * filled form fits the type.
 */
const saveAnswers = (answers: OnboardingAnswers) => httpClient.postData<unknown>('/onboarding', answers);
export const useSaveOnboarding = () => useApiRequest(saveAnswers);

export interface RequestHistoryEntry {
  createdAt: string;
  type: 'text' | 'photo' | 'video' | 'realtime';
  /** The requests that were deducted. */
  count: number;
  source: 'SUB_REQUESTS' | 'EXTRA_REQUESTS';
}

export interface RequestHistoryPage {
  data: RequestHistoryEntry[];
  /**
   * Tells whether more entries follow, as the page carries no total.
   */
  hasMore: boolean;
}

export interface RequestHistoryQuery {
  /** In days. */
  period?: number;
  offset?: number;
  limit?: number;
}

/** The first page of the history. */
export const getRequestHistory = (options?: RequestInit) =>
  httpClient.getData<RequestHistoryPage>('/user/requests-count', options);

/**
 * Uses the path of `getRequestHistory`, but posts the period and the position in the body. Only
 * these three fields are passed on, even if the argument has others.
 */
const queryRequestHistory = ({ period, offset, limit }: RequestHistoryQuery) =>
  httpClient.postData<RequestHistoryPage>('/user/requests-count', { period, offset, limit });
export const useRequestHistory = () => useApiRequest(queryRequestHistory);

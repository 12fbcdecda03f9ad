// The names, limits and features of the plans, and the periods for which they are sold. The prices come from the
// service.

import type { PeriodKey, PlanKey } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import type { TextKey } from '~/foundation/format/translate';
import type { SubscriptionType } from './plans';
import { periodDiscounts } from './prices';

interface PlanLimits {
  /** Requests per month */
  requests: number;
  /** Characters of the longest message */
  contextLength: number;
  hasVoiceAssistant: boolean;
  hasPhotoRecognition: boolean;
  hasTaskSolving: boolean;
  /** The number of other accounts that can share the plan */
  connectedAccounts: number;
}

/** The name, limits and features of a plan, without its price. */
export interface PlanTableRow extends PlanLimits {
  /** The plan's name */
  label: TextKey;
}

const FEATURES = { hasVoiceAssistant: true, hasPhotoRecognition: true, hasTaskSolving: true, connectedAccounts: 0 };

/** The name, limits and features of each plan, without prices. */
export const planTable: Record<SubscriptionType, PlanTableRow> = {
  free: { ...FEATURES, label: 'common:free_low_case', requests: 450, contextLength: 2500, hasVoiceAssistant: false },
  standard: { ...FEATURES, label: 'common:standard', requests: 1000, contextLength: 20_000 },
  premium: { ...FEATURES, label: 'common:premium', requests: 2500, contextLength: 100_000 },
  zezir: { ...FEATURES, label: 'common:pro', requests: 7000, contextLength: 2_000_000 },
  business: {
    ...FEATURES,
    label: 'common:business',
    requests: 20_000,
    contextLength: 2_000_000,
    connectedAccounts: 30,
  },
};

/** The plans that users pay for, from the lowest to the highest. */
export const planOrder: readonly PlanKey[] = ['standard', 'premium', 'zezir', 'business'];

/** The plans on sale in this market, from the lowest to the highest. */
export const getSoldPlans = (): PlanKey[] =>
  planOrder.filter((plan) => !(appConfig.IS_INTERNATIONAL && plan === 'standard'));

/** Formats a limit with the Russian thousands separator, in every interface language. */
export const formatLimit = (limit: number): string => limit.toLocaleString('ru-RU');

interface PeriodRow {
  /** The period's name */
  label: TextKey;
  /** The badge beside the name */
  discount?: string;
}

/** The periods for which a plan can be bought, from the shortest to the longest. */
export const periodOrder: readonly PeriodKey[] = ['short', 'medium', 'long', 'yearly'];

/** The name of each period for which a plan can be bought, and its discount. */
export const periodTable: Record<PeriodKey, PeriodRow> = {
  short: { label: 'common:month_no_discount' },
  medium: { label: 'common:three_month_discount', discount: `${periodDiscounts.medium}%` },
  long: { label: 'common:six_month_discount', discount: `${periodDiscounts.long}%` },
  yearly: { label: 'common:one_year_discount', discount: `${periodDiscounts.yearly}%` },
};

/** A plan in the list from which the user chooses when they buy a plan or change to a lower one. */
export interface PlanButton {
  type: PlanKey;
  label: TextKey;
  requests: number;
  contextLength: number;
  isDisabled: boolean;
}

/** A period in the list from which the user chooses when they buy a plan. */
export interface PeriodButton {
  type: PeriodKey;
  /** The translated text, not a text key */
  label: string;
  discount?: string;
  isDisabled: boolean;
}

/** Returns the plan and the period that a link names, or undefined if one of them isn't sold. */
export function findChosenPlan({ tariff, period }: Record<'tariff' | 'period', string | null>) {
  const chosenPlan = getSoldPlans().find((plan) => plan === (tariff === 'pro' ? 'zezir' : tariff));
  const chosenPeriod = periodOrder.find((key) => key === period);
  return chosenPlan && chosenPeriod && { plan: chosenPlan, period: chosenPeriod };
}

// The plans and periods that a user can choose from.
import type { PlanKey } from '~/foundation/api/types';
import { translate } from '~/foundation/shell/language';
import { getPurchaseType, type PlanHolder } from './plans';
import { getSoldPlans, type PeriodButton, type PlanButton, periodOrder, periodTable, planTable } from './planTables';

const toButton = (type: PlanKey, isDisabled = false): PlanButton => {
  const { label, requests, contextLength } = planTable[type];
  return { type, label, requests, contextLength, isDisabled };
};

/**
 * Returns the plans from the lowest to the highest. For an upgrade, only the plans above the current one are enabled.
 */
export function getPlanButtons(user: PlanHolder, isGift = false): PlanButton[] {
  const plans = getSoldPlans();
  const current = user?.subscription?.type;
  const isUpgrade = current && getPurchaseType(user, isGift) === 'UPGRADE';
  const lowestOpen = isUpgrade ? plans.indexOf(current) + 1 : 0;
  return plans.map((plan, place) => toButton(plan, place < lowestOpen));
}

/**
 * Returns all plans below the one with which the subscription would renew (`nextSubscriptionType`), the highest first.
 * The user can choose one of them for the next renewal instead.
 */
export function getNextSubscriptionButtons(user: PlanHolder): PlanButton[] {
  const plans = getSoldPlans();
  const next = user?.subscription?.nextSubscriptionType;
  return plans
    .slice(0, next ? plans.indexOf(next) : -1)
    .reverse()
    .map((plan) => toButton(plan));
}

/** Returns the periods, the longest first, because its price per month is the lowest. */
export const getPeriodButtons = (): PeriodButton[] =>
  [...periodOrder].reverse().map((type) => {
    const { label, discount } = periodTable[type];
    return { type, label: translate(label), discount, isDisabled: false };
  });

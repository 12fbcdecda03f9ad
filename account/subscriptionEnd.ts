import type { UserSubscription } from '~/foundation/api/types';
import { formatMoscowDate } from '~/foundation/format/dates';
import { translate } from '~/foundation/shell/language';

const DAY_MS = 86_400_000;

/** Returns the date on which the plan ends, or a text that says that the plan has no end. */
export function subscriptionEndText({ createdAt, daysActive = 0 }: UserSubscription): string {
  const end = daysActive > 0 ? formatMoscowDate(Date.parse(createdAt) + daysActive * DAY_MS) : '';
  return end || translate('profile:no_limit');
}

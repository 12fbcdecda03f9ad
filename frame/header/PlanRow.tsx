import { Loader } from '@mantine/core';
import type { UserRecord } from '~/foundation/api/types';
import { formatRequestsLeft } from '~/foundation/format/text';
import { useLanguage } from '~/foundation/shell/language';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { getPlanDisplayName } from '~/plans/plans';
import styles from './menu.module.css';
import { planStatusLabel } from './planStatus';
import type { RequestsLeft } from './useRequestsLeft';

interface PlanRowProps {
  user: UserRecord;
  requestsLeft: RequestsLeft;
}

/**
 * Shows the user's plan, and how many requests to the AI models are left. The tooltip says when the plan ends, or when
 * the user gets new free requests.
 */
export function PlanRow({ user: { subscription }, requestsLeft }: PlanRowProps) {
  const { t, locale } = useLanguage();
  const { leftAnswersCount, extraRequestsCount, endDate, isLoading } = requestsLeft;
  const status = planStatusLabel({ hasSubscription: Boolean(subscription), endDate, t, locale });

  return (
    <div className={styles.plan}>
      <TouchTooltip label={status} disabled={!status} openDelay={500} withArrow>
        <b>{subscription ? getPlanDisplayName(subscription.type, true) || subscription.type : 'Free'}</b>
        <span className={styles.requests}>
          {isLoading ? <Loader size={12} /> : formatRequestsLeft(leftAnswersCount, extraRequestsCount)}{' '}
          {t('header:subscription_requests')}
        </span>
      </TouchTooltip>
    </div>
  );
}

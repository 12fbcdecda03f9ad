/*
 * Shows one total of the remaining requests, with the split into plan and bought requests in a
 * tooltip. Both counts come from the shared user context, and the same two go to the tooltip, its
 * accessible label and the total.
 */
import { formatRequestsLeft } from '~/foundation/format/text';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { InfoIcon } from '~/foundation/ui/icons/InfoIcon';
import { SparkleIcon } from '~/foundation/ui/icons/SparkleIcon';
import { Markup } from '~/foundation/ui/Markup';
import styles from './PlanCard.module.css';

/**
 * Shows how many requests to AI models the user has left. A tooltip lists the plan's requests and the bought requests
 * separately.
 */
export function RequestsLeft() {
  const { t } = useLanguage();
  const { user, freeRequests } = useUserContext();
  // A subscription without a count is taken as 0, not as the free allowance. Only a user without a
  // subscription gets `freeRequests`, which can still be undefined.
  const ofPlan = user?.subscription ? (user.subscription.leftAnswersCount ?? 0) : freeRequests;
  // Compares with undefined, so that a count of 0 is still shown and only an unknown one hides the
  // row.
  if (ofPlan === undefined) return null;
  const bought = user?.extraRequestsCount ?? 0;
  // The labels also serve as React keys in the tooltip, so the two texts must differ.
  const parts = [
    { label: t('profile:tariff_plan'), count: ofPlan },
    { label: t('common:menu_additional_requests'), count: bought },
  ];

  return (
    <div className={styles.row}>
      <span>
        <Markup of="profile:left_request_label" values={{ value: '' }} />
        <TouchTooltip
          bg="var(--bgSelect)"
          c="var(--textColorDefault)"
          radius={12}
          p={12}
          label={parts.map(({ label, count }) => (
            <span key={label} className={styles.part}>
              <SparkleIcon size="24px" />
              <span>
                {label}:<br />
                <b>{count.toLocaleString('ru-RU')}</b>
              </span>
            </span>
          ))}
        >
          <button
            type="button"
            className={styles.hint}
            aria-label={parts.map(({ label, count }) => `${label}: ${count}`).join(', ')}
          >
            <InfoIcon size="20px" color="var(--blueDefault)" />
          </button>
        </TouchTooltip>
      </span>
      <b data-test-id="profile_requests_left">{formatRequestsLeft(ofPlan, bought)}</b>
    </div>
  );
}

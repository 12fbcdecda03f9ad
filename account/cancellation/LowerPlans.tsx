/*
 * Draws one toggle button for each plan that `getNextSubscriptionButtons` returns for the current
 * user, with its limits for requests and message length. The component stores no choice: a click
 * reports the plan through `onChoose`, and the parent sends the new choice back as `chosenPlan`.
 */
import type { PlanKey } from '~/foundation/api/types';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { CheckboxCheckedIcon } from '~/foundation/ui/icons/CheckboxCheckedIcon';
import { CheckboxEmptyIcon } from '~/foundation/ui/icons/CheckboxEmptyIcon';
import { SparkleIcon } from '~/foundation/ui/icons/SparkleIcon';
import { Markup } from '~/foundation/ui/Markup';
import { getNextSubscriptionButtons } from '~/plans/planButtons';
import { formatLimit } from '~/plans/planTables';
import styles from './LowerPlans.module.css';

interface LowerPlansProps {
  /**
   * Undefined until the user chooses; then no button is shown as pressed.
   */
  chosenPlan: PlanKey | undefined;
  /**
   * Blocks all the plans at once, so that the choice stays as it is while the parent is busy.
   */
  isDisabled: boolean;
  /**
   * Also called for a plan that is already chosen; the parent decides what a second click means.
   */
  onChoose: (plan: PlanKey) => void;
}

/** Offers the plans that cost less than the plan with which the subscription would renew. */
export function LowerPlans({ chosenPlan, isDisabled, onChoose }: LowerPlansProps) {
  const { t } = useLanguage();
  const { user } = useUserContext();
  return (
    <div className={styles.plans}>
      {getNextSubscriptionButtons(user).map(({ type, label, requests, contextLength }) => {
        // At most one plan matches, so the buttons act like a radio group. The result drives both
        // the icon and `aria-pressed`, which tells screen readers the same thing.
        const isChosen = type === chosenPlan;
        return (
          <button
            key={type}
            type="button"
            aria-pressed={isChosen}
            disabled={isDisabled}
            onClick={() => onChoose(type)}
            data-test-id={`lower_plan_${type}`}
          >
            {isChosen ? <CheckboxCheckedIcon size="24px" /> : <CheckboxEmptyIcon size="24px" />}
            <b>{t(label)}</b>
            <span className={styles.limits}>
              <span>
                <SparkleIcon size="16px" />
                <span>
                  {t('common:requests_in_month')} <b>{formatLimit(requests)}</b>
                </span>
              </span>
              <span>
                <SparkleIcon size="16px" />
                <span>
                  {t('common:message_length')}{' '}
                  <span className={styles.amount}>
                    <Markup of="common:context_length" values={{ count: formatLimit(contextLength) }} />
                  </span>
                </span>
              </span>
            </span>
          </button>
        );
      })}
    </div>
  );
}

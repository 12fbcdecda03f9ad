/*
 * Renders a button for each entry of `getPeriodButtons`, priced for the given plan, and hands the
 * type of the clicked one to `onChoose`. It keeps no state of its own: the caller supplies the
 * plan and the busy flag, and decides what happens after the choice.
 */
import type { PeriodKey, PlanKey } from '~/foundation/api/types';
import { useLanguage } from '~/foundation/shell/language';
import { getPeriodButtons } from '~/plans/planButtons';
import { usePrice } from '~/plans/usePrice';
import styles from './PeriodStep.module.css';

interface PeriodStepProps {
  plan: PlanKey;
  isBusy: boolean;
  onChoose: (period: PeriodKey) => void;
}

/** Asks for which period the user wants to buy the chosen plan, and shows the prices. */
export function PeriodStep({ plan, isBusy, onChoose }: PeriodStepProps) {
  const { t } = useLanguage();
  // `webPrices` is only a switch here: while it is falsy, the per-month note under the buttons is
  // left out, but the buttons still appear with whatever `getPrice` returns.
  const { webPrices, getPrice } = usePrice();

  return (
    <div className={styles.step}>
      <p>{t('common:select_the_subscription_period_buttons')}</p>
      {getPeriodButtons().map(({ type, label, discount, isDisabled }) => (
        <button
          key={type}
          type="button"
          className={styles.period}
          disabled={isBusy || isDisabled}
          data-test-id={`subscription_button_${type}`}
          onClick={() => onChoose(type)}
        >
          <b>{label}</b>
          {discount && (
            <span className={styles.discount}>
              {t('common:discount')} {discount}
            </span>
          )}
          <span className={styles.price}>{getPrice(plan, type)}</span>
        </button>
      ))}
      {webPrices && <p className={styles.note}>{t('common:price_per_month')}</p>}
    </div>
  );
}

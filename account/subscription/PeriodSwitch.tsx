import type { PeriodKey } from '~/foundation/api/types';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { useLanguage } from '~/foundation/shell/language';
import { PillToggleButton } from '~/foundation/ui/controls/PillToggleButton';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { periodOrder, periodTable } from '~/plans/planTables';
import styles from './PeriodSwitch.module.css';

interface PeriodSwitchProps {
  value: PeriodKey;
  /** True while a bill or the prices are loading. */
  isBusy: boolean;
  /** Missing if the user can't choose a period, because an upgrade keeps the period of the current plan. */
  onChange?: (period: PeriodKey) => void;
}

/** The buttons of the plan table that select for which period the user buys a plan. */
export function PeriodSwitch({ value, isBusy, onChange }: PeriodSwitchProps) {
  const { t } = useLanguage();
  const choose = (period: PeriodKey) => !isBusy && onChange?.(period);
  return (
    <TouchTooltip label={t('common:description_for_subscription_period')} disabled={Boolean(onChange)}>
      <fieldset className={styles.periods}>
        {periodOrder.map((period) => (
          <PillToggleButton
            key={period}
            variant={period === value ? 'solid' : undefined}
            disabled={!onChange || isBusy}
            // In the phone app a click event comes late, so a touch sets the period. Screen readers only send clicks.
            onTouchStart={isNativePlatform() ? () => choose(period) : undefined}
            onClick={() => choose(period)}
          >
            {t(periodTable[period].label)}
          </PillToggleButton>
        ))}
      </fieldset>
    </TouchTooltip>
  );
}

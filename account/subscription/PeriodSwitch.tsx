import type { PeriodKey } from '~/foundation/api/types';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { useLanguage } from '~/foundation/shell/language';
import { PillToggleButton } from '~/foundation/ui/controls/PillToggleButton';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { periodOrder, periodTable } from '~/plans/planTables';
import styles from './PeriodSwitch.module.css';

interface PeriodSwitchProps {
  value: PeriodKey;
  /** A bill is being written for the chosen one. */
  isBusy: boolean;
  /** Missing while the period of the running plan holds. */
  onChange?: (period: PeriodKey) => void;
}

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
            // The phone application acts on the touch itself: a click would come late there. A screen reader only clicks.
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

import type { ReactNode } from 'react';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import styles from './ChoosePlanButton.module.css';
import type { PlanColumn } from './usePlanTable';

interface ChoosePlanButtonProps {
  plan: PlanColumn;
  hint?: string;
  /** The button's name for screen readers. Needed if only the button's position shows its plan. */
  name?: string;
  isBusy: boolean;
  isLoading: boolean;
  size?: 'sm' | 'md';
  onClick: () => void;
  children: ReactNode;
}

/** The button that chooses a plan in the plan table. Its tooltip tells why a plan can't be chosen. */
export function ChoosePlanButton({
  plan,
  hint,
  name,
  isBusy,
  isLoading,
  size = 'sm',
  onClick,
  children,
}: ChoosePlanButtonProps) {
  const isOff = plan.isDisabled || isBusy;
  return (
    <div className={styles.choice}>
      <TouchTooltip label={hint} disabled={!hint}>
        {/* Not `disabled`: a disabled button can't get the focus, so the tooltip wouldn't open for keyboard users. */}
        <AppButton
          variant="filled"
          fullWidth
          size={size}
          loading={isLoading}
          aria-label={name}
          aria-disabled={isOff}
          data-disabled={isOff || undefined}
          data-test-id={`choose_plan_${plan.key}`}
          onClick={() => !isOff && onClick()}
        >
          {children}
        </AppButton>
      </TouchTooltip>
    </div>
  );
}

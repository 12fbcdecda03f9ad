/*
 * Draws the share of finished steps as a bar and gives it to screen readers as a percentage.
 */
import { useLanguage } from '~/foundation/shell/language';
import styles from './OnboardingProgressBar.module.css';

export function OnboardingProgressBar({ currentStep, totalSteps }: { currentStep: number; totalSteps: number }) {
  const { t } = useLanguage();
  // Stays 0 if there are no steps, where a division would give `NaN`. Step 3 of 7 is announced as
  // 43.
  const share = totalSteps && currentStep / totalSteps;
  return (
    <div
      role="progressbar"
      aria-label={t('common:initial_setup')}
      aria-valuenow={Math.round(share * 100)}
      className={styles.track}
    >
      <div style={{ width: `${share * 100}%` }} />
    </div>
  );
}

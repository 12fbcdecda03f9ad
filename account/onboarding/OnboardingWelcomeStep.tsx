/*
 * Shows a greeting and one button. It keeps no state and saves nothing; the caller's `onClick`
 * decides what opens next.
 */
import { useLanguage } from '~/foundation/shell/language';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import styles from './OnboardingModal.module.css';

/** Greets the user before the first question. */
export function OnboardingWelcomeStep({ onClick }: { onClick: () => void }) {
  const { t } = useLanguage();
  return (
    <>
      <h2>👋 {t('common:welcome_title')}</h2>
      <p>
        {t('common:welcome_description')}
        <br />
        {t('common:welcome_question')}
      </p>
      <div className={styles.buttons}>
        <PrimaryButton onClick={onClick}>{t('common:welcome_button')} 🚀</PrimaryButton>
      </div>
    </>
  );
}

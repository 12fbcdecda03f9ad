import { useLanguage } from '~/foundation/shell/language';
import { BackArrowIcon } from '~/foundation/ui/icons/BackArrowIcon';
import styles from './AuthBackButton.module.css';

export function AuthBackButton({ onClick, isDisabled }: { onClick: () => void; isDisabled?: boolean }) {
  const { t } = useLanguage();
  return (
    <button type="button" className={styles.back} onClick={onClick} disabled={isDisabled} aria-label={t('common:back')}>
      <BackArrowIcon />
    </button>
  );
}

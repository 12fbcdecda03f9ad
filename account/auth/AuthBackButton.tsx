import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { BackArrowIcon } from '~/foundation/ui/icons/BackArrowIcon';
import styles from './AuthBackButton.module.css';

export function AuthBackButton({ onClick, isDisabled }: { onClick: () => void; isDisabled?: boolean }) {
  const { t } = useLanguage();
  return (
    <IconButton size={40} className={styles.back} onClick={onClick} disabled={isDisabled} label={t('common:back')}>
      <BackArrowIcon />
    </IconButton>
  );
}

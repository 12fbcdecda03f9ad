/*
 * Shows an icon button that calls `onClick`. Its arrow image has an empty `alt`, so the translated
 * `label` is the only text that names the button.
 */
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import styles from './AuthBackButton.module.css';

export function AuthBackButton({ onClick, isDisabled }: { onClick: () => void; isDisabled?: boolean }) {
  const { t } = useLanguage();
  return (
    <IconButton size={40} className={styles.back} onClick={onClick} disabled={isDisabled} label={t('common:back')}>
      <img src="/arrow-left.svg" alt="" width={24} height={24} />
    </IconButton>
  );
}

import { useLanguage } from '~/foundation/shell/language';
import { AppLogo } from '~/foundation/ui/icons/AppLogo';
import styles from './AuthLogo.module.css';

export function AuthLogo() {
  const { t } = useLanguage();
  return (
    <span className={styles.logo}>
      <AppLogo className={styles.mark} />
      {t('header:title_site')}
    </span>
  );
}

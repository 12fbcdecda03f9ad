import { useLanguage } from '~/foundation/shell/language';
import { AppLogo } from '~/foundation/ui/icons/AppLogo';
import styles from './AuthLogo.module.css';

/** Shows our logo and the name of the site. */
export function AuthLogo() {
  const { t } = useLanguage();
  return (
    <span className={styles.logo}>
      <AppLogo className={styles.mark} />
      {t('header:title_site')}
    </span>
  );
}

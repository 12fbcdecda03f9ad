import { useLanguage } from '~/foundation/shell/language';
import styles from './AuthLogo.module.css';

/** Shows our logo and the name of the site. */
export function AuthLogo() {
  const { t } = useLanguage();
  return (
    <span className={styles.logo}>
      <img src="/logo.svg" alt="logo" />
      {t('header:title_site')}
    </span>
  );
}

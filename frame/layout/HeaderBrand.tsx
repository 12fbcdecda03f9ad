import { useLanguage } from '~/foundation/shell/language';
import { AppLogo } from '~/foundation/ui/icons/AppLogo';
import styles from './HeaderBrand.module.css';

/** Shows the logo and the product name, as in every header, in the colour of the text around. */
export function HeaderBrand() {
  const { t } = useLanguage();
  return (
    <span className={styles.brand}>
      <AppLogo className={styles.logo} />
      <span className={styles.title}>{t('header:title_site')}</span>
    </span>
  );
}

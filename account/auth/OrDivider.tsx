import { useLanguage } from '~/foundation/shell/language';
import styles from './OrDivider.module.css';

/** The word "or" between the form and the buttons for a sign-in with another site. */
export function OrDivider() {
  const { t } = useLanguage();
  return <div className={styles.divider}>{t('common:or')}</div>;
}

import { useLanguage } from '~/foundation/shell/language';
import styles from './OrDivider.module.css';

export function OrDivider() {
  const { t } = useLanguage();
  return <div className={styles.divider}>{t('common:or')}</div>;
}

import { useNavigation } from 'react-router';
import { blockedNavigationStore } from '~/foundation/shell/address/address';
import { useLanguage } from '~/foundation/shell/language';
import styles from './RouteProgressBar.module.css';

/** A thin line over the top edge of the window while the next page is on its way. */
export function RouteProgressBar() {
  const { t } = useLanguage();
  const { state } = useNavigation();
  const isCodeAwaited = blockedNavigationStore(({ reason }) => reason === 'loading');
  if (state === 'idle' && !isCodeAwaited) return null;
  return <div className={styles.bar} role="progressbar" aria-busy="true" aria-label={t('common:loading')} />;
}

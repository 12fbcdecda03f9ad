import { useNavigation } from 'react-router';
import styles from './RouteProgressBar.module.css';

/** A thin line over the top edge of the window while the next page is on its way. */
export function RouteProgressBar() {
  const { state } = useNavigation();
  if (state === 'idle') return null;
  return <div className={styles.bar} role="progressbar" aria-busy="true" />;
}

// What a page shows before it can show itself. Pure markup and CSS: it is painted before any script runs.
import styles from './FullWindowSpinner.module.css';

export const FullWindowSpinner = ({ awaited }: { awaited?: string }) => (
  <div className={styles.window}>
    <title>Tavrin</title>
    <span className={styles.spinner} role="status" aria-label="Tavrin" />
    {awaited && <p role="status">{awaited}</p>}
  </div>
);

// The spinner that is shown until a page can be drawn. It uses only markup and CSS, so that browsers can paint it
// before any script runs.
import styles from './FullWindowSpinner.module.css';

/** Shows a spinner instead of the page, and `awaited`, a text about what the user is waiting for. */
export const FullWindowSpinner = ({ awaited }: { awaited?: string }) => (
  <div className={styles.window}>
    <title>Tavrin</title>
    <span className={styles.spinner} role="status" aria-label="Tavrin" />
    {awaited && <p role="status">{awaited}</p>}
  </div>
);

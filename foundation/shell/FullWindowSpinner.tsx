// The spinner that is shown until a page can be drawn. It uses only markup and CSS, so that browsers can paint it
// before any script runs.
import styles from './FullWindowSpinner.module.css';

/**
 * Shows a spinner instead of the page, and `awaited`, a text about what the user is waiting for. Uses a `<section>`,
 * because browser extensions often add a `<div>` to the page before React starts. React would take such a `<div>` for
 * its own, find differences, and draw the whole page again.
 */
export const FullWindowSpinner = ({ awaited }: { awaited?: string }) => (
  <section className={styles.window}>
    <title>Tavrin</title>
    <span className={styles.spinner} role="status" aria-label="Tavrin" />
    {awaited && <p role="status">{awaited}</p>}
  </section>
);

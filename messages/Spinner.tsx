import styles from './Spinner.module.css';

/** Turns while something is awaited, as large as the text around it. */
export const Spinner = () => <span className={styles.spinner} aria-hidden="true" />;

import styles from './Spinner.module.css';

/** A turning ring that means "please wait". It is as large as the text around it. */
export const Spinner = () => <span className={styles.spinner} aria-hidden="true" />;

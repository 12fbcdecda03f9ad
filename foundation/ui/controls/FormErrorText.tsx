import styles from './FormErrorText.module.css';

interface FormErrorTextProps {
  error?: { message?: string };
  /** For the field's `aria-describedby`. */
  id?: string;
}

/** Shows what is wrong with a form or one of its fields. */
export function FormErrorText({ error, id }: FormErrorTextProps) {
  if (!error) return null;
  return (
    <p id={id} className={styles.error} role="alert" data-test-id="input_form_error_message">
      {error.message}
    </p>
  );
}

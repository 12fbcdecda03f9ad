import { AppInput, type AppInputProps } from '~/foundation/ui/controls/AppInput';
import styles from './inputs.module.css';

/** The field for the code from the e-mail. */
export function CodeField(props: AppInputProps) {
  return (
    <AppInput
      className={styles.code}
      autoComplete="one-time-code"
      inputMode="numeric"
      data-test-id="sign_up_form_confirmation_code"
      {...props}
    />
  );
}

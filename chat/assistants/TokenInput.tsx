import { AppInput, type AppInputProps } from '~/foundation/ui/controls/AppInput';
import styles from './TokenInput.module.css';

/**
 * A field for a token, which is shown as dots. It isn't a password field, because browsers would fill in the user's own
 * e-mail and password. The other attributes keep spell checkers from sending the token away.
 */
export const TokenInput = (props: AppInputProps) => (
  <AppInput
    className={styles.token}
    autoComplete="off"
    autoCapitalize="none"
    autoCorrect="off"
    spellCheck={false}
    {...props}
  />
);

/*
 * Wraps `AppInput` with a key icon and a button that switches the input between hidden and
 * readable text. The button has the type "button", because inside a form it would otherwise submit
 * it. The caller's props come last, so they override the defaults set here.
 */
import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppInput, type AppInputProps } from '~/foundation/ui/controls/AppInput';
import { EyeIcon } from '~/foundation/ui/icons/EyeIcon';
import { EyeOffIcon } from '~/foundation/ui/icons/EyeOffIcon';
import { KeyIcon } from '~/foundation/ui/icons/KeyIcon';
import styles from './inputs.module.css';

/** A password that its user may look at while typing it. */
export function PasswordField(props: AppInputProps) {
  const { t } = useLanguage();
  const [isShown, setIsShown] = useState(false);
  // The icon shows the present state, not the result of a click: at first `isShown` is false,
  // which gives `EyeOffIcon`.
  const Eye = isShown ? EyeIcon : EyeOffIcon;
  return (
    <AppInput
      type={isShown ? 'text' : 'password'}
      className={styles.input}
      leftSection={<KeyIcon color="var(--inputColor)" />}
      leftSectionWidth={36}
      rightSection={
        <button
          type="button"
          className={styles.eye}
          onClick={() => setIsShown(!isShown)}
          aria-label={t('sign_up:auth_form_password_title')}
          aria-pressed={isShown}
        >
          <Eye color="var(--inputColor)" />
        </button>
      }
      rightSectionWidth={40}
      rightSectionPointerEvents="all"
      {...props}
    />
  );
}

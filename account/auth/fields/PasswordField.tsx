import { useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppInput, type AppInputProps } from '~/foundation/ui/controls/AppInput';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { EyeIcon } from '~/foundation/ui/icons/EyeIcon';
import { EyeOffIcon } from '~/foundation/ui/icons/EyeOffIcon';
import { KeyIcon } from '~/foundation/ui/icons/KeyIcon';
import styles from './inputs.module.css';

interface PasswordInputProps extends AppInputProps {
  isShown: boolean;
  /** Without `onToggleVisibility`, the input has no button that shows the password. */
  onToggleVisibility?: () => void;
}

/** A password input without its own state: `isShown` tells whether the password is readable. */
export function PasswordInput({ isShown, onToggleVisibility, ...props }: PasswordInputProps) {
  const { t } = useLanguage();
  const Eye = isShown ? EyeIcon : EyeOffIcon;
  return (
    <AppInput
      type={isShown ? 'text' : 'password'}
      className={styles.input}
      leftSection={<KeyIcon color="var(--inputColor)" />}
      leftSectionWidth={36}
      rightSection={
        onToggleVisibility && (
          <IconButton
            size={40}
            className={styles.eye}
            onClick={onToggleVisibility}
            label={t('sign_up:auth_form_password_title')}
            aria-pressed={isShown}
          >
            <Eye color="var(--inputColor)" />
          </IconButton>
        )
      }
      rightSectionWidth={40}
      rightSectionPointerEvents="all"
      {...props}
    />
  );
}

/** A password field with a button that shows the password. */
export function PasswordField(props: AppInputProps) {
  const [isShown, setIsShown] = useState(false);
  return <PasswordInput isShown={isShown} onToggleVisibility={() => setIsShown(!isShown)} {...props} />;
}

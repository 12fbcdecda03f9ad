import { type ComponentType, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppInput, type AppInputProps } from '~/foundation/ui/controls/AppInput';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { EyeIcon } from '~/foundation/ui/icons/EyeIcon';
import { EyeOffIcon } from '~/foundation/ui/icons/EyeOffIcon';
import { KeyIcon } from '~/foundation/ui/icons/KeyIcon';
import type { IconProps } from '~/foundation/ui/icons/LineIcon';
import styles from './inputs.module.css';

interface PasswordInputProps extends AppInputProps {
  isShown: boolean;
  /** Without `onToggleVisibility`, the input has no button that shows the password. */
  onToggleVisibility?: () => void;
  /** The icon of that button. */
  Eye?: ComponentType<IconProps>;
}

/** A password input without its own state: `isShown` tells whether the password is readable. */
export function PasswordInput({
  isShown,
  onToggleVisibility,
  Eye = isShown ? EyeIcon : EyeOffIcon,
  ...props
}: PasswordInputProps) {
  const { t } = useLanguage();
  return (
    <AppInput
      type={isShown ? 'text' : 'password'}
      // For a readable password. Phones would begin it with a capital, and spell checkers could send it away.
      autoCapitalize="none"
      autoCorrect="off"
      spellCheck={false}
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

/** Tells password managers to which e-mail a new password belongs. They ignore inputs of the type "hidden". */
export const EmailOfPassword = ({ email }: { email: string }) => (
  <input type="email" hidden readOnly autoComplete="username" value={email} />
);

/** The password field of the sign-in and sign-up pages. */
export function PasswordField(props: AppInputProps) {
  const [isShown, setIsShown] = useState(false);
  return (
    <PasswordInput
      isShown={isShown}
      onToggleVisibility={() => setIsShown(!isShown)}
      className={styles.input}
      leftSection={<KeyIcon color="var(--inputColor)" />}
      leftSectionWidth={36}
      {...props}
    />
  );
}

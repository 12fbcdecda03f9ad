import { PrimaryButton, type PrimaryButtonProps } from '~/foundation/ui/controls/PrimaryButton';
import styles from './AuthSubmitButton.module.css';

export interface AuthSubmitButtonProps extends PrimaryButtonProps {
  /** With `onClick`, the button doesn't submit its form. */
  onClick?: () => void;
}

/** The main button of a sign-in or sign-up step. With `onClick`, it doesn't submit the form. */
export function AuthSubmitButton({ onClick, fz = 'var(--submitText)', ...props }: AuthSubmitButtonProps) {
  return (
    <PrimaryButton
      type={onClick ? 'button' : 'submit'}
      onClick={onClick}
      classNames={{ root: styles.submit, label: styles.label }}
      mih="var(--submitHeight)"
      px={8}
      py={8}
      fz={fz}
      fw={700}
      {...props}
    />
  );
}

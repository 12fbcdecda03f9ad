import { AppInput, type AppInputProps } from '~/foundation/ui/controls/AppInput';
import { MailIcon } from '~/foundation/ui/icons/MailIcon';
import styles from './inputs.module.css';

/** An input for an e-mail address, without a label and an error message. */
export function EmailField(props: AppInputProps) {
  return (
    <AppInput
      type="email"
      className={styles.input}
      leftSection={<MailIcon color={props.disabled ? 'var(--borderGray)' : 'var(--inputColor)'} />}
      leftSectionWidth={36}
      {...props}
    />
  );
}

import { AppInput, type AppInputProps } from '~/foundation/ui/controls/AppInput';
import { MailIcon } from '~/foundation/ui/icons/MailIcon';
import styles from './inputs.module.css';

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

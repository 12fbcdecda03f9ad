import { useLanguage } from '~/foundation/shell/language';
import styles from './FieldHint.module.css';

interface FieldHintProps {
  /** The error message. If there is one, `isSuccess` and `text` are ignored. */
  message?: string;
  isSuccess?: boolean;
  text?: string;
}

/** The line below an input. It shows an error, a success message or a hint. */
export function FieldHint({ message, isSuccess, text }: FieldHintProps) {
  const { t } = useLanguage();
  if (message) return <HintLine tone="error" icon="/alert.svg" text={message} />;
  if (isSuccess)
    return <HintLine tone="success" icon="/checkmark-square.svg" text={t('validation_error:password_success')} />;
  return <HintLine text={text} />;
}

function HintLine({ tone, icon, text }: { tone?: 'error' | 'success'; icon?: string; text?: string }) {
  return (
    <span
      className={styles.hint}
      data-tone={tone}
      data-test-id={tone === 'error' ? 'input_form_error_message' : undefined}
    >
      {icon && <img src={icon} alt="" />}
      {text}
    </span>
  );
}

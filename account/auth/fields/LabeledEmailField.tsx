import { useLanguage } from '~/foundation/shell/language';
import type { AppInputProps } from '~/foundation/ui/controls/AppInput';
import { AuthField } from './AuthField';
import { EmailField } from './EmailField';
import { PlainField } from './PlainField';

/**
 * The longest placeholder that fits into the field, in characters. In one language the usual placeholder is longer, so
 * the field shows a shorter one.
 */
const MAX_PLACEHOLDER_LENGTH = 32;

interface LabeledEmailFieldProps extends AppInputProps {
  /** The error message. */
  message?: string;
  /** Shows the error message without an icon, and reserves no room for it. */
  isPlain?: boolean;
}

/** The field for the e-mail on the sign-in and sign-up pages. */
export function LabeledEmailField({ message, isPlain, ...input }: LabeledEmailFieldProps) {
  const { t } = useLanguage();
  const request = t('sign_up:auth_form_email_placeholder');
  const Field = isPlain ? PlainField : AuthField;
  const placeholder = request.length > MAX_PLACEHOLDER_LENGTH ? t('field:email') : request;
  return (
    <Field label={t('common:email')} message={message}>
      <EmailField error={!!message} placeholder={placeholder} {...input} />
    </Field>
  );
}

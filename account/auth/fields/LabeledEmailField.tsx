import { useLanguage } from '~/foundation/shell/language';
import type { AppInputProps } from '~/foundation/ui/controls/AppInput';
import { AuthField } from './AuthField';
import { EmailField } from './EmailField';

/** In letters: one language asks so politely that the field would cut it. */
const MAX_PLACEHOLDER_LENGTH = 32;

interface LabeledEmailFieldProps extends AppInputProps {
  /** What is wrong with the address. */
  message?: string;
}

/** The e-mail address on the pages of signing in and up. */
export function LabeledEmailField({ message, ...input }: LabeledEmailFieldProps) {
  const { t } = useLanguage();
  const request = t('sign_up:auth_form_email_placeholder');
  const placeholder = request.length > MAX_PLACEHOLDER_LENGTH ? t('field:email') : request;
  return (
    <AuthField label={t('common:email')} message={message}>
      <EmailField error={!!message} placeholder={placeholder} {...input} />
    </AuthField>
  );
}

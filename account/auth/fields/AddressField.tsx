import { useLanguage } from '~/foundation/shell/language';
import type { AppInputProps } from '~/foundation/ui/controls/AppInput';
import { AuthField } from './AuthField';
import { EmailField } from './EmailField';

interface AddressFieldProps extends AppInputProps {
  /** What is wrong with the address, as a key. */
  message?: string;
}

/** The e-mail address on the pages of signing in and up. */
export function AddressField({ message, ...input }: AddressFieldProps) {
  const { t } = useLanguage();
  return (
    <AuthField label={t('common:email')} message={message}>
      <EmailField error={!!message} placeholder={t('sign_up:auth_form_email_placeholder')} {...input} />
    </AuthField>
  );
}

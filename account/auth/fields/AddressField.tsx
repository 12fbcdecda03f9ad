import { useLanguage } from '~/foundation/shell/language';
import type { AppInputProps } from '~/foundation/ui/controls/AppInput';
import { useScreenBreakpoint } from '~/foundation/ui/screen';
import { AuthField } from './AuthField';
import { EmailField } from './EmailField';

/** In letters; one language says it so politely that a phone would cut it. The label above asks for the same. */
const LONGEST_ON_PHONE = 32;

interface AddressFieldProps extends AppInputProps {
  /** What is wrong with the address, as a key. */
  message?: string;
}

/** The e-mail address on the pages of signing in and up. */
export function AddressField({ message, ...input }: AddressFieldProps) {
  const { t } = useLanguage();
  const { isLessThan1280: isNarrow } = useScreenBreakpoint();
  const request = t('sign_up:auth_form_email_placeholder');
  const placeholder = isNarrow && request.length > LONGEST_ON_PHONE ? t('field:email') : request;
  return (
    <AuthField label={t('common:email')} message={message}>
      <EmailField error={!!message} placeholder={placeholder} {...input} />
    </AuthField>
  );
}

/*
 * Completes the change of e-mail that `EmailForm` has started. The typed code is normalized and
 * sent together with the address, and a failure without a clear refusal is checked against the
 * account before it counts as one. On success the user's data is loaded again and `onVerified`
 * lets the parent close the form. After a failure the form stays open, so the user can try another
 * code.
 */
import { useForm } from 'react-hook-form';
import { useVerifyEmail } from '~/account/auth/authApi';
import { normalizeCode, requiredRule } from '~/account/auth/authRules';
import { PlainField } from '~/account/auth/fields/PlainField';
import { useFocusedField } from '~/account/auth/fields/useFocusedField';
import { HttpError, isRefusal } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { pollAccountUntil } from '~/foundation/shell/pollAccountUntil';
import { refetchUser } from '~/foundation/shell/user';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { AccountForm } from './AccountForm';

/** Returns true if the response was lost, but the account shows that the e-mail was changed. */
const isChanged = async (failure: HttpError, email: string): Promise<boolean> =>
  !isRefusal(failure) && pollAccountUntil((user) => user.email?.toLowerCase() === email.toLowerCase(), 3);

interface EmailCodeFormProps {
  /**
   * The new address, not the one the account had before. It is shown, sent with the code and
   * compared with the account.
   */
  email: string;
  onVerified: () => void;
  /**
   * In `PersonalDataTab` this leads back to `EmailForm` with the address filled in, not to the
   * cards.
   */
  onBack: () => void;
}

/** Asks for the code that was sent to the user's new e-mail address. */
export function EmailCodeForm({ email, onVerified, onBack }: EmailCodeFormProps) {
  const { t } = useLanguage();
  const { mutate: verifyEmail } = useVerifyEmail();
  const { register, handleSubmit, formState } = useForm({ defaultValues: { code: '' } });
  const message = formState.errors.code?.message;

  // `isSubmitting` stays true until this callback has finished, so the button also shows its
  // loading state while `isChanged` polls the account.
  const submit = handleSubmit(async ({ code }) => {
    const answer = await verifyEmail({ email, token: normalizeCode(code) });
    // The account is polled only after a failure that isn't a refusal. A refused code therefore
    // shows its error at once, while a lost response to a correct code continues below as a
    // success.
    if (answer instanceof HttpError && !(await isChanged(answer, email))) {
      toastFailure(answer, 'common:error');
      return;
    }
    // Not awaited, so the form closes without waiting for the new user data.
    refetchUser();
    toasts.successToast(t('common:data_updated'));
    onVerified();
  });

  return (
    <AccountForm
      heading={t('profile:email_address')}
      title={t('profile:verification_code')}
      submitText={t('common:submit')}
      submitWidth={144}
      isSubmitting={formState.isSubmitting}
      onSubmit={submit}
      onBack={onBack}
    >
      <p>
        {t('profile:code_sent_email')} <strong>{email}</strong>
      </p>
      <p>{t('profile:email_not_received')}</p>
      <PlainField label={t('profile:verification_code')} message={message}>
        <AppInput
          error={!!message}
          {...useFocusedField(register('code', requiredRule()))}
          autoComplete="one-time-code"
          placeholder={t('profile:enter_digit_code')}
          data-test-id="profile_form_code"
        />
      </PlainField>
    </AccountForm>
  );
}

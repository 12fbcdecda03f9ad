import { useForm } from 'react-hook-form';
import { useVerifyEmail } from '~/account/auth/authApi';
import { AuthField } from '~/account/auth/fields/AuthField';
import { useFocusedField } from '~/account/auth/fields/useFocusedField';
import { HttpError, isRefusal } from '~/foundation/http/httpError';
import { lookFor } from '~/foundation/http/lookFor';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser, userStore } from '~/foundation/shell/user';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { AccountForm } from './AccountForm';

/** When the answer got lost, the account tells. */
async function isChanged(failure: HttpError, email: string): Promise<boolean> {
  if (isRefusal(failure)) return false;
  const look = async () => {
    await refetchUser();
    return userStore.getState().user?.email?.toLowerCase() === email.toLowerCase() || undefined;
  };
  return (await lookFor(look, { times: 3 })) ?? false;
}

interface EmailCodeFormProps {
  email: string;
  onVerified: () => void;
  onBack: () => void;
}

export function EmailCodeForm({ email, onVerified, onBack }: EmailCodeFormProps) {
  const { t } = useLanguage();
  const { mutate: verifyEmail, isLoading } = useVerifyEmail();
  const { register, handleSubmit, formState } = useForm({ defaultValues: { code: '' } });
  const message = formState.errors.code?.message;

  const submit = handleSubmit(async ({ code }) => {
    const answer = await verifyEmail({ email, token: code });
    if (answer instanceof HttpError && !(await isChanged(answer, email))) {
      toastFailure(answer, 'common:error');
      return;
    }
    refetchUser();
    toasts.successToast(t('common:data_updated'));
    onVerified();
  });

  return (
    <AccountForm
      heading={t('profile:email_address')}
      title={t('profile:verification_code')}
      submitText={t('common:submit')}
      isSubmitting={isLoading}
      onSubmit={submit}
      onBack={onBack}
    >
      <p>
        {t('profile:code_sent_email')} <strong>{email}</strong>
      </p>
      <p>{t('profile:email_not_received')}</p>
      <AuthField label={t('profile:verification_code')} message={message}>
        <AppInput
          error={!!message}
          {...useFocusedField(register('code', { required: 'validation_error:required' }))}
          autoComplete="one-time-code"
          placeholder={t('profile:enter_digit_code')}
          data-test-id="profile_form_code"
        />
      </AuthField>
    </AccountForm>
  );
}

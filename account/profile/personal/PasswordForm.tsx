/*
 * Lets a signed-in user set a new password without asking for the old one. The field is validated
 * while the user types, and a valid password is sent, a second time if the first response was
 * lost. Success shows a toast and calls `onUpdated`, with which `PersonalDataTab` returns to its
 * cards and opens a confirmation. An error leaves the form open with the typed password.
 */
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { useUpdatePassword } from '~/account/auth/authApi';
import { passwordRules } from '~/account/auth/authRules';
import { EmailOfPassword, PasswordInput } from '~/account/auth/fields/PasswordField';
import { PlainField } from '~/account/auth/fields/PlainField';
import { useFocusedField } from '~/account/auth/fields/useFocusedField';
import { HttpError, isRefusal } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { KeyIcon } from '~/foundation/ui/icons/KeyIcon';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { AccountForm } from './AccountForm';

interface PasswordFormProps {
  /**
   * Called only after the service has accepted the password. Leaving the form without a change
   * goes through `onBack`.
   */
  onUpdated: () => void;
  onBack: () => void;
}

/** Asks a signed-in user for a new password, and saves it. */
export function PasswordForm({ onUpdated, onBack }: PasswordFormProps) {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const { mutate: updatePassword, isLoading } = useUpdatePassword();
  // `onChange` makes the length message appear and disappear during typing. By default,
  // react-hook-form would wait for the first submit.
  const { register, handleSubmit, formState } = useForm({ mode: 'onChange', defaultValues: { password: '' } });
  // Lives here and not in the field, because `PasswordInput` gets both the state and the toggle as
  // props. It starts hidden each time the form is opened.
  const [isShown, setIsShown] = useState(false);
  const message = formState.errors.password?.message;

  const submit = handleSubmit(async ({ password }) => {
    // Reassigned by the retry, so the code after it judges only the latest answer. For example, a
    // lost response followed by a success ends as a success, and a refusal is not sent again.
    let answer = await updatePassword(password);
    // If the response was lost, the new password may already be set. Setting it a second time does no harm.
    if (answer instanceof HttpError && !isRefusal(answer)) answer = await updatePassword(password);
    // Reached by a refusal of either request, or if the second response was lost too. There is no
    // third attempt.
    if (answer instanceof HttpError) {
      toastFailure(answer, 'common:error');
      return;
    }
    toasts.successToast(t('common:data_updated'));
    // Runs last, because the parent removes this form in response.
    onUpdated();
  });

  return (
    <AccountForm
      heading={t('header:menu_item_profile')}
      title={t('profile:change_password_title')}
      submitText={t('profile:save')}
      submitWidth={124}
      isSubmitting={isLoading}
      onSubmit={submit}
      onBack={onBack}
    >
      <p>{t('profile:create_new_secure_password')}</p>
      <EmailOfPassword email={user?.email ?? ''} />
      <PlainField label={t('profile:new_password')} message={message}>
        <PasswordInput
          isShown={isShown}
          onToggleVisibility={() => setIsShown(!isShown)}
          leftSection={<KeyIcon size="20px" color="var(--inputColor)" />}
          error={!!message}
          {...useFocusedField(register('password', passwordRules('validation_error:password_length_more')))}
          autoComplete="new-password"
          placeholder={t('profile:enter_password')}
          data-test-id="profile_form_password"
        />
      </PlainField>
    </AccountForm>
  );
}

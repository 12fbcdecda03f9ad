/*
 * Takes the first step of changing the e-mail: it checks the typed address, sends it to the
 * service and passes it to `onSent` once the request has succeeded. `PersonalDataTab` then keeps
 * the address and shows `EmailCodeForm` in place of this form. After a failure the form stays open
 * with the typed address, and an error is shown.
 */
import { useForm } from 'react-hook-form';
import { useChangeEmail } from '~/account/auth/authApi';
import { emailRules } from '~/account/auth/authRules';
import { PlainField } from '~/account/auth/fields/PlainField';
import { useFocusedField } from '~/account/auth/fields/useFocusedField';
import { appConfig } from '~/foundation/config/appConfig';
import { HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { MailIcon } from '~/foundation/ui/icons/MailIcon';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { AccountForm } from './AccountForm';
import { createRandomPassword } from './createRandomPassword';

/**
 * The parent owns the address between the two steps, because this form is unmounted as soon as the
 * step changes.
 */
interface EmailFormProps {
  /** The address that the user has entered before, if they have come back to correct it. */
  email: string;
  /** Runs when the service has sent a code to the new address. */
  onSent: (email: string) => void;
  /**
   * `AccountForm` calls this for its back arrow, its Cancel button and the browser's Back button
   * alike.
   */
  onBack: () => void;
}

/** Asks for the user's new e-mail address, and has a code sent to it. */
export function EmailForm({ email, onSent, onBack }: EmailFormProps) {
  const { t } = useLanguage();
  const { mutate: changeEmail, isLoading } = useChangeEmail();
  // The form takes `email` as its initial value when it mounts. A user who returns from the code
  // form finds the mistyped address here, while one who starts from the cards finds an empty
  // field, because `changeEmail` clears the address first.
  const { register, handleSubmit, formState } = useForm({ defaultValues: { email } });
  const message = formState.errors.email?.message;

  // This `email` is the submitted value and hides the prop of the same name, which still holds the
  // earlier address. The callback runs only if `emailRules` accept the field.
  const submit = handleSubmit(async ({ email }) => {
    const answer = await changeEmail({
      email,
      password: createRandomPassword(),
      isAdvertisingAccepted: true,
      mainSiteUrl: appConfig.API_BASE_URL,
    });
    // `changeEmail` returns an `HttpError` as its result, so the failure has to be tested here
    // before the next step opens.
    if (answer instanceof HttpError) toastFailure(answer);
    else onSent(email);
  });

  return (
    <AccountForm
      heading={t('profile:email_title')}
      title={t('profile:change_email_title')}
      submitText={t('profile:save')}
      submitWidth={124}
      isSubmitting={isLoading}
      onSubmit={submit}
      onBack={onBack}
    >
      <p>{t('profile:enter_new_email_info', { value: 'email' })}</p>
      <PlainField label={t('common:email')} message={message}>
        <AppInput
          type="email"
          leftSection={<MailIcon size="20px" color="var(--inputColor)" />}
          error={!!message}
          {...useFocusedField(register('email', emailRules()))}
          autoComplete="email"
          placeholder={t('field:email')}
          data-test-id="profile_form_email"
        />
      </PlainField>
    </AccountForm>
  );
}

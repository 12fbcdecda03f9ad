/*
 * Asks for the e-mail address to which the password reset goes, as one step of a larger sign-in
 * form. The form state belongs to the caller, so this step registers its `email` field there and
 * keeps no state of its own. The submit button has no `onClick`, so pressing it submits the form
 * of `AuthStep`, which calls `onSubmit`.
 */
import type { FormEventHandler } from 'react';
import type { UseFormReturn } from 'react-hook-form';
import { useLanguage } from '~/foundation/shell/language';
import { AddressField } from './AddressField';
import { AuthStep } from './AuthStep';
import { AuthSubmitButton } from './AuthSubmitButton';
import { emailRules } from './authRules';
import type { SignInValues } from './types';
import { useFocusedField } from './useFocusedField';

interface ForgotPasswordStepProps {
  form: UseFormReturn<SignInValues>;
  isSending: boolean;
  onSubmit: FormEventHandler;
  onBack: () => void;
}

export function ForgotPasswordStep({ form, isSending, onSubmit, onBack }: ForgotPasswordStepProps) {
  const { t } = useLanguage();
  // While this error exists, it shows below the field and also disables the submit button.
  const error = form.formState.errors.email;
  const emailField = useFocusedField(form.register('email', emailRules));

  return (
    <AuthStep
      title={t('sign_in:step2_title')}
      description={t('sign_in:step2_description')}
      onBack={onBack}
      onSubmit={onSubmit}
    >
      <AddressField
        message={error?.message}
        {...emailField}
        autoComplete="email"
        data-test-id="sign_in_form_forgot_password_email_field"
      />
      <AuthSubmitButton isDisabled={!!error} loading={isSending} dataTestId="sign_in_form_forgot_password_button_ok">
        {t('common:send')}
      </AuthSubmitButton>
    </AuthStep>
  );
}

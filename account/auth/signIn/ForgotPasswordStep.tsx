/*
 * Renders the form that requests an e-mail for a new password. The form object and both handlers
 * come from `SignInForm`, so an address typed on the sign-in step is already filled in here. The
 * parent sends the request and reports its progress back through `isSending`.
 */
import type { FormEventHandler } from 'react';
import type { UseFormReturn } from 'react-hook-form';
import { useLanguage } from '~/foundation/shell/language';
import { AuthStep } from '../AuthStep';
import { AuthSubmitButton } from '../AuthSubmitButton';
import { emailRules } from '../authRules';
import { LabeledEmailField } from '../fields/LabeledEmailField';
import { useFocusedField } from '../fields/useFocusedField';
import type { SignInValues } from '../types';

interface ForgotPasswordStepProps {
  form: UseFormReturn<SignInValues>;
  isSending: boolean;
  onSubmit: FormEventHandler;
  onBack: () => void;
}

/** Lets a user who has forgotten their password request an e-mail for setting a new one. */
export function ForgotPasswordStep({ form, isSending, onSubmit, onBack }: ForgotPasswordStepProps) {
  const { t } = useLanguage();
  // An error shows its message and also blocks the button. After a refused submit, react-hook-form
  // by default checks the field again on each change, so a corrected address unblocks the button.
  const error = form.formState.errors.email;
  const emailField = useFocusedField(form.register('email', emailRules()));

  return (
    <AuthStep
      title={t('sign_in:step2_title')}
      description={t('sign_in:step2_description')}
      onBack={onBack}
      onSubmit={onSubmit}
    >
      <LabeledEmailField
        isPlain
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

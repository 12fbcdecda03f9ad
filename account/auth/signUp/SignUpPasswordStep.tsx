/*
 * Renders the step between the address and the code. The address is shown in a locked field and
 * only the password can be typed, both from the `form` that the parent shares with the e-mail
 * step. Submitting hands the account to the parent, which requests the code and moves on once that
 * succeeds.
 */
import type { FormEventHandler } from 'react';
import { type UseFormReturn, useWatch } from 'react-hook-form';
import { useLanguage } from '~/foundation/shell/language';
import { AuthStep } from '../AuthStep';
import { AuthSubmitButton } from '../AuthSubmitButton';
import { hasAllowedPasswordLength, passwordRules } from '../authRules';
import { AuthField } from '../fields/AuthField';
import { EmailField } from '../fields/EmailField';
import { PasswordField } from '../fields/PasswordField';
import { useFocusedField } from '../fields/useFocusedField';
import type { NewAccount } from '../types';
import { PrivacyConsent } from './PrivacyConsent';

interface SignUpPasswordStepProps {
  form: UseFormReturn<NewAccount>;
  /**
   * Puts the button into its loading state. "Back" still works meanwhile, and the e-mail step then
   * locks its own fields.
   */
  isRequestingCode: boolean;
  onSubmit: FormEventHandler;
  /**
   * Left out to hide the "Back" button.
   */
  onBack?: () => void;
}

/** The step of the sign-up page that asks for a new password. */
export function SignUpPasswordStep({ form, isRequestingCode, onSubmit, onBack }: SignUpPasswordStepProps) {
  const { t } = useLanguage();
  // Watching the password renders the step again on each change, so that `isSuccess` follows the
  // typing and doesn't wait for a validation.
  const [email, password] = useWatch({ control: form.control, name: ['email', 'password'] });
  // Set by the validation, unlike `isSuccess`, which is worked out from the current password on
  // each render.
  const error = form.formState.errors.password;
  const passwordField = useFocusedField(
    form.register('password', passwordRules('validation_error:password_length_more_new')),
  );

  return (
    <AuthStep
      title={t('sign_up:enter_your_password')}
      description={t('sign_up:auth_form_description')}
      onBack={onBack}
      onSubmit={onSubmit}
    >
      <AuthField label={t('common:email')}>
        {/* Only shows the e-mail to the user and to password managers. The user entered it in the step before. */}
        <EmailField value={email} readOnly disabled autoComplete="username" data-test-id="sign_up_form_email" />
      </AuthField>
      <AuthField
        message={error?.message}
        isSuccess={hasAllowedPasswordLength(password)}
        hint={t('sign_up:auth_form_password_description')}
      >
        <PasswordField
          error={!!error}
          {...passwordField}
          autoComplete="new-password"
          aria-label={t('field:password')}
          placeholder={t('sign_up:auth_form_password_placeholder')}
          data-test-id="sign_up_form_password"
        />
      </AuthField>
      <AuthSubmitButton loading={isRequestingCode} dataTestId="sign_up_form_submit">
        {t('sign_up:submit')}
      </AuthSubmitButton>
      <PrivacyConsent />
    </AuthStep>
  );
}

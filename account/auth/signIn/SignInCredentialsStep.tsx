/*
 * Draws the first step of signing in and registers its two fields with the form that `SignInForm`
 * owns. The rules registered here decide whether a submit gets through: the parent wraps its
 * handler in `handleSubmit`, which calls it only with valid values. The parent also sends the
 * request and changes the step, so this component keeps no state of its own. It does choose which
 * field gets the focus, depending on whether a link has already supplied the address.
 */
import type { FormEventHandler } from 'react';
import { type UseFormReturn, useWatch } from 'react-hook-form';
import { Link } from 'react-router';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { useLanguage } from '~/foundation/shell/language';
import { AuthStep } from '../AuthStep';
import { AuthSubmitButton } from '../AuthSubmitButton';
import { buildAuthLink } from '../authLinks';
import { emailRules, passwordRules } from '../authRules';
import { AuthField } from '../fields/AuthField';
import { LabeledEmailField } from '../fields/LabeledEmailField';
import { PasswordField } from '../fields/PasswordField';
import { useFocusedField } from '../fields/useFocusedField';
import links from '../links.module.css';
import { OrDivider } from '../OrDivider';
import { SocialSignIn } from '../social/SocialSignIn';
import type { SignInValues } from '../types';

interface SignInCredentialsStepProps {
  form: UseFormReturn<SignInValues>;
  /** The e-mail came with the link that led here, so the password field gets the focus. */
  isEmailPrefilled: boolean;
  isSigningIn: boolean;
  onSubmit: FormEventHandler;
  /**
   * Runs on a plain click, without validation, so an empty or invalid form can't keep a user from
   * the step for a forgotten password.
   */
  onForgotPassword: () => void;
}

/** The step of the sign-in page that asks for the e-mail address and the password. */
export function SignInCredentialsStep(props: SignInCredentialsStepProps) {
  const { form, isEmailPrefilled, isSigningIn, onSubmit, onForgotPassword } = props;
  const { t } = useLanguage();
  const { utmQuery } = useUtmParams();
  // `useWatch` renders this step again on each change of the address, so the sign-up link below is
  // built from the latest text, even if it isn't a valid address yet. A single `getValues` call
  // would not cause that render.
  const email = useWatch({ control: form.control, name: 'email' });
  // react-hook-form tracks only the parts of `formState` that are read during rendering, so this
  // read is what makes new error messages appear.
  const { errors } = form.formState;
  const emailField = form.register('email', emailRules());
  // The key names the message for a password that is too short, such as the seven characters of
  // `1234567`.
  const passwordField = form.register('password', passwordRules('validation_error:password_length_more'));
  const focusedField = useFocusedField(isEmailPrefilled ? passwordField : emailField, isEmailPrefilled);

  return (
    <AuthStep
      title={t('sign_in:sign_in_title')}
      description={t('sign_in:sign_in_description')}
      isDescriptionWideOnly
      onSubmit={onSubmit}
    >
      <LabeledEmailField
        message={errors.email?.message}
        {...(isEmailPrefilled ? emailField : focusedField)}
        autoComplete="username"
        data-test-id="sign_in_form_email"
      />
      <AuthField
        label={t('field:password')}
        message={errors.password?.message}
        hint={t('sign_up:auth_form_password_description')}
      >
        <PasswordField
          error={!!errors.password}
          {...(isEmailPrefilled ? focusedField : passwordField)}
          autoComplete="current-password"
          placeholder={t('sign_up:auth_form_password_placeholder')}
          data-test-id="sign_in_form_password"
        />
      </AuthField>
      <button
        type="button"
        className={links.forgotPassword}
        onClick={onForgotPassword}
        data-test-id="sign_in_form_link_forgot_password"
      >
        {t('common:forgot_password')}
      </button>
      <AuthSubmitButton loading={isSigningIn} dataTestId="sign_in_form_submit">
        {t('sign_in:submit')}
      </AuthSubmitButton>
      <OrDivider />
      <SocialSignIn />
      <p className={links.row} dir="auto">
        {t('sign_in:no_account')}
        <Link
          className={links.link}
          to={buildAuthLink('/auth/sign-up', email, utmQuery)}
          data-test-id="sign_in_form_link_sign_in"
        >
          {t('common:registration')}
        </Link>
      </p>
    </AuthStep>
  );
}

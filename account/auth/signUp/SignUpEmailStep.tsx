/*
 * Renders the first step of the sign-up page: the address, the consent to advertising and the
 * submit button, with the social sign-in and a link to the sign-in below them. The values live in
 * the parent's `form`, which the password step shares, so they outlast this step. Submitting it
 * only leads to the password step.
 */
import { Checkbox } from '@mantine/core';
import type { FormEventHandler } from 'react';
import { type UseFormReturn, useWatch } from 'react-hook-form';
import { Link } from 'react-router';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { useLanguage } from '~/foundation/shell/language';
import { AuthStep } from '../AuthStep';
import { AuthSubmitButton } from '../AuthSubmitButton';
import { buildAuthLink } from '../authLinks';
import { emailRules } from '../authRules';
import { LabeledEmailField } from '../fields/LabeledEmailField';
import { useFocusedField } from '../fields/useFocusedField';
import links from '../links.module.css';
import { OrDivider } from '../OrDivider';
import { SocialSignIn } from '../social/SocialSignIn';
import type { NewAccount } from '../types';
import { PrivacyConsent } from './PrivacyConsent';

interface SignUpEmailStepProps {
  form: UseFormReturn<NewAccount>;
  /**
   * The user has gone back while the code is being requested. The service has got the address and the consent to
   * advertising already, so neither can change.
   */
  isRequestingCode: boolean;
  /**
   * Gets `submitEmail` of `useSignUpStep`, which checks the fields and opens the next step.
   * Nothing is sent to the service yet.
   */
  onSubmit: FormEventHandler;
}

/** The step of the sign-up page that asks for the e-mail address. */
export function SignUpEmailStep({ form, isRequestingCode, onSubmit }: SignUpEmailStepProps) {
  const { t } = useLanguage();
  // The campaign parameters go into the link to the sign-in, so they aren't lost when a visitor
  // turns out to have an account.
  const { utmQuery } = useUtmParams();
  // Subscribes to the field, so that the step renders again while the user types and the link to
  // the sign-in carries the current address. `form.getValues` would read the value without causing
  // a render.
  const email = useWatch({ control: form.control, name: 'email' });
  const error = form.formState.errors.email;
  const emailField = useFocusedField(form.register('email', emailRules()));

  return (
    <AuthStep
      title={t('common:registration')}
      description={t('sign_up:auth_form_description')}
      isDescriptionWideOnly
      isLogoLink={false}
      onSubmit={onSubmit}
    >
      <LabeledEmailField
        message={error?.message}
        {...emailField}
        readOnly={isRequestingCode}
        autoComplete="email"
        data-test-id="sign_up_form_email"
      />
      <Checkbox
        {...form.register('isAdvertisingAccepted')}
        disabled={isRequestingCode}
        classNames={{ label: links.advertising }}
        label={t('sign_up:advertising_checkbox')}
        data-test-id="sign_up_form_is_advertising_accepted_checkbox"
      />
      <AuthSubmitButton loading={isRequestingCode} dataTestId="sign_up_form_submit">
        {t('sign_up:submit')}
      </AuthSubmitButton>
      <OrDivider />
      <SocialSignIn />
      <p className={links.row} dir="auto">
        {t('sign_up:you_have_account')}
        <Link
          className={links.link}
          to={buildAuthLink('/auth/sign-in', email, utmQuery)}
          data-test-id="sign_in_form_link_sign_in"
        >
          {t('sign_in:submit')}
        </Link>
      </p>
      <PrivacyConsent />
    </AuthStep>
  );
}

/*
 * Draws the first form of the sign-up dialog, with one text field and two checkboxes registered on
 * a form that the caller owns. `ModalStep` supplies the form element and passes the submit on to
 * `onSubmit`. The step also offers social sign-in and a link to the sign-in page, for which it
 * follows the address as the user types. Since the values live in the caller's form, this step
 * holds no copy of them.
 */
import { Checkbox } from '@mantine/core';
import type { FormEventHandler } from 'react';
import { type UseFormReturn, useWatch } from 'react-hook-form';
import { Link } from 'react-router';
import { appConfig } from '~/foundation/config/appConfig';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { useLanguage } from '~/foundation/shell/language';
import { AppInput } from '~/foundation/ui/controls/AppInput';
import { buildAuthLink } from '../authLinks';
import { emailRules } from '../authRules';
import { PlainField } from '../fields/PlainField';
import { useFocusedField } from '../fields/useFocusedField';
import { OrDivider } from '../OrDivider';
import { SocialSignIn } from '../social/SocialSignIn';
import type { SignUpValues } from '../types';
import { ModalStep } from './ModalStep';
import styles from './ModalStep.module.css';
import { ModalSubmitButton } from './ModalSubmitButton';

/** The step of the sign-up dialog that asks for the e-mail address and the consents. */
export function ModalEmailStep({ form, onSubmit }: { form: UseFormReturn<SignUpValues>; onSubmit: FormEventHandler }) {
  const { t } = useLanguage();
  const { utmQuery } = useUtmParams();
  // Subscribes to the field, so the link to the sign-in page is built again on each change and
  // gets the address as typed so far, valid or not.
  const email = useWatch({ control: form.control, name: 'email' });
  // The two checkboxes differ: consent to advertising is optional, while the policy must be
  // accepted before the submit gets through. The policy's rule is a bare `true` without a message,
  // so its error shows only as the state of the checkbox, not as text.
  const { errors } = form.formState;
  // The focus goes to the address when the step appears. No trigger is passed, so later renders
  // don't pull the focus back from the checkboxes.
  const emailField = useFocusedField(form.register('email', emailRules()));

  return (
    <ModalStep title={t('common:registration')} onSubmit={onSubmit}>
      <PlainField message={errors.email?.message}>
        <AppInput
          type="email"
          error={!!errors.email}
          {...emailField}
          autoComplete="email"
          aria-label={t('field:email')}
          placeholder={t('field:email')}
          data-test-id="sign_up_form_email"
        />
      </PlainField>
      <Checkbox
        {...form.register('isAdvertisingAccepted')}
        label={t('sign_up:advertising_checkbox')}
        data-test-id="sign_up_form_is_advertising_accepted_checkbox"
      />
      <Checkbox
        {...form.register('isPolicyAccepted', { required: true })}
        error={!!errors.isPolicyAccepted}
        aria-invalid={!!errors.isPolicyAccepted}
        label={
          <a className={styles.policy} href={appConfig.PRIVACY_POLICY_URL} target="_blank" rel="noopener">
            {t('sign_up:accept_privacy_policy')}
          </a>
        }
        data-test-id="sign_up_form_checkbox_is_policy_accepted"
      />
      <Link
        className={styles.signIn}
        to={buildAuthLink('/auth/sign-in', email, utmQuery)}
        data-test-id="sign_in_form_link_sign_in"
      >
        {t('common:enter_account')}
      </Link>
      <ModalSubmitButton dataTestId="sign_up_form_submit">{t('sign_up:submit')}</ModalSubmitButton>
      <OrDivider />
      <SocialSignIn />
    </ModalStep>
  );
}

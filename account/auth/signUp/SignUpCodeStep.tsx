/*
 * Renders the form for the code from the e-mail and holds no state of its own. The typed code and
 * its error come from `form`, while `registration` tells whether the code is locked, being
 * confirmed or waiting for the countdown. `useConfirmCodeButton` turns the same `registration`
 * into the button, which submits the form or, while the code is locked, calls `onNewCode`.
 */
import type { FormEventHandler } from 'react';
import type { UseFormReturn } from 'react-hook-form';
import { useLanguage } from '~/foundation/shell/language';
import { AuthStep } from '../AuthStep';
import { AuthSubmitButton } from '../AuthSubmitButton';
import { requiredRule } from '../authRules';
import { AuthField } from '../fields/AuthField';
import { CodeField } from '../fields/CodeField';
import inputs from '../fields/inputs.module.css';
import { useFocusedField } from '../fields/useFocusedField';
import type { CodeValues } from '../types';
import { useConfirmCodeButton } from './useConfirmCodeButton';
import type { Registration } from './useRegistration';

interface SignUpCodeStepProps {
  form: UseFormReturn<CodeValues>;
  email: string;
  registration: Registration;
  onSubmit: FormEventHandler;
  onNewCode: () => void;
  /**
   * Undefined when the form was given `onRegister`, and the step then has no "Back" button.
   */
  onBack?: () => void;
}

/** The step of the sign-up page that asks for the code from the e-mail. */
export function SignUpCodeStep({ form, email, registration, onSubmit, onNewCode, onBack }: SignUpCodeStepProps) {
  const { t } = useLanguage();
  // A running confirmation or countdown also disables "Back", so the user can't leave the step in
  // the middle of either.
  const { isCodeLocked, isConfirmingCode, countdown } = registration;
  const error = form.formState.errors.code;
  const confirmButton = useConfirmCodeButton(registration, onNewCode);
  // These props are spread into `CodeField` before `disabled`, so the lock has the last word on
  // whether the user can type.
  const codeField = useFocusedField(form.register('code', requiredRule()), isCodeLocked);

  return (
    <AuthStep
      title={t('sign_up:auth_form_step2_title')}
      description={
        <>
          {t('sign_up:auth_form_step2_description')}
          <br />
          <b className={inputs.address}>{email}</b>
          <br />
          {t('sign_up:auth_form_step2_description_attention')}
        </>
      }
      onBack={onBack}
      isBackDisabled={isConfirmingCode || countdown.isWaiting}
      onSubmit={onSubmit}
    >
      <AuthField label={t('sign_up:code')} message={error?.message}>
        <CodeField
          className={inputs.code}
          error={!!error}
          {...codeField}
          disabled={isCodeLocked}
          placeholder={t('validation_error:confirmation_code')}
        />
      </AuthField>
      <AuthSubmitButton fz={countdown.isWaiting ? 18 : undefined} {...confirmButton} />
    </AuthStep>
  );
}

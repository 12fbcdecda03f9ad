/*
 * Connects the code form with the shared registration state inside the frame of the sign-up
 * dialog. The registration decides whether the field is open, whether the user may go back, and
 * what the button does. The step keeps no state itself: it passes submits, requests for a new code
 * and the way back to the handlers it receives.
 */
import type { FormEventHandler } from 'react';
import type { UseFormReturn } from 'react-hook-form';
import { useLanguage } from '~/foundation/shell/language';
import { requiredRule } from '../authRules';
import { CodeField } from '../fields/CodeField';
import { PlainField } from '../fields/PlainField';
import { useFocusedField } from '../fields/useFocusedField';
import type { CodeValues } from '../types';
import { ModalStep } from './ModalStep';
import { ModalSubmitButton } from './ModalSubmitButton';
import { useConfirmCodeButton } from './useConfirmCodeButton';
import type { Registration } from './useRegistration';

interface ModalCodeStepProps {
  form: UseFormReturn<CodeValues>;
  registration: Registration;
  onSubmit: FormEventHandler;
  onNewCode: () => void;
  onBack: () => void;
}

/** The step of the sign-up dialog that asks for the code from the e-mail. */
export function ModalCodeStep({ form, registration, onSubmit, onNewCode, onBack }: ModalCodeStepProps) {
  const { t } = useLanguage();
  // A locked code disables the field. The way back is closed while a code is being confirmed and
  // while the countdown runs.
  const { isCodeLocked, isConfirmingCode, countdown } = registration;
  const error = form.formState.errors.code;
  const confirmButton = useConfirmCodeButton(registration, onNewCode);
  // A disabled input can't hold the focus. With the lock as the trigger, the field asks for the
  // focus again when a new code unlocks it, so the user can type at once.
  const codeField = useFocusedField(form.register('code', requiredRule()), isCodeLocked);

  return (
    <ModalStep
      title={<span data-test-id="sign_up_form_code">{t('sign_up:code')}</span>}
      description={t('sign_up:code_description')}
      onBack={onBack}
      isBackDisabled={isConfirmingCode || countdown.isWaiting}
      onSubmit={onSubmit}
    >
      <PlainField message={error?.message}>
        <CodeField
          error={!!error}
          {...codeField}
          disabled={isCodeLocked}
          aria-label={t('sign_up:code')}
          placeholder="123456"
        />
      </PlainField>
      <ModalSubmitButton {...confirmButton} />
    </ModalStep>
  );
}

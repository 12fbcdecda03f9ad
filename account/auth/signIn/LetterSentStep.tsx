import type { FormEventHandler } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AuthStep } from '../AuthStep';
import { AuthSubmitButton } from '../AuthSubmitButton';

interface LetterSentStepProps {
  email: string;
  isSending: boolean;
  /** The time until the user can request the e-mail again. */
  secondsLeft: number;
  onSubmit: FormEventHandler;
  onBack: () => void;
}

/** Tells a user who has forgotten their password that the e-mail was sent, and lets them request it again. */
export function LetterSentStep({ email, isSending, secondsLeft, onSubmit, onBack }: LetterSentStepProps) {
  const { t } = useLanguage();
  return (
    <AuthStep
      title={t('sign_in:step3_title')}
      description={t('sign_in:step3_description', { email })}
      onBack={onBack}
      onSubmit={onSubmit}
    >
      <AuthSubmitButton
        fz={secondsLeft > 0 ? 'var(--countdownText)' : undefined}
        isDisabled={secondsLeft > 0}
        loading={isSending}
        dataTestId="sign_in_form_forgot_password_button_ok"
      >
        {secondsLeft > 0
          ? t('sign_up:get_new_code_left_sec', { seconds: secondsLeft })
          : t('sign_in:send_message_again')}
      </AuthSubmitButton>
    </AuthStep>
  );
}

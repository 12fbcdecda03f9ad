/*
 * Chooses between two buttons by the state of the registration. While codes are accepted, the
 * button has no click handler and leaves the work to the form around it. Once the code is locked,
 * it calls `onNewCode`, and stays disabled with the remaining seconds as its text while the
 * countdown runs.
 */
import type { ComponentType } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AuthSubmitButton, type AuthSubmitButtonProps } from '../AuthSubmitButton';
import type { Registration } from './useRegistration';

interface ConfirmCodeButtonProps {
  registration: Registration;
  onNewCode: () => void;
  /**
   * Lets a caller supply another look; the component must accept the same props as
   * `AuthSubmitButton`.
   */
  Button?: ComponentType<AuthSubmitButtonProps>;
}

/**
 * Submits the code. After too many wrong codes, the button requests a new code instead, once the countdown has ended.
 */
export function ConfirmCodeButton({ registration, onNewCode, Button = AuthSubmitButton }: ConfirmCodeButtonProps) {
  const { t } = useLanguage();
  const { isCodeLocked, isConfirmingCode, isRequestingCode, countdown } = registration;
  if (!isCodeLocked) {
    return (
      <Button loading={isConfirmingCode} dataTestId="sign_up_form_submit_code">
        {t('common:submit')}
      </Button>
    );
  }
  // This branch tracks `isRequestingCode`, not `isConfirmingCode`, because a locked code can't be
  // submitted and the only request left is the one for a new code.
  return (
    <Button
      fz={countdown.isWaiting ? 18 : undefined}
      onClick={onNewCode}
      isDisabled={countdown.isWaiting}
      loading={isRequestingCode}
    >
      {countdown.isWaiting
        ? t('sign_up:get_new_code_left_sec', { seconds: countdown.secondsLeft })
        : t('sign_up:get_new_code')}
    </Button>
  );
}

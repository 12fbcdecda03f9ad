import { useLanguage } from '~/foundation/shell/language';
import type { AuthSubmitButtonProps } from '../AuthSubmitButton';
import type { Registration } from './useRegistration';

/**
 * Returns the props of the button that submits the code. After too many wrong codes, the button requests a new code
 * instead, once the countdown has ended.
 */
export function useConfirmCodeButton(registration: Registration, onNewCode: () => void): AuthSubmitButtonProps {
  const { t } = useLanguage();
  const { isCodeLocked, isConfirmingCode, isRequestingCode, countdown } = registration;
  if (!isCodeLocked) {
    return { loading: isConfirmingCode, dataTestId: 'sign_up_form_submit_code', children: t('common:submit') };
  }
  return {
    onClick: onNewCode,
    isDisabled: countdown.isWaiting,
    loading: isRequestingCode,
    children: countdown.isWaiting
      ? t('sign_up:get_new_code_left_sec', { seconds: countdown.secondsLeft })
      : t('sign_up:get_new_code'),
  };
}

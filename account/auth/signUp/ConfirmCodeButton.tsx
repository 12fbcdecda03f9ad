import { useLanguage } from '~/foundation/shell/language';
import { AuthSubmitButton } from '../AuthSubmitButton';
import type { Registration } from './useRegistration';

/**
 * Submits the code. After too many wrong codes, the button requests a new code instead, once the countdown has ended.
 */
export function ConfirmCodeButton({ registration, onNewCode }: { registration: Registration; onNewCode: () => void }) {
  const { t } = useLanguage();
  const { isCodeLocked, isConfirmingCode, isRequestingCode, countdown } = registration;
  if (!isCodeLocked) {
    return (
      <AuthSubmitButton loading={isConfirmingCode} dataTestId="sign_up_form_submit_code">
        {t('common:submit')}
      </AuthSubmitButton>
    );
  }
  return (
    <AuthSubmitButton onClick={onNewCode} isDisabled={countdown.isWaiting} loading={isRequestingCode}>
      {countdown.isWaiting
        ? t('sign_up:get_new_code_left_sec', { seconds: countdown.secondsLeft })
        : t('sign_up:get_new_code')}
    </AuthSubmitButton>
  );
}

/*
 * Walks the user through unlinking a messenger or social account in one dialog: first a question,
 * then the result. `unlink` sends the request and, on success, refreshes the shared user data and
 * records the service, which switches the dialog to the result view. The parent owns `isOpen`, and
 * the dialog resets its own record each time it is opened.
 */
import { useState } from 'react';
import { HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { GhostButton } from '~/foundation/ui/controls/buttonPresets';
import { WarningDiamondIcon } from '~/foundation/ui/icons/WarningDiamondIcon';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { InfoModal } from '../../InfoModal';
import { useUnlinkAccount } from '../../profileApi';
import { CheckCircleIcon } from '../../profileIcons';

/** The service's names for Telegram and VK. */
export type LinkedService = 'tg' | 'vk';

interface UnlinkDialogProps {
  service: LinkedService;
  isOpen: boolean;
  onClose: () => void;
}

/** Asks for a confirmation, unlinks the user's Telegram or VK account, and then shows the result. */
export function UnlinkDialog({ service, isOpen, onClose }: UnlinkDialogProps) {
  const { t } = useLanguage();
  const { mutate: unlinkAccount, isLoading } = useUnlinkAccount();
  // Holds the service instead of a boolean, so that a success for one service never shows as the
  // result for the other when `service` changes.
  const [unlinked, setUnlinked] = useState<LinkedService>();
  const [wasOpen, setWasOpen] = useState(isOpen);
  // Adjusts state during rendering, so the old result isn't painted when the dialog opens again.
  // Updating `wasOpen` first makes the next comparison equal and prevents an endless loop. The
  // record is cleared on opening only, so the closing render still shows the result.
  if (isOpen !== wasOpen) {
    setWasOpen(isOpen);
    if (isOpen) setUnlinked(undefined);
  }
  const value = service === 'tg' ? 'Telegram' : t('profile:vkontakte_title');

  const unlink = async () => {
    const answer = await unlinkAccount(service);
    // A failure arrives as a returned value, not as an exception. `unlinked` stays unset, so the
    // question remains and the user can try again.
    if (answer instanceof HttpError) {
      toastFailure(answer, 'profile:unsubscribe_error');
      return;
    }
    refetchUser();
    // The key is built from the service, so 'tg' gives `profile:unlink_tg_completed`; a new
    // service needs a text with a matching key.
    toasts.successToast(t(`profile:unlink_${service}_completed`));
    setUnlinked(service);
  };

  if (unlinked === service) {
    return (
      <InfoModal
        isOpen={isOpen}
        onClose={onClose}
        icon={<CheckCircleIcon size="26px" />}
        title={t('profile:success_unlink_bot', { value })}
        message={t('profile:subscription_available_on_website')}
        buttons={
          <GhostButton h={40} onClick={onClose}>
            {t('common:close')}
          </GhostButton>
        }
      />
    );
  }
  return (
    <InfoModal
      isOpen={isOpen}
      onClose={onClose}
      icon={<WarningDiamondIcon size="26px" />}
      title={t('profile:disconnect_bot', { value })}
      message={t('profile:cancel_synchronization_bot', { value })}
      buttons={
        <>
          <GhostButton h={40} onClick={onClose}>
            {t('profile:cancel')}
          </GhostButton>
          <AppButton
            bg="var(--red500)"
            color="var(--white01)"
            loading={isLoading}
            onClick={unlink}
            data-test-id="profile_unlink_confirm"
          >
            {t('profile:unlink_account')}
          </AppButton>
        </>
      }
    />
  );
}

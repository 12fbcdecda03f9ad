import { useEffect } from 'react';
import type { OpenStateProps } from '~/foundation/shell/DialogHost';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { TelegramModal } from './TelegramModal';

/**
 * The dialog that connects the account with Telegram. Closes automatically as soon as the account is connected, also if
 * the user did that in another browser tab.
 */
export default function TelegramLinkModal({ isOpen, onClose }: OpenStateProps) {
  const { t } = useLanguage();
  const isLinked = Boolean(useUserContext().user?.telegramId);

  useEffect(() => {
    if (isLinked) onClose();
  }, [isLinked, onClose]);

  return (
    <TelegramModal
      isOpen={isOpen}
      onClose={onClose}
      title={t('common:telegram_link')}
      text={t('common:sync_account_telegram')}
    />
  );
}

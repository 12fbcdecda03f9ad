import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { TelegramModal } from './TelegramModal';

interface TelegramLinkModalProps {
  isOpen: boolean;
  onClose: () => void;
}

/** Closes by itself once the account is connected, in whichever window that happened. */
export function TelegramLinkModal({ isOpen, onClose }: TelegramLinkModalProps) {
  const { t } = useLanguage();
  const { user } = useUserContext();
  return (
    <TelegramModal
      isOpen={isOpen && !user?.telegramId}
      onClose={onClose}
      title={t('common:telegram_link')}
      text={t('common:sync_account_telegram')}
    />
  );
}

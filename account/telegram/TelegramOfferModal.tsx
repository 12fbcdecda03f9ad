import { Checkbox } from '@mantine/core';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { useLanguage } from '~/foundation/shell/language';
import { TelegramModal } from './TelegramModal';

interface TelegramOfferModalProps {
  isOpen: boolean;
  onClose: () => void;
}

/** Stores whether the offer should open again the next time. */
const keepChoice = (isUnwanted: boolean) =>
  localStore.setItem(storageKeys.IS_TELEGRAM_OFFER_SHOWN, JSON.stringify(!isUnwanted));

/** Offers to connect the account with Telegram. If the user ticks the checkbox, the dialog won't open again. */
export default function TelegramOfferModal({ isOpen, onClose }: TelegramOfferModalProps) {
  const { t } = useLanguage();
  return (
    <TelegramModal isOpen={isOpen} onClose={onClose} title={t('common:connect_tg_offer')} text={t('common:connect_tg')}>
      <Checkbox label={t('common:not_show')} onChange={(event) => keepChoice(event.currentTarget.checked)} />
    </TelegramModal>
  );
}

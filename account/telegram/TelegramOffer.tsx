// Tells users with a plan that it works in Telegram too, each time they come to the chat, until they want no more of it.
import { useState } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { useAppType } from '~/foundation/shell/appType';
import { useUserContext } from '~/foundation/shell/user';
import { useSelfOpening } from '~/foundation/ui/controls/selfOpening';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { useWaitingGiftCodes } from '~/plans/giftCode';

const load = () => import('./TelegramOfferModal');
const TelegramOfferModal = lazyOverlay(load);

const isWelcome = () => localStore.getItem(storageKeys.IS_TELEGRAM_OFFER_SHOWN) !== 'false';

export function TelegramOffer() {
  const { user } = useUserContext();
  const { appType } = useAppType();
  const [wasWelcome] = useState(isWelcome);
  // Users with an odd id are asked other questions when they come.
  const isMeant = user?.subscription !== undefined && !user.telegramId && user.id % 2 === 0;
  const isDue = isMeant && wasWelcome && appType !== 'webapp';
  // A code that was paid for comes first.
  const isCodeWaiting = useWaitingGiftCodes()?.length !== 0;
  const { isOpen, close } = useSelfOpening(isDue && !isCodeWaiting, { load });
  return <TelegramOfferModal isOpen={isOpen && isDue} onClose={close} />;
}

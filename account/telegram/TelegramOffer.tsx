// Tells users that their plan works in Telegram, too. Opens each time they come to the chat, until they tick the
// checkbox "No longer show".
import { useState } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { useAppType } from '~/foundation/shell/appType';
import { useUserContext } from '~/foundation/shell/user';
import { useAutoOpen } from '~/foundation/ui/controls/autoOpen';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { useWaitingGiftCodes } from '~/plans/giftCode';

const load = () => import('./TelegramOfferModal');
const TelegramOfferModal = lazyOverlay(load);

const isOfferWanted = () => localStore.getItem(storageKeys.IS_TELEGRAM_OFFER_SHOWN) !== 'false';

/**
 * Automatically opens the dialog that offers to connect Telegram. Of the users who have a plan and haven't connected
 * Telegram yet, half get this offer.
 */
export function TelegramOffer() {
  const { user } = useUserContext();
  const { appType } = useAppType();
  const [wasOfferWanted] = useState(isOfferWanted);
  // Users with an odd id get the onboarding dialog instead.
  const isEligible = user?.subscription !== undefined && !user.telegramId && user.id % 2 === 0;
  const isDue = isEligible && wasOfferWanted && appType !== 'webapp';
  // The dialog with a gift's code comes first, because the user has paid for the code.
  const isCodeWaiting = useWaitingGiftCodes()?.length !== 0;
  const { isOpen, close } = useAutoOpen(isDue && !isCodeWaiting, { load });
  return <TelegramOfferModal isOpen={isOpen && isDue} onClose={close} />;
}

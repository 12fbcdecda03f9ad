// Tells users with a plan that it works in Telegram too, each time they come to the chat, until they want no more of it.
import { lazy, Suspense } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { useAppType } from '~/foundation/shell/appType';
import { useUserContext } from '~/foundation/shell/user';
import { useSelfOpening } from '~/foundation/ui/controls/openDialogs';

const TelegramOfferModal = lazy(() =>
  import('./TelegramOfferModal').then((module) => ({ default: module.TelegramOfferModal })),
);

const isWanted = () => localStorage.getItem(storageKeys.IS_TELEGRAM_OFFER_SHOWN) !== 'false';

export function TelegramOffer() {
  const { user } = useUserContext();
  const { appType } = useAppType();
  // Users with an odd id are asked other questions when they come.
  const isDue = Boolean(user?.subscription) && !user?.telegramId && user?.id !== undefined && user.id % 2 === 0;
  const { isOpen, wasOpened, close } = useSelfOpening(isDue && appType !== 'webapp' && isWanted());

  if (!wasOpened) return null;
  return (
    <Suspense>
      <TelegramOfferModal isOpen={isOpen} onClose={close} />
    </Suspense>
  );
}

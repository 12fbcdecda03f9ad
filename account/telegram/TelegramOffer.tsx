// Tells users with a plan that it works in Telegram too, each time they come to the chat, until they want no more of it.
import { lazy, Suspense, useState } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { useAppType } from '~/foundation/shell/appType';
import { useUserContext } from '~/foundation/shell/user';

const TelegramOfferModal = lazy(() =>
  import('./TelegramOfferModal').then((module) => ({ default: module.TelegramOfferModal })),
);

const isWanted = () => localStorage.getItem(storageKeys.IS_TELEGRAM_OFFER_SHOWN) !== 'false';

export function TelegramOffer() {
  const { user } = useUserContext();
  const { appType } = useAppType();
  const [isOpen, setIsOpen] = useState(isWanted);
  // Users with an odd id are asked other questions when they come.
  const isDue = user?.subscription && !user.telegramId && user.id % 2 === 0 && appType !== 'webapp';
  const [wasDue, setWasDue] = useState(false);
  if (isDue && isOpen && !wasDue) setWasDue(true);

  if (!wasDue) return null;
  return (
    <Suspense>
      <TelegramOfferModal isOpen={Boolean(isDue) && isOpen} onClose={() => setIsOpen(false)} />
    </Suspense>
  );
}

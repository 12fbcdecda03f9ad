// Shows the promo codes of the gifts that the user has bought, one after the other. A code that the user hasn't copied
// is shown again later, unless the user has closed it twice with the cross.
import { useEffect } from 'react';
import { useAutoOpen } from '~/foundation/ui/controls/autoOpen';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import {
  type GiftCode,
  loadGiftCodes,
  skipGiftCode,
  stopShowingGiftCodes,
  useWaitingGiftCodes,
} from '~/plans/giftCode';

const load = () => import('./PromoCodeDialog');
const PromoCodeDialog = lazyOverlay(load);

/** Opens a dialog by itself if the user hasn't copied the promo code of a gift yet. */
export function PromoCodeNotice() {
  const gift = useWaitingGiftCodes()?.[0];

  useEffect(() => {
    loadGiftCodes();
    return stopShowingGiftCodes;
  }, []);

  return gift && <WaitingDialog key={gift.code} gift={gift} />;
}

/** Waits until other dialogs are closed, because this dialog opens by itself. */
function WaitingDialog({ gift }: { gift: GiftCode }) {
  const { isOpen } = useAutoOpen(true, { load });
  if (!isOpen) return null;
  return <PromoCodeDialog gift={gift} onClose={skipGiftCode} />;
}

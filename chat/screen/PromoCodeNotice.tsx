// A gift that was just bought, or a link to one, leaves a promo code behind. Each is shown until it is taken.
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

export function PromoCodeNotice() {
  const gift = useWaitingGiftCodes()?.[0];

  useEffect(() => {
    loadGiftCodes();
    return stopShowingGiftCodes;
  }, []);

  return gift && <WaitingDialog key={gift.code} gift={gift} />;
}

/** Other dialogs come first: this one opens by itself. */
function WaitingDialog({ gift }: { gift: GiftCode }) {
  const { isOpen } = useAutoOpen(true, { load });
  if (!isOpen) return null;
  return <PromoCodeDialog gift={gift} onClose={skipGiftCode} />;
}

// A gift that was just bought, or a link to one, leaves a promo code behind. It is shown until it is taken.
import { useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { setQueryParams } from '~/foundation/shell/address/address';
import { useSelfOpening } from '~/foundation/ui/controls/openDialogs';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { readGiftCode, useGiftPurchases } from '~/plans/giftCode';

const PromoCodeDialog = lazyOverlay(() =>
  import('./PromoCodeDialog').then((module) => ({ default: module.PromoCodeDialog })),
);

const PROMO_CODE_PARAM = 'promocode';

export function PromoCodeNotice() {
  const [query] = useSearchParams();
  const [code, setCode] = useState('');
  const codeInAddress = query.get(PROMO_CODE_PARAM);
  const giftPurchases = useGiftPurchases();

  // biome-ignore lint/correctness/useExhaustiveDependencies: a purchase leaves a new code behind.
  useEffect(() => {
    if (codeInAddress) {
      setCode(codeInAddress);
      setQueryParams({ [PROMO_CODE_PARAM]: null });
    } else {
      readGiftCode().then((stored) => stored && setCode(stored));
    }
  }, [codeInAddress, giftPurchases]);

  return code && <WaitingDialog key={code} code={code} onClose={() => setCode('')} />;
}

/** Other dialogs come first: this one opens by itself. */
function WaitingDialog(props: { code: string; onClose: () => void }) {
  const { isOpen } = useSelfOpening(true);
  if (!isOpen) return null;
  return <PromoCodeDialog {...props} />;
}

// A gift that was just bought, or a link to one, leaves a promo code behind. Each is shown until it is taken.
import { useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { setQueryParams } from '~/foundation/shell/address/address';
import { useSelfOpening } from '~/foundation/ui/controls/openDialogs';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { keepGiftCode, readGiftCodes, useGiftArrivals } from '~/plans/giftCode';

const load = () => import('./PromoCodeDialog');
const PromoCodeDialog = lazyOverlay(load);

const PROMO_CODE_PARAM = 'promocode';

/** Anybody can write a link: one code comes of it, never a list or a letter. */
const isCode = (text: string): boolean => /^\S{1,64}$/.test(text);

export function PromoCodeNotice() {
  const [query] = useSearchParams();
  const [codes, setCodes] = useState<readonly string[]>([]);
  const codeInAddress = query.get(PROMO_CODE_PARAM);
  const giftArrivals = useGiftArrivals();

  useEffect(() => {
    if (!codeInAddress) return;
    if (isCode(codeInAddress)) keepGiftCode(codeInAddress);
    setQueryParams({ [PROMO_CODE_PARAM]: null });
  }, [codeInAddress]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: there is another one now.
  useEffect(() => {
    readGiftCodes().then(setCodes);
  }, [giftArrivals]);

  const [code] = codes;
  return code && <WaitingDialog key={code} code={code} onClose={() => setCodes(codes.slice(1))} />;
}

/** Other dialogs come first: this one opens by itself. */
function WaitingDialog(props: { code: string; onClose: () => void }) {
  const { isOpen } = useSelfOpening(true, { load });
  if (!isOpen) return null;
  return <PromoCodeDialog {...props} />;
}

// A gift that was just bought, or a link to one, leaves a promo code behind. It is shown once.
import { lazy, Suspense, useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { nativeBridge } from '~/foundation/native/nativeBridge';
import { setQueryParams } from '~/foundation/shell/address';

const PromoCodeDialog = lazy(() => import('./PromoCodeDialog').then((module) => ({ default: module.PromoCodeDialog })));

const PROMO_CODE_PARAM = 'promocode';
/** Written by the purchase of a gift on a phone. */
const GIFT_PROMO_CODE = 'GIFT_PROMOCODE';

async function takeStoredCode(): Promise<string | null> {
  const { preferences } = nativeBridge();
  const code = await preferences.get(GIFT_PROMO_CODE);
  if (code) await preferences.remove(GIFT_PROMO_CODE);
  return code;
}

export function PromoCodeNotice() {
  const [query] = useSearchParams();
  const [code, setCode] = useState('');
  const codeInAddress = query.get(PROMO_CODE_PARAM);

  useEffect(() => {
    if (codeInAddress) {
      setCode(codeInAddress);
      setQueryParams({ [PROMO_CODE_PARAM]: null });
    } else {
      takeStoredCode().then((stored) => stored && setCode(stored));
    }
  }, [codeInAddress]);

  if (!code) return null;
  return (
    <Suspense>
      <PromoCodeDialog code={code} onClose={() => setCode('')} />
    </Suspense>
  );
}

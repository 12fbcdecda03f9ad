// The price list: opened by the header's button, by an address with ?subscribe=…, and once by itself.
import { useEffect, useRef } from 'react';
import { useSearchParams } from 'react-router';
import { storageKeys } from '~/foundation/config/storageKeys';
import { useAppType } from '~/foundation/shell/appType';
import { useIsDialogOpen } from '~/foundation/shell/dialogs';
import { useUserContext } from '~/foundation/shell/user';
import { isPriceListDue, takeOnce } from './notices';
import { useOpenPriceList } from './useOpenPriceList';

const SUBSCRIBE_PARAM = 'subscribe';

export function usePriceList() {
  const { user } = useUserContext();
  const { appType } = useAppType();
  const [query] = useSearchParams();
  const { isAvailable, open } = useOpenPriceList();
  const isOpen = useIsDialogOpen('subscription');
  const isAskedByAddress = Boolean(query.get(SUBSCRIBE_PARAM));
  const hasAnsweredAddress = useRef(false);

  useEffect(() => {
    if (!user || !isAvailable) return;
    if (isPriceListDue(user, appType) && takeOnce(storageKeys.IS_PRICE_LIST_OFFERED)) open();
  }, [user, appType, isAvailable, open]);

  useEffect(() => {
    if (!user || !isAskedByAddress || hasAnsweredAddress.current || !isAvailable) return;
    hasAnsweredAddress.current = true;
    open();
  }, [user, isAskedByAddress, isAvailable, open]);

  return { isOpen, isAvailable, open };
}

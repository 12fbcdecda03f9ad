// The price list: opened by the header's button, by an address that asks for it or names a plan, and once by itself.
import { useEffect, useRef } from 'react';
import { useSearchParams } from 'react-router';
import { storageKeys } from '~/foundation/config/storageKeys';
import { useAppType } from '~/foundation/shell/appType';
import { useIsDialogOpen } from '~/foundation/shell/dialogs';
import { selectedSubscriptionStore } from '~/foundation/shell/selectedSubscription';
import { useUserContext } from '~/foundation/shell/user';
import { isPlaceTaken, useIsPlaceTaken, useIsUserBusy } from '~/foundation/ui/controls/openDialogs';
import { isPriceListDue, takeOnce } from './notices';
import { readChoice } from './planTables';
import { useOpenPriceList } from './useOpenPriceList';

const SUBSCRIBE_PARAM = 'subscribe';

export function usePriceList() {
  const { user } = useUserContext();
  const { appType } = useAppType();
  const [query] = useSearchParams();
  const { isOpening, open } = useOpenPriceList();
  const isOpen = useIsDialogOpen('subscription') || isOpening;
  const isAskedByAddress = Boolean(query.get(SUBSCRIBE_PARAM));
  const hasAnsweredAddress = useRef(false);
  const selection = selectedSubscriptionStore();
  const isTaken = useIsPlaceTaken();
  const isUserBusy = useIsUserBusy();

  useEffect(() => {
    // What else is open comes first. A chosen plan waits in its store, and no mere offer takes its place.
    if (!user || isTaken || isPlaceTaken()) return;
    const isAsked = isAskedByAddress && !hasAnsweredAddress.current;
    const isChosen = Boolean(selection.tariff && selection.period) && !user.subscription;
    const isDue = !isUserBusy && isPriceListDue(user, appType) && takeOnce(storageKeys.IS_PRICE_LIST_OFFERED);
    if (isAsked) hasAnsweredAddress.current = true;
    if (isChosen) selectedSubscriptionStore.setState({ tariff: null, period: null });
    if (isChosen) open({ choice: readChoice(selection) });
    else if (isAsked || isDue) open();
  }, [user, appType, isAskedByAddress, selection, isTaken, isUserBusy, open]);

  return { isOpen, open };
}

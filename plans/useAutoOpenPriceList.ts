// Opens the price list when a link asks for it, and once automatically.
import { useEffect, useRef } from 'react';
import { useSearchParams } from 'react-router';
import { SUBSCRIBE_PARAM } from '~/foundation/config/queryKeys';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { useAppType } from '~/foundation/shell/appType';
import { closeDialog, useIsDialogOpen } from '~/foundation/shell/dialogs';
import { selectedSubscriptionStore } from '~/foundation/shell/selectedSubscription';
import { useUserContext } from '~/foundation/shell/user';
import { useAutoOpen } from '~/foundation/ui/controls/autoOpen';
import { isDialogSlotTaken, useIsDialogSlotTaken } from '~/foundation/ui/controls/openDialogs';
import { isPriceListDue, setFlagOnce } from './notices';
import { findChosenPlan } from './planTables';
import { fetchPrices } from './priceStore';
import { showPriceList, useOpenPriceList } from './useOpenPriceList';

const { IS_PRICE_LIST_OFFERED } = storageKeys;

/**
 * Opens the price list when a link asks for it, and once automatically, but not while `isNoticeDue` is true. Returns
 * whether the list is open or loading, and a function that opens it.
 */
export function useAutoOpenPriceList(isNoticeDue: boolean) {
  const { user } = useUserContext();
  const { appType } = useAppType();
  const [query] = useSearchParams();
  const { isOpening, open } = useOpenPriceList();
  const isAskedByAddress = Boolean(query.get(SUBSCRIBE_PARAM));
  const hasAnsweredAddress = useRef(false);
  const selection = selectedSubscriptionStore();
  const isTaken = useIsDialogSlotTaken();
  const isDue = Boolean(user && isPriceListDue(user, appType) && !localStore.getItem(IS_PRICE_LIST_OFFERED));
  const offer = useAutoOpen(isDue && !isNoticeDue, {
    load: fetchPrices,
    onSeen: () => setFlagOnce(IS_PRICE_LIST_OFFERED),
  });

  useEffect(() => {
    // The price list waits until no other dialog is open. If a link has named a plan, `selectedSubscriptionStore` keeps
    // this plan until then. The price list opens with this plan chosen, unless the user has a plan already.
    if (!user || isTaken || isDialogSlotTaken()) return;
    const isAsked = isAskedByAddress && !hasAnsweredAddress.current;
    const isChosen = Boolean(selection.tariff && selection.period) && !user.subscription;
    if (isAsked) hasAnsweredAddress.current = true;
    if (isChosen) selectedSubscriptionStore.setState({ tariff: null, period: null });
    if (isChosen) open({ choice: findChosenPlan(selection) });
    else if (isAsked) open();
  }, [user, isAskedByAddress, selection, isTaken, open]);

  useEffect(() => {
    if (!offer.isOpen) return;
    showPriceList();
    return () => closeDialog('subscription');
  }, [offer.isOpen]);

  const isShown = useIsDialogOpen('subscription');
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs only when the dialog opens or closes.
  useEffect(() => {
    if (!isShown) offer.close();
    // A user who has opened the list doesn't need it to open automatically later.
    else if (isDue && !offer.isOpen) setFlagOnce(IS_PRICE_LIST_OFFERED);
  }, [isShown]);

  return { isOpen: isShown || isOpening, open };
}

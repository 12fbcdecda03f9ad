// The price list: opened by the header's button, by an address with ?subscribe=…, and once by itself.
import { useCallback, useEffect, useRef } from 'react';
import { useSearchParams } from 'react-router';
import { storageKeys } from '~/foundation/config/storageKeys';
import { fetchPrices } from '~/foundation/plans/priceStore';
import { trackGtagEvent } from '~/foundation/shell/analytics';
import { useAppType } from '~/foundation/shell/appType';
import { openDialog, useCanOpenDialog, useIsDialogOpen } from '~/foundation/shell/dialogs';
import { useUserContext } from '~/foundation/shell/user';
import { isPriceListDue, takeOnce } from './notices';
import { sendTelegramStarsOffer } from './telegramStarsOffer';

const SUBSCRIBE_PARAM = 'subscribe';

/**
 * Gives the header the state of the price list and a way to open it. The two effects below call
 * the same function when the list is due or the address asks for it.
 */
export function usePriceList() {
  const { user } = useUserContext();
  const { appType, webApp } = useAppType();
  const [query] = useSearchParams();
  const isAvailable = useCanOpenDialog('subscription');
  const isOpen = useIsDialogOpen('subscription');
  const isAskedByAddress = Boolean(query.get(SUBSCRIBE_PARAM));
  // A ref, since the parameter stays in the address: without it, each later change of the effect's
  // dependencies would open the list again.
  const hasAnsweredAddress = useRef(false);
  const isPaidInTelegram = appType === 'webapp' && Boolean(user?.telegramId);

  const open = useCallback(async () => {
    // In the Telegram web app, a user with a Telegram ID gets an offer instead of the dialog.
    if (isPaidInTelegram) {
      await sendTelegramStarsOffer(() => webApp?.close());
      return;
    }
    await fetchPrices();
    // The view is counted only if the dialog has really opened.
    if (openDialog('subscription')) trackGtagEvent('view_page', 'payment_flow', 'subscription_list', 1);
  }, [isPaidInTelegram, webApp]);

  useEffect(() => {
    if (!user || !isAvailable) return;
    // The order matters: takeOnce is asked only when the list is due.
    if (isPriceListDue(user, appType) && takeOnce(storageKeys.IS_PRICE_LIST_OFFERED)) open();
  }, [user, appType, isAvailable, open]);

  useEffect(() => {
    // Waits for the user and for one of the two ways to pay.
    if (!user || !isAskedByAddress || hasAnsweredAddress.current || !(isAvailable || isPaidInTelegram)) return;
    hasAnsweredAddress.current = true;
    open();
  }, [user, isAskedByAddress, isAvailable, isPaidInTelegram, open]);

  return { isOpen, isAvailable: isAvailable || isPaidInTelegram, open };
}

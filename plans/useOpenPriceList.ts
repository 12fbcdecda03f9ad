// Lets components open the price list, after its prices have loaded. Inside Telegram, our bot sends an offer instead, if
// the account is connected with Telegram and no plan is chosen yet.
import { useCallback, useState } from 'react';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import { useAppType } from '~/foundation/shell/appType';
import { type DialogPropsByName, openDialog } from '~/foundation/shell/dialogs';
import { useUserContext } from '~/foundation/shell/user';
import { reserveDialogSlot } from '~/foundation/ui/controls/openDialogs';
import { fetchPrices } from './priceStore';
import { offerPlanInTelegram } from './telegramStarsOffer';

/** Opens the price list at once. The prices should be loaded before. */
export function showPriceList(props?: DialogPropsByName['subscription']): void {
  openDialog('subscription', props);
  trackGtagEvent('view_page', 'payment_flow', 'subscription_list', 1);
}

/**
 * Returns `open`, which loads the prices and then opens the price list, and `isOpening`, which is true meanwhile.
 * Inside Telegram, `open` makes our bot send an offer instead, if the account is connected with Telegram. The bot can't
 * offer a certain plan, so a `choice` always opens the price list.
 */
export function useOpenPriceList() {
  const { user } = useUserContext();
  const { appType, webApp } = useAppType();
  const [isOpening, setIsOpening] = useState(false);
  const isPaidInTelegram = appType === 'webapp' && Boolean(user?.telegramId);

  const open = useCallback(
    async (props: DialogPropsByName['subscription'] = {}) => {
      setIsOpening(true);
      const releaseDialogSlot = reserveDialogSlot();
      try {
        if (isPaidInTelegram && !props.choice) {
          await offerPlanInTelegram(() => webApp?.close(), props.isGift);
          return;
        }
        await fetchPrices();
        showPriceList(props);
      } finally {
        releaseDialogSlot();
        setIsOpening(false);
      }
    },
    [isPaidInTelegram, webApp],
  );

  return { isOpening, open };
}

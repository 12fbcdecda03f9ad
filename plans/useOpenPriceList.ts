// Opens the price list with fresh prices, or has the bot send its offer inside Telegram, where plans are paid there.
import { useCallback, useState } from 'react';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import { useAppType } from '~/foundation/shell/appType';
import { type DialogProps, openDialog } from '~/foundation/shell/dialogs';
import { useUserContext } from '~/foundation/shell/user';
import { takePlace } from '~/foundation/ui/controls/openDialogs';
import { fetchPrices } from './priceStore';
import { sendTelegramStarsOffer } from './telegramStarsOffer';

export function showPriceList(props?: DialogProps['subscription']): void {
  openDialog('subscription', props);
  trackGtagEvent('view_page', 'payment_flow', 'subscription_list', 1);
}

export function useOpenPriceList() {
  const { user } = useUserContext();
  const { appType, webApp } = useAppType();
  const [isOpening, setIsOpening] = useState(false);
  const isPaidInTelegram = appType === 'webapp' && Boolean(user?.telegramId);

  const open = useCallback(
    async (props: DialogProps['subscription'] = {}) => {
      setIsOpening(true);
      const leavePlace = takePlace();
      try {
        if (isPaidInTelegram) {
          await sendTelegramStarsOffer(() => webApp?.close(), props.isGift);
          return;
        }
        await fetchPrices();
        showPriceList(props);
      } finally {
        leavePlace();
        setIsOpening(false);
      }
    },
    [isPaidInTelegram, webApp],
  );

  return { isOpening, open };
}

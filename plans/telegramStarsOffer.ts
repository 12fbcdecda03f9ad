// Inside Telegram a plan is paid through the bot: it sends the offer, and the web app makes room for it.

import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts';
import { sendPaymentOffer } from '~/plans/paymentApi';

const CLOSE_DELAY_MS = 3000;

export async function sendTelegramStarsOffer(closeWebApp: () => void, isGift?: boolean): Promise<void> {
  try {
    await sendPaymentOffer(isGift);
  } catch (failure) {
    toastFailure(failure, 'common:error_payment_repeat');
    return;
  }
  toasts.successToast(translate('common:pay_telegram_stars_sent'));
  setTimeout(closeWebApp, CLOSE_DELAY_MS);
}

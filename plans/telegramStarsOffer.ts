// Inside Telegram a plan is paid through the bot: it sends the offer, and the web app makes room for it.
import { translate } from '~/foundation/shell/language';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { sendExtraRequestOffer, sendPaymentOffer } from './paymentApi';

const CLOSE_DELAY_MS = 3000;

async function sendOffer(askForOffer: () => Promise<unknown>, closeWebApp: () => void): Promise<void> {
  try {
    await askForOffer();
  } catch (failure) {
    toastFailure(failure, 'common:error_payment_repeat');
    return;
  }
  toasts.successToast(translate('common:pay_telegram_stars_sent'));
  setTimeout(closeWebApp, CLOSE_DELAY_MS);
}

export const offerPlanInTelegram = (closeWebApp: () => void, isGift?: boolean) =>
  sendOffer(() => sendPaymentOffer(isGift), closeWebApp);

/** Requests on top of the plan. */
export const offerExtraRequestsInTelegram = (closeWebApp: () => void) => sendOffer(sendExtraRequestOffer, closeWebApp);

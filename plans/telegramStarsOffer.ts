// Sells plans and requests inside Telegram, where users pay through our bot. The bot sends an offer to the user's chat,
// and the web app closes so that they see it.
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

/** Lets the bot offer a plan, then closes the web app. */
export const offerPlanInTelegram = (closeWebApp: () => void, isGift?: boolean) =>
  sendOffer(() => sendPaymentOffer(isGift), closeWebApp);

/** Lets the bot offer a package of requests, then closes the web app. */
export const offerExtraRequestsInTelegram = (closeWebApp: () => void) => sendOffer(sendExtraRequestOffer, closeWebApp);

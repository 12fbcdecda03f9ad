// Everything that sells. Each dialog exists once, beside the pages, and answers whoever asks for it.
import { useEffect } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { PageUser } from '~/foundation/shell/user';
import { LazyDialog } from '~/foundation/ui/lateParts/LazyDialog';

const loadPriceList = async () => (await import('~/account/subscription/SubscriptionModal')).SubscriptionModal;
const loadRequestPackages = async () => (await import('~/account/packages/BuyRequestsModal')).BuyRequestsModal;
const loadAssistantTokens = async () => (await import('~/account/tokens/AssistantTokensModal')).AssistantTokensModal;
const loadGiftCode = async () => (await import('~/account/subscription/GiftCodeModal')).GiftCodeModal;

const loadPayments = () => import('./paymentOutcome');

/** An earlier page may have gone in the middle of a payment, and other windows pay too. */
function OtherPayments() {
  useEffect(() => {
    const { UNFINISHED_PAYMENT } = storageKeys;
    function follow({ key }: StorageEvent) {
      if (key === UNFINISHED_PAYMENT) loadPayments().then((payments) => payments.followPayments(), console.error);
    }
    window.addEventListener('storage', follow);
    // What doesn't load now a dialog that sells asks for again.
    if (localStore.getItem(UNFINISHED_PAYMENT) !== null) {
      loadPayments().then((payments) => payments.resumePayment(), console.error);
    }
    return () => window.removeEventListener('storage', follow);
  }, []);
  return null;
}

export const PurchaseDialogs = () => (
  <PageUser>
    <OtherPayments />
    <LazyDialog name="subscription" load={loadPriceList} />
    <LazyDialog name="extraRequests" load={loadRequestPackages} />
    <LazyDialog name="assistantTokens" load={loadAssistantTokens} />
    <LazyDialog name="giftCode" load={loadGiftCode} />
  </PageUser>
);

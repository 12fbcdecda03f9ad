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

/** An earlier page may have gone in the middle of a payment, and other windows pay too. */
function UnfinishedPayment() {
  useEffect(() => {
    function resume() {
      if (localStore.getItem(storageKeys.UNFINISHED_PAYMENT) === null) return;
      window.removeEventListener('storage', resume);
      // A dialog that sells asks again.
      import('./payments').then(({ resumePayment }) => resumePayment()).catch(console.error);
    }
    window.addEventListener('storage', resume);
    resume();
    return () => window.removeEventListener('storage', resume);
  }, []);
  return null;
}

export const PurchaseDialogs = () => (
  <PageUser>
    <UnfinishedPayment />
    <LazyDialog name="subscription" load={loadPriceList} />
    <LazyDialog name="extraRequests" load={loadRequestPackages} />
    <LazyDialog name="assistantTokens" load={loadAssistantTokens} />
    <LazyDialog name="giftCode" load={loadGiftCode} />
  </PageUser>
);

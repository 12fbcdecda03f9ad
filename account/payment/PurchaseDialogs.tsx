// Everything that sells. Each dialog exists once, beside the pages, and answers whoever asks for it.
import { PageUser } from '~/foundation/shell/user';
import { LazyDialog } from '~/foundation/ui/LazyDialog';

const loadPriceList = async () => (await import('~/account/subscription/SubscriptionModal')).SubscriptionModal;
const loadRequestPackages = async () => (await import('~/account/packages/BuyRequestsModal')).BuyRequestsModal;
const loadAssistantTokens = async () => (await import('~/account/tokens/AssistantTokensModal')).AssistantTokensModal;
const loadGiftCode = async () => (await import('~/account/subscription/GiftCodeModal')).GiftCodeModal;

export const PurchaseDialogs = () => (
  <PageUser>
    <LazyDialog name="subscription" load={loadPriceList} />
    <LazyDialog name="extraRequests" load={loadRequestPackages} />
    <LazyDialog name="assistantTokens" load={loadAssistantTokens} />
    <LazyDialog name="giftCode" load={loadGiftCode} />
  </PageUser>
);

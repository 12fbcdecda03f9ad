// Everything that sells. Each dialog exists once, beside the pages, and answers whoever asks for it.
import { PageUser } from '~/foundation/shell/user';
import { LazyDialog } from '~/foundation/ui/LazyDialog';

const loadPriceList = async () => (await import('./SubscriptionModal')).SubscriptionModal;
const loadRequestPackages = async () => (await import('./BuyRequestsModal')).BuyRequestsModal;
const loadAssistantTokens = async () => (await import('./AssistantTokensModal')).AssistantTokensModal;
const loadGiftCode = async () => (await import('./GiftCodeModal')).GiftCodeModal;

/**
 * Each entry pairs the name under which a dialog is requested with a function that imports its
 * module. Passing the function, not its result, means that rendering this list starts no import by
 * itself. `PageUser` wraps all four entries.
 */
export const PurchaseDialogs = () => (
  <PageUser>
    <LazyDialog name="subscription" load={loadPriceList} />
    <LazyDialog name="extraRequests" load={loadRequestPackages} />
    <LazyDialog name="assistantTokens" load={loadAssistantTokens} />
    <LazyDialog name="giftCode" load={loadGiftCode} />
  </PageUser>
);

// Everything that sells. Each dialog exists once, beside the pages, and answers whoever asks for it.
import { useEffect, useState } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { DialogHost, type OpenStateProps } from '~/foundation/shell/DialogHost';
import { type DialogName, type DialogPropsByName, dialogStore } from '~/foundation/shell/dialogs';
import { SignedInOnly } from '~/foundation/shell/user';
import { isDialogSlotTaken } from '~/foundation/ui/controls/openDialogs';
import { useIsUserBusy } from '~/foundation/ui/controls/userBusy';
import { lazyDialog, lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import type { Payment } from './paymentRecord';

const loadPriceList = () => import('~/account/subscription/SubscriptionModal');
const PressedPriceList = lazyDialog(loadPriceList);
const LinkedPriceList = lazyOverlay(loadPriceList);
const loadPackages = () => import('~/account/packages/BuyRequestsModal');
const RequestPackages = lazyDialog(loadPackages);
const AssistantTokens = lazyDialog(() => import('~/account/tokens/AssistantTokensModal'));
const GiftCode = lazyDialog(() => import('~/account/subscription/GiftCodeModal'));

/** Nobody has pressed for the plan that a link names: no press elsewhere may turn it down. */
function PriceList(props: OpenStateProps & DialogPropsByName['subscription']) {
  return props.choice ? <LinkedPriceList {...props} /> : <PressedPriceList {...props} />;
}

const loadPayments = () => import('./paymentOutcome');
const loadSellingDialog = (dialog: DialogName) => (dialog === 'subscription' ? loadPriceList() : loadPackages());

/** An earlier page may have gone in the middle of a payment, and other windows pay too. */
function PaymentResumer() {
  /** Nobody could verify it, and the user is still to hear that. */
  const [unknown, setUnknown] = useState<Payment>();
  const isPaymentDialogOpen = dialogStore((open) => unknown !== undefined && open[unknown.dialog] !== undefined);
  const isUserBusy = useIsUserBusy();

  useEffect(() => {
    const { UNFINISHED_PAYMENT } = storageKeys;
    function follow({ key }: StorageEvent) {
      if (key === UNFINISHED_PAYMENT) loadPayments().then((payments) => payments.syncPayments(), console.error);
    }
    window.addEventListener('storage', follow);
    // What doesn't load now a dialog that sells asks for again.
    if (localStore.getItem(UNFINISHED_PAYMENT) !== null) {
      loadPayments()
        .then((payments) => payments.resumePayment(loadSellingDialog))
        .then(setUnknown, console.error);
    }
    return () => window.removeEventListener('storage', follow);
  }, []);

  // Opening by itself, the dialog would take the letters of whoever is writing.
  useEffect(() => {
    if (!unknown || (!isPaymentDialogOpen && (isUserBusy || isDialogSlotTaken()))) return;
    setUnknown(undefined);
    if (!isPaymentDialogOpen) loadPayments().then((payments) => payments.showUnverifiedPayment(unknown), console.error);
  }, [unknown, isPaymentDialogOpen, isUserBusy]);

  return null;
}

export const PurchaseDialogs = () => (
  <SignedInOnly>
    <PaymentResumer />
    <DialogHost name="subscription" Dialog={PriceList} />
    <DialogHost name="extraRequests" Dialog={RequestPackages} />
    <DialogHost name="assistantTokens" Dialog={AssistantTokens} />
    <DialogHost name="giftCode" Dialog={GiftCode} />
  </SignedInOnly>
);

// All dialogs that sell something. Each one is mounted once, beside the pages, and any component can open it by name.
import { useEffect, useState } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { DialogHost, type OpenStateProps } from '~/foundation/shell/DialogHost';
import { type DialogName, type DialogPropsByName, dialogStore } from '~/foundation/shell/dialogs';
import { SignedInOnly } from '~/foundation/shell/user';
import { isDialogSlotTaken } from '~/foundation/ui/controls/openDialogs';
import { useIsUserBusy } from '~/foundation/ui/controls/userBusy';
import { lazyDialog, lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import type { Payment } from '../payment/paymentRecord';

const loadPriceList = () => import('~/account/subscription/SubscriptionModal');
const PressedPriceList = lazyDialog(loadPriceList);
const LinkedPriceList = lazyOverlay(loadPriceList);
const loadPackages = () => import('~/account/packages/BuyRequestsModal');
const RequestPackages = lazyDialog(loadPackages);
const AssistantTokens = lazyDialog(() => import('~/account/tokens/AssistantTokensModal'));
const GiftCode = lazyDialog(() => import('~/account/subscription/GiftCodeModal'));

/**
 * Shows the price list. While its code is loading, a click elsewhere cancels it, except when the price list opens
 * automatically for a plan that a link has named.
 */
function PriceList(props: OpenStateProps & DialogPropsByName['subscription']) {
  return props.choice ? <LinkedPriceList {...props} /> : <PressedPriceList {...props} />;
}

const loadPayments = () => import('../payment/paymentOutcome');
const loadSellingDialog = (dialog: DialogName) => (dialog === 'subscription' ? loadPriceList() : loadPackages());

/**
 * Resumes a payment that was interrupted by closing or reloading the page, and follows payments in other browser tabs.
 */
function PaymentResumer() {
  /** A payment that couldn't be verified, as long as the user must still be told about it. */
  const [unknown, setUnknown] = useState<Payment>();
  const isPaymentDialogOpen = dialogStore((open) => unknown !== undefined && open[unknown.dialog] !== undefined);
  const isUserBusy = useIsUserBusy();

  useEffect(() => {
    const { UNFINISHED_PAYMENT } = storageKeys;
    function follow({ key }: StorageEvent) {
      if (key === UNFINISHED_PAYMENT) loadPayments().then((payments) => payments.syncPayments(), console.error);
    }
    window.addEventListener('storage', follow);
    // Resumes an unfinished payment. If the code for this can't load, the payment is resumed when the user opens a
    // dialog that sells plans or requests.
    if (localStore.getItem(UNFINISHED_PAYMENT) !== null) {
      loadPayments()
        .then((payments) => payments.verifyInterruptedPayment(loadSellingDialog))
        .then(setUnknown, console.error);
    }
    return () => window.removeEventListener('storage', follow);
  }, []);

  // The dialog about an unverified payment opens automatically, so it waits until no other dialog is open and the user
  // isn't busy. Otherwise a user who is writing something would suddenly type into the dialog.
  useEffect(() => {
    if (!unknown || (!isPaymentDialogOpen && (isUserBusy || isDialogSlotTaken()))) return;
    setUnknown(undefined);
    if (!isPaymentDialogOpen) loadPayments().then((payments) => payments.showUnverifiedPayment(unknown), console.error);
  }, [unknown, isPaymentDialogOpen, isUserBusy]);

  return null;
}

/** Mounts the dialogs that sell plans, requests and tokens, and the dialog for a gift's code. */
export const PurchaseDialogs = () => (
  <SignedInOnly>
    <PaymentResumer />
    <DialogHost name="subscription" Dialog={PriceList} />
    <DialogHost name="extraRequests" Dialog={RequestPackages} />
    <DialogHost name="assistantTokens" Dialog={AssistantTokens} />
    <DialogHost name="giftCode" Dialog={GiftCode} />
  </SignedInOnly>
);

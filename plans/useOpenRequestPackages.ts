// Lets components open the dialog that sells packages of requests, after the packages have loaded.
import { useEffect, useRef } from 'react';
import { HttpError } from '~/foundation/http/httpError';
import { dialogStore, openDialog } from '~/foundation/shell/dialogs';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { useExtraRequestsOffer } from './paymentApi';

/**
 * Returns `open`, which loads the packages and then opens their dialog, and `isOpening`, which is true meanwhile. After
 * a failure, the user only gets an error message.
 */
export function useOpenRequestPackages() {
  const { mutate: loadOffer, isLoading: isOpening } = useExtraRequestsOffer();
  const isMounted = useRef(false);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);

  async function open() {
    if (isOpening) return;
    const priceList = dialogStore.getState().subscription;
    const offer = await loadOffer();
    // The user may have left the page, or closed the price list, which stays mounted while it fades out.
    if (!isMounted.current || dialogStore.getState().subscription !== priceList) return;
    if (offer instanceof HttpError) toastFailure(offer, 'common:error_payment_repeat');
    else openDialog('extraRequests', { offer });
  }

  return { isOpening, open };
}

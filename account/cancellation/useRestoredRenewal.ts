/*
 * Turns automatic renewal on again and reports the result in a toast. After a success, it also
 * refetches the user and sets a flag, which stays set until the component calls `dismiss`.
 */
import { useState } from 'react';
import { useAutoRenew } from '~/account/profile/profileApi';
import { HttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts';

/** Takes a cancellation back. `isRestored` until the user has read so. */
export function useRestoredRenewal() {
  const { mutate, isLoading } = useAutoRenew();
  const [isRestored, setIsRestored] = useState(false);

  const restore = async () => {
    const answer = await mutate({ isAutoRenew: true });
    // A failed request resolves with the error as its answer, so this check must come before the
    // steps for a success.
    if (answer instanceof HttpError) {
      toasts.errorToast(translate('profile:unsubscribe_error'));
      return;
    }
    refetchUser();
    setIsRestored(true);
    toasts.successToast(translate('profile:unsubscribe_cancel'));
  };

  return { restore, isRestoring: isLoading, isRestored, dismiss: () => setIsRestored(false) };
}

import { useState } from 'react';
import { translate } from '~/foundation/shell/language';
import { updateUser, userStore } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';

/**
 * Returns whether the public gallery can show the user's pictures, and a function that changes this. The new choice
 * shows at once, and is taken back if it can't be saved.
 */
export function useImageSharing(): [boolean, (isShared: boolean) => Promise<void>] {
  const stored = userStore(({ user }) => user?.isAgreeShareImages ?? false);
  const [chosen, setChosen] = useState<boolean>();

  async function share(isShared: boolean) {
    setChosen(isShared);
    const answer = await updateUser({ isAgreeShareImages: isShared });
    setChosen(undefined);
    if (answer instanceof Error) toasts.errorToast(translate('common:error'));
    else toasts.successToast(translate('common:data_updated'));
  }

  return [chosen ?? stored, share];
}

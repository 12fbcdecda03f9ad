import { useState } from 'react';
import { translate } from '~/foundation/shell/language';
import { updateUser, userStore } from '~/foundation/shell/user';
import { toasts } from '~/foundation/ui/toasts/toasts';

/** Whether the public gallery may show the user's pictures. The new choice shows at once, and goes when it isn't saved. */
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

import type { TextKey } from '~/foundation/format/translate';
import { HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { useDeleteAvatar, useUploadAvatar } from '../../profileApi';

/**
 * Returns functions that upload and remove the user's picture. `isChanging` is true during a change, so that a second
 * one can't start.
 */
export function useAvatar() {
  const { t, currentLang } = useLanguage();
  const uploading = useUploadAvatar();
  const deletion = useDeleteAvatar();

  const report = (answer: unknown, success: TextKey) => {
    // Refetches also after a failure, because the change may have been made although its response was lost.
    refetchUser();
    if (answer instanceof HttpError) {
      toastFailure(answer);
      return;
    }
    toasts.successToast(t(success));
  };

  return {
    isChanging: uploading.isLoading || deletion.isLoading,
    upload: async (file: File | undefined) => {
      if (file) report(await uploading.mutate({ file, lang: currentLang }), 'profile:avatar_updated');
      else toasts.errorToast(t('common:no_file_selected'));
    },
    remove: async (userId: number) => report(await deletion.mutate(userId), 'profile:avatar_deleted'),
  };
}

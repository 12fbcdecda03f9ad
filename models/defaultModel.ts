// The default models for new chats, pictures, edits of pictures and films. They are fields of the user record.
import type { UserRecord } from '~/foundation/api/types';
import { isRefusal, toHttpError } from '~/foundation/http/httpError';
import { translate } from '~/foundation/shell/language';
import { updateUser, userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';

/** What a default model is used for. 'imageEdit' means edits of pictures. */
export type DefaultModelKind = 'chat' | 'image' | 'imageEdit' | 'video';

const FIELDS = {
  chat: 'currentChatModelWeb',
  image: 'currentChatImageModelWeb',
  imageEdit: 'currentChatImageEditModel',
  video: 'currentChatVideoModelWeb',
} as const satisfies Record<DefaultModelKind, keyof UserRecord>;

/** Returns the id of the user's default model, or an empty text. */
export const defaultModelOf = (user: UserRecord | null | undefined, kind: DefaultModelKind): string =>
  user?.[FIELDS[kind]] ?? '';

/**
 * Calls `follow` when the user's default model changes. A composer for which the user has chosen a different model must
 * then forget that model, so that its next request uses the new default model.
 */
export const onNewDefaultModel = (kind: DefaultModelKind, follow: () => void) =>
  userStore.subscribe(({ user }, { user: earlier }) => {
    if (user && earlier && defaultModelOf(user, kind) !== defaultModelOf(earlier, kind)) follow();
  });

/** Saves the default model and shows a toast with the result. Resolves with whether the model is saved. */
export async function saveDefaultModel(kind: DefaultModelKind, model: string): Promise<boolean> {
  const answer = await updateUser({ [FIELDS[kind]]: model });
  // If only the response was lost, the record has the model: `updateUser` has loaded the record again.
  const isSaved =
    !(answer instanceof Error) ||
    (!isRefusal(toHttpError(answer)) && defaultModelOf(userStore.getState().user, kind) === model);
  if (isSaved) toasts.successToast(translate('common:data_updated'));
  else toastFailure(answer);
  return isSaved;
}

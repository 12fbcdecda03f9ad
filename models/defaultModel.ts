// The model that new chats, pictures, edits of pictures and clips begin with: fields of the user record.
import type { UserRecord } from '~/foundation/api/types';
import { translate } from '~/foundation/shell/language';
import { updateUser, userStore } from '~/foundation/shell/user';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';

export type DefaultModelKind = 'chat' | 'image' | 'imageEdit' | 'video';

const FIELDS = {
  chat: 'currentChatModelWeb',
  image: 'currentChatImageModelWeb',
  imageEdit: 'currentChatImageEditModel',
  video: 'currentChatVideoModelWeb',
} as const satisfies Record<DefaultModelKind, keyof UserRecord>;

export const defaultModelOf = (user: UserRecord | null | undefined, kind: DefaultModelKind): string =>
  user?.[FIELDS[kind]] ?? '';

/** Whoever chooses another one means it for what comes next, too, whatever he has tried meanwhile. */
export const onNewDefaultModel = (kind: DefaultModelKind, follow: () => void) =>
  userStore.subscribe(({ user }, { user: earlier }) => {
    if (user && earlier && defaultModelOf(user, kind) !== defaultModelOf(earlier, kind)) follow();
  });

/** Tells the user how it went. Resolves with whether it is saved. */
export async function saveDefaultModel(kind: DefaultModelKind, model: string): Promise<boolean> {
  const answer = await updateUser({ [FIELDS[kind]]: model });
  if (answer instanceof Error) {
    toastFailure(answer);
    return false;
  }
  toasts.successToast(translate('common:data_updated'));
  return true;
}

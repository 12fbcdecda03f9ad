// Deleted chats are hidden at once, and gone only when the time for undoing has passed.
import { toHttpError } from '~/foundation/http/httpError';
import { recoverLostResponse } from '~/foundation/http/lostResponse';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { startUndoCountdown } from '~/foundation/ui/toasts/undoCountdown';
import { deleteChatsRequest } from '../chatApi';
import { findChat, removeChats, updateChat } from '../chatStore';
import { dropDrafts } from '../drafts/dropDrafts';
import { isChatGone } from '../sending/messageApi';
import { forgetDeletions, rememberDeletions } from './deletionsUnderWay';

const setBeingDeleted = (keys: readonly string[], isBeingDeleted: boolean): void => {
  for (const key of keys) updateChat(key, { isBeingDeleted });
};

/** `isFinal` for chats that the user was asked about before. */
export function deleteChats(keys: readonly string[], { isFinal = false } = {}): void {
  const shown = keys.filter((key) => findChat(key)?.isBeingDeleted === false);
  if (shown.length === 0) return;
  setBeingDeleted(shown, true);
  if (isFinal) {
    finish(shown);
    return;
  }
  startUndoCountdown({
    label: translate(shown.length > 1 ? 'chat:deleted_chats' : 'chat:deleted_chat'),
    onUndo: () => setBeingDeleted(shown, false),
    onEnd: () => finish(shown),
  });
}

/** Some may be gone already: then the service may refuse to delete the others along with them. */
async function deleteOnService(ids: readonly number[]): Promise<void> {
  const findGone = () => Promise.all(ids.map((id) => isChatGone(id)));
  try {
    await recoverLostResponse(deleteChatsRequest(ids), async () => (await findGone()).every(Boolean) || undefined);
  } catch (failure) {
    if (toHttpError(failure).statusCode !== 404) throw failure;
    const gone = await findGone();
    const left = ids.filter((_, index) => !gone[index]);
    if (left.length === ids.length) throw failure;
    if (left.length > 0) await deleteOnService(left);
  }
}

async function finish(keys: readonly string[]): Promise<void> {
  // A folder may have taken them along.
  const chats = keys.flatMap((key) => findChat(key) ?? []);
  if (chats.length === 0) return;
  const ids = chats.map(({ id }) => id);
  rememberDeletions(ids);
  try {
    await dropDrafts(chats, deleteOnService(ids));
    removeChats(keys);
  } catch (failure) {
    setBeingDeleted(keys, false);
    toastFailure(failure);
  } finally {
    forgetDeletions(ids);
  }
}

// Deletes chats. If the user can undo the deletion, the chats disappear at once, and the service deletes them only after
// the time for undoing.
import { toHttpError } from '~/foundation/http/httpError';
import { recoverLostResponse } from '~/foundation/http/lostResponse';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { startUndoCountdown } from '~/foundation/ui/toasts/undoCountdown';
import { deleteChatsRequest } from '../chatApi';
import { ROOT_FOLDER_ID } from '../chatIds';
import { findChat, removeChats, updateChat } from '../chatStore';
import { forgetDeletions, rememberDeletions } from '../deletionsUnderWay';
import { dropDrafts } from '../drafts/dropDrafts';
import { isChatGone } from '../messageApi';
import { newChatOf } from '../openedChat';
import type { Chat } from '../types';

const updateAll = (keys: readonly string[], changes: Partial<Chat>): void => {
  for (const key of keys) updateChat(key, changes);
};

/** Shows chats again, because their deletion was undone or has failed. */
const showAgain = (keys: readonly string[]): void => updateAll(keys, { isSaving: false, isBeingDeleted: false });

/**
 * Deletes chats, and lets the user undo that for some seconds. `isFinal` deletes at once, because the user has already
 * confirmed the deletion. Then the list shows the chats until the service has deleted them.
 */
export function deleteChats(keys: readonly string[], { isFinal = false } = {}): void {
  const shown = keys.filter((key) => findChat(key)?.isBeingDeleted === false);
  if (shown.length === 0) return;
  updateAll(shown, isFinal ? { isSaving: true } : { isBeingDeleted: true });
  if (isFinal) {
    finish(shown);
    return;
  }
  startUndoCountdown({
    label: translate(shown.length > 1 ? 'chat:deleted_chats' : 'chat:deleted_chat'),
    onUndo: () => showAgain(shown),
    onEnd: () => finish(shown),
  });
}

/**
 * Deletes chats on the service. If some of them no longer exist, the service may refuse the whole request. Then the
 * request is sent again for the others.
 */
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

/**
 * Deletes chats on the service, and then on the page. If that fails, shows them again. What the user types in such a
 * chat meanwhile moves to the new chat.
 */
async function finish(keys: readonly string[]): Promise<void> {
  // During the time for undoing, the user may have deleted the folder, and with it these chats.
  const chats = keys.flatMap((key) => findChat(key) ?? []);
  if (chats.length === 0) return;
  const ids = chats.map(({ id }) => id);
  rememberDeletions(ids);
  try {
    await dropDrafts(chats, deleteOnService(ids), () => newChatOf(ROOT_FOLDER_ID).key);
    removeChats(keys);
  } catch (failure) {
    showAgain(keys);
    toastFailure(failure);
  } finally {
    forgetDeletions(ids);
  }
}

// Deleted chats are hidden at once, and gone only when the time for undoing has passed.
import { orFind } from '~/foundation/http/lookFor';
import { translate } from '~/foundation/shell/language';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { startUndoCountdown } from '~/foundation/ui/toasts/undoCountdown';
import { deleteChatsRequest } from '../chatApi';
import { ROOT_FOLDER_ID } from '../chatIds';
import { chatStore, removeChats, updateChat } from '../chatStore';
import { dropDrafts } from '../drafts/dropDrafts';
import { giveUpAnswer } from '../sending/answers';
import { isChatGone } from '../sending/messageApi';
import { forgetDeletions, rememberDeletions } from './deletionsUnderWay';

const hide = (ids: readonly number[], isBeingDeleted: boolean): void => {
  for (const id of ids) updateChat({ id, folderId: ROOT_FOLDER_ID }, { isBeingDeleted });
};

/** `isFinal` for chats that the user was asked about before. */
export function deleteChats(ids: readonly number[], { isFinal = false } = {}): void {
  const { chats } = chatStore.getState();
  const chatIds = ids.filter((id) => chats.get(id)?.isBeingDeleted === false);
  if (chatIds.length === 0) return;
  hide(chatIds, true);
  if (isFinal) {
    finish(chatIds);
    return;
  }
  startUndoCountdown({
    label: translate(chatIds.length > 1 ? 'chat:deleted_chats' : 'chat:deleted_chat'),
    onUndo: () => hide(chatIds, false),
    onEnd: () => finish(chatIds),
  });
}

async function finish(chatIds: readonly number[]): Promise<void> {
  // A folder may have taken them along.
  const ids = chatIds.filter((id) => chatStore.getState().chats.has(id));
  if (ids.length === 0) return;
  rememberDeletions(ids);
  try {
    const areGone = async () => (await Promise.all(ids.map(isChatGone))).every(Boolean) || undefined;
    await dropDrafts(ids, orFind(deleteChatsRequest(ids), areGone));
    ids.forEach(giveUpAnswer);
    removeChats(ids);
  } catch (failure) {
    hide(ids, false);
    toastFailure(failure);
  } finally {
    forgetDeletions(ids);
  }
}

// Chats that another window or device has deleted while they were open here. Each stays until its user leaves it or asks
// there; then what is written in it goes on in the new chat.
import { editKeyOf } from '~/messages/composer/composerDraft';
import { ROOT_FOLDER_ID } from './chatIds';
import { findChat, isBusy, removeChats } from './chatStore';
import { passOnDraft } from './drafts/dropDrafts';
import { passOnEdits } from './drafts/keepDrafts';
import { hasRoomForDraft } from './drafts/wholeDraft';
import { currentChat, newChatOf } from './openedChat';
import { isChatGone } from './sending/messageApi';
import type { Chat } from './types';

const goneKeys = new Set<string>();

export const noteGone = (key: string): void => void goneKeys.add(key);

export function giveToNewChat({ id, key }: Pick<Chat, 'id' | 'key'>, nextKey = newChatOf(ROOT_FOLDER_ID).key): void {
  void passOnDraft(key, nextKey);
  // Half an edit of what the service never had is known by nothing but its message.
  const own = findChat(key)?.messages.filter(({ messageId }) => messageId === undefined) ?? [];
  for (const edit of own.map(editKeyOf)) if (!hasRoomForDraft(edit)) void passOnDraft(edit, nextKey);
  removeChats([key]);
  void passOnEdits(id, nextKey);
}

/** For whoever opens a chat: he has left the others. */
export async function leaveGoneChats(openKey: string): Promise<void> {
  for (const key of [...goneKeys]) {
    const chat = findChat(key);
    if (key === openKey || (chat && isBusy(chat))) continue;
    goneKeys.delete(key);
    // Something between us and the service may have said so for a moment.
    if (!chat || !(await isChatGone(chat.id))) continue;
    // He may be back there already.
    if (currentChat().key === key) noteGone(key);
    else if (findChat(key)) giveToNewChat(chat);
  }
}

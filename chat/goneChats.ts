// Chats that another window or device has deleted while they were open here. Each stays until its user leaves it or asks
// there; then what is written in it goes on in the new chat.
import { ROOT_FOLDER_ID } from './chatIds';
import { findChat, isBusy, removeChats } from './chatStore';
import { passOnDraft } from './drafts/dropDrafts';
import { passOnEdits } from './drafts/keepDrafts';
import { newChatOf } from './openedChat';
import type { Chat } from './types';

const goneKeys = new Set<string>();

export const noteGone = (key: string): void => void goneKeys.add(key);

export function giveToNewChat({ id, key }: Pick<Chat, 'id' | 'key'>, nextKey = newChatOf(ROOT_FOLDER_ID).key): void {
  void passOnDraft(key, nextKey);
  removeChats([key]);
  void passOnEdits(id, nextKey);
}

/** For whoever opens a chat: he has left the others. */
export function leaveGoneChats(openKey: string): void {
  for (const key of goneKeys) {
    const chat = findChat(key);
    if (key === openKey || (chat && isBusy(chat))) continue;
    goneKeys.delete(key);
    if (chat) giveToNewChat(chat);
  }
}

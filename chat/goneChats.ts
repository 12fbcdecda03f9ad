// Chats that another window or device has deleted while they were open here. Each stays until its user leaves it or asks
// there; then what is written in it goes on in the new chat.
import { editDraftKeyOf } from '~/messages/composer/composerDraft';
import { fetchNewestAssistants } from './assistants/assistantCreation';
import { openChat } from './chatAddress';
import { ROOT_FOLDER_ID } from './chatIds';
import { chatWithId, findChat, isBusy, registerChat, removeChats } from './chatStore';
import { moveDraftToChat } from './drafts/dropDrafts';
import { moveOrphanedEdits } from './drafts/keepDrafts';
import { hasRoomForDraft } from './drafts/wholeDraft';
import { normalizeChat } from './normalize';
import { currentChat, newChatOf } from './openedChat';
import { isChatGone } from './sending/messageApi';
import type { Chat } from './types';

const goneKeys = new Set<string>();

export const noteChatGone = (key: string): void => void goneKeys.add(key);

export function removeChatAndMoveDraft(
  { id, key }: Pick<Chat, 'id' | 'key'>,
  nextKey = newChatOf(ROOT_FOLDER_ID).key,
): void {
  void moveDraftToChat(key, nextKey);
  // Half an edit of what the service never had is known by nothing but its message.
  const own = findChat(key)?.messages.filter(({ messageId }) => messageId === undefined) ?? [];
  for (const edit of own.map(editDraftKeyOf)) if (!hasRoomForDraft(edit)) void moveDraftToChat(edit, nextKey);
  removeChats([key]);
  void moveOrphanedEdits(id, nextKey);
}

/** An assistant whose chat was cleared goes on in another one, and so does its user. */
export async function replaceGoneChat(chat: Chat): Promise<void> {
  const { key, assistant } = chat;
  const assistants = assistant ? await fetchNewestAssistants().catch(() => []) : [];
  const found = assistants.find(({ id, chatContextId }) => id === assistant?.id && chatContextId !== chat.id);
  if (!found) return removeChatAndMoveDraft(chat);
  const { chatContextId: id, name: title, model } = found;
  const next = chatWithId(id) ?? normalizeChat({ id, title, model, assistant: found });
  if (!chatWithId(id)) registerChat(next);
  if (currentChat().key === key) openChat({ chatId: id }, { inPlace: true });
  removeChatAndMoveDraft(chat, next.key);
}

/** For whoever opens a chat: he has left the others. */
export async function removeGoneChats(openKey: string): Promise<void> {
  for (const key of [...goneKeys]) {
    const chat = findChat(key);
    if (key === openKey || (chat && isBusy(chat))) continue;
    goneKeys.delete(key);
    // Something between us and the service may have said so for a moment.
    if (!chat || !(await isChatGone(chat.id))) continue;
    // He may be back there already.
    if (currentChat().key === key) noteChatGone(key);
    else if (findChat(key)) await replaceGoneChat(chat);
  }
}

// Chats that were deleted in another browser tab or on another device while they were open here. Such a chat stays
// until the user leaves it or asks a question there. Then its drafts move to a new chat.
import { editDraftKeyOf } from '~/messages/composer/composerDraft';
import { fetchNewestAssistants } from '../assistants/assistantCreation';
import { openChat } from '../chatAddress';
import { ROOT_FOLDER_ID } from '../chatIds';
import { chatWithId, findChat, isBusy, removeChats } from '../chatStore';
import { moveDraftToChat } from '../drafts/dropDrafts';
import { moveOrphanedEdits } from '../drafts/keepDrafts';
import { registerChat } from '../drafts/registerChat';
import { hasRoomForDraft } from '../drafts/wholeDraft';
import { isChatGone } from '../messageApi';
import { normalizeChat } from '../normalize';
import { currentChat, newChatOf } from '../openedChat';
import type { Chat } from '../types';

const goneKeys = new Set<string>();

/** Remembers that another browser tab or device has deleted this chat. `removeGoneChats` removes it later. */
export const noteChatGone = (key: string): void => void goneKeys.add(key);

/** Removes a chat from the page, and moves its drafts to another chat. */
export function removeChatAndMoveDraft(
  { id, key }: Pick<Chat, 'id' | 'key'>,
  nextKey = newChatOf(ROOT_FOLDER_ID).key,
): void {
  void moveDraftToChat(key, nextKey);
  // If a message has no service id, the draft of its edit can be found only through the message. So this draft must
  // move before the chat is removed.
  const own = findChat(key)?.messages.filter(({ messageId }) => messageId === undefined) ?? [];
  for (const edit of own.map(editDraftKeyOf)) if (!hasRoomForDraft(edit)) void moveDraftToChat(edit, nextKey);
  removeChats([key]);
  void moveOrphanedEdits(id, nextKey);
}

/**
 * Removes a chat that another browser tab or device has deleted, and moves its drafts to the new chat of its folder,
 * which opens if the removed chat was open. But if another device has cleared the chat of an assistant, the assistant
 * has a new chat. Then the drafts move there, and if the old chat is open, the assistant's new chat is opened instead.
 */
export async function replaceGoneChat(chat: Chat): Promise<void> {
  const { key, assistant } = chat;
  const assistants = assistant ? await fetchNewestAssistants().catch(() => []) : [];
  const found = assistants.find(({ id, chatContextId }) => id === assistant?.id && chatContextId !== chat.id);
  if (!found) return removeChatAndMoveDraft(chat, newChatOf(chat.folderId).key);
  const { chatContextId: id, name: title, model } = found;
  const next = chatWithId(id) ?? normalizeChat({ id, title, model, assistant: found });
  if (!chatWithId(id)) registerChat(next);
  if (currentChat().key === key) openChat({ chatId: id }, { inPlace: true });
  removeChatAndMoveDraft(chat, next.key);
}

/**
 * Removes the chats that another browser tab or device has deleted. The open chat stays, and so do chats that await an
 * answer.
 */
export async function removeGoneChats(openKey: string): Promise<void> {
  for (const key of [...goneKeys]) {
    const chat = findChat(key);
    if (key === openKey || (chat && isBusy(chat))) continue;
    goneKeys.delete(key);
    // The status 404, by which this chat was found to be deleted, may have come from a server between the client and
    // the service. So the client checks again.
    if (!chat || !(await isChatGone(chat.id))) continue;
    // If the user has returned to this chat meanwhile, it is removed later.
    if (currentChat().key === key) noteChatGone(key);
    else if (findChat(key)) await replaceGoneChat(chat);
  }
}

// A question is edited in its place, on phones in the composer. Its new text takes the place of everything from it on.
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import type { ChatMessage } from '~/messages/types';
import { findChat, isBusy, updateChat, updateSend } from '../chatStore';
import { IDLE } from '../newChat';
import { type SendOptions, submit } from '../sending/submit';
import type { Chat, ChatPlace } from '../types';
import { beginEditInComposer, endEditInComposer } from './composerEdit';
import { deleteMarkedMessages } from './deleteMessages';
import { markForEdit } from './messageMarks';

export function editQuestion(place: ChatPlace, message: ChatMessage): void {
  const chat = findChat(place);
  if (!chat || isBusy(chat) || chat.isDeletingMessages || message.isAssistant) return;
  if (isMobileUserAgent()) beginEditInComposer(chat.key, message.text);
  updateChat(place, ({ messages }) => ({ messages: markForEdit(messages, message) }));
}

export async function sendEdited(place: ChatPlace, text: string, options?: SendOptions): Promise<void> {
  const chat = findChat(place);
  if (!chat || isBusy(chat) || !text.trim()) return;
  if (await makeRoomForEdited(chat)) await submit(chat, { ...options, text, attachments: IDLE.lastAttachments });
}

/** False when the edited message could not be deleted: then nothing may be sent in its place. */
export async function makeRoomForEdited(chat: Chat): Promise<boolean> {
  if (!chat.messages.some(({ isEditing }) => isEditing)) return true;
  updateSend(chat, { isAwaitingAnswer: true });
  const isGone = await deleteMarkedMessages(chat);
  updateSend(chat, { isAwaitingAnswer: false });
  if (isGone) endEditInComposer(chat.key);
  return isGone;
}

import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { translate } from '~/foundation/shell/language';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { fillComposer } from '~/messages/composer/composerDraft';
import { hasAttachments, NO_ATTACHMENTS, takeAttachments } from '../attachments/attachments';
import { findChat, isBusy } from '../chatStore';
import { makeRoomForEdited } from '../editing/editQuestion';
import type { Chat, ChatPlace } from '../types';
import { returnDraft, type SendOptions, submit } from './submit';

/** The chat, unless an answer is awaited there: then the text waits in the composer. */
function freeChat(place: ChatPlace, text: string): Chat | undefined {
  const chat = findChat(place);
  if (!chat || !isBusy(chat)) return chat;
  toasts.attentionToast(translate('chat:wait_last_message'));
  fillComposer(text, chat.key);
  return undefined;
}

/** Sends what the user has written and attached. Resolves when the answer is complete. */
export async function sendMessage(place: ChatPlace, text: string, options?: SendOptions): Promise<void> {
  const chat = freeChat(place, text);
  if (!chat) return;
  const attachments = takeAttachments(chat.key);
  if (!text.trim() && !hasAttachments(attachments)) return;
  const draft = { ...options, text, attachments };
  // On phones the composer is where a message is edited.
  const pictures = isMobileUserAgent() ? await makeRoomForEdited(chat, text) : [];
  if (!pictures) returnDraft(chat, draft);
  else
    await submit(chat, { ...draft, attachments: { ...attachments, pictures: [...pictures, ...attachments.pictures] } });
}

/** Sends a text that the page has offered. What the user has written, attached or begun to edit waits. */
export async function sendOffered(place: ChatPlace, text: string, options?: SendOptions): Promise<void> {
  const chat = freeChat(place, text);
  if (chat) await submit(chat, { ...options, text, attachments: NO_ATTACHMENTS });
}

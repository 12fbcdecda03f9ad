import type { ChatMessage } from '~/messages/types';
import { isSpeaking, toggleReading } from '~/voice/readAloud';
import { fetchMessageSpeech } from '~/voice/voiceApi';
import { findChat, isBusy } from '../chatStore';
import { fetchMissingMessageIds } from '../sending/storedMessages';

/**
 * Reads a message aloud, or stops reading. A question that the user has spoken is played as it was recorded. While the
 * chat awaits an answer, reading can only be stopped.
 */
export function toggleMessageSpeech(key: string, message: ChatMessage): void {
  const chat = findChat(key);
  if (!chat || (isBusy(chat) && !isSpeaking())) return;
  toggleReading(message.id, async () => {
    if (message.messageId !== undefined && message.speechUrl) return message.speechUrl;
    if (message.messageId === undefined) await fetchMissingMessageIds(key);
    const latest = findChat(key)?.messages.find(({ id }) => id === message.id);
    if (latest?.messageId === undefined) throw new Error('The service does not have this message.');
    return fetchMessageSpeech(latest.messageId);
  });
}

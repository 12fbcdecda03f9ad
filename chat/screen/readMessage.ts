import type { ChatMessage } from '~/messages/types';
import { isSpeaking, toggleReading } from '~/voice/readAloud';
import { speakMessage } from '~/voice/voiceApi';
import { findChat, isBusy } from '../chatStore';
import { learnMessageIds } from '../sending/storedMessages';

/** Has the service speak a message, or stops it. What the user once said is heard as it was said. */
export function readMessage(key: string, message: ChatMessage): void {
  const chat = findChat(key);
  if (!chat || (isBusy(chat) && !isSpeaking())) return;
  toggleReading(message.id, async () => {
    if (message.messageId !== undefined && message.speechUrl) return message.speechUrl;
    if (message.messageId === undefined) await learnMessageIds(key);
    const latest = findChat(key)?.messages.find(({ id }) => id === message.id);
    if (latest?.messageId === undefined) throw new Error('The service does not have this message.');
    return speakMessage(latest.messageId);
  });
}

import { announceAnswer } from '~/messages/message/announceAnswer';
import type { ChatMessage } from '~/messages/types';
import { modelNameOf } from '~/models/modelNames';
import { areSeveralChatsOnScreen, isChatOnScreen } from '../chatsOnScreen';

/** Has a screen reader say a complete answer. One in a chat that no window shows has its mark in the list. */
export function announceIfOnScreen(key: string, answer: ChatMessage | undefined): void {
  if (!answer || !isChatOnScreen(key)) return;
  announceAnswer(answer, areSeveralChatsOnScreen() && answer.chatModel ? modelNameOf(answer.chatModel) : undefined);
}

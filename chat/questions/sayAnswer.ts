import { announceAnswer } from '~/messages/message/announceAnswer';
import type { ChatMessage } from '~/messages/types';
import { modelNameOf } from '~/models/modelNames';
import { areSeveralInSight, isInSight } from '../chatsInSight';

/** Has a screen reader say a complete answer. One in a chat that no window shows has its mark in the list. */
export function sayAnswer(key: string, answer: ChatMessage | undefined): void {
  if (!answer || !isInSight(key)) return;
  announceAnswer(answer, areSeveralInSight() && answer.chatModel ? modelNameOf(answer.chatModel) : undefined);
}

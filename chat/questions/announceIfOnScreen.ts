import { announceAnswer } from '~/messages/message/announceAnswer';
import type { ChatMessage } from '~/messages/types';
import { modelNameOf } from '~/models/modelNames';
import { areSeveralChatsOnScreen, isChatOnScreen } from '../chatsOnScreen';

/**
 * Makes screen readers read out the beginning of a new message of the model. Does nothing if its chat isn't on screen.
 */
export function announceIfOnScreen(key: string, answer: ChatMessage | undefined): void {
  if (!answer || !isChatOnScreen(key)) return;
  announceAnswer(answer, areSeveralChatsOnScreen() && answer.chatModel ? modelNameOf(answer.chatModel) : undefined);
}

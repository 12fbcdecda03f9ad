import { PromptPicker } from '~/prompts/PromptPicker';
import { changePrompt } from '../changes/chatChanges';
import { NEW_CHAT_ID } from '../chatIds';
import type { Chat } from '../types';

/** The saved prompt that stands before the chat's messages. */
export const ChatPrompt = ({ chat }: { chat: Chat }) => (
  <PromptPicker
    promptId={chat.promptId}
    prompt={chat.prompt}
    onPick={(prompt) => changePrompt(chat.key, prompt)}
    canCreate
    canUnassignPrompt={chat.id !== NEW_CHAT_ID}
  />
);

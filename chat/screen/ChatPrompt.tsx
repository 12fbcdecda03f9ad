import { PromptPicker } from '~/prompts/PromptPicker';
import { changePrompt } from '../changes/chatChanges';
import { NEW_CHAT_ID } from '../chatIds';
import type { Chat } from '../types';

/** Lets the user choose the saved prompt that applies to all messages of the chat. */
export const ChatPrompt = ({ chat }: { chat: Chat }) => (
  <PromptPicker
    promptId={chat.promptId}
    prompt={chat.prompt}
    onPick={(prompt) => changePrompt(chat.key, prompt)}
    canCreate
    canUnassignPrompt={chat.id !== NEW_CHAT_ID}
  />
);

// Removes deleted prompts from the chats and folders of this page, because the service refuses to create a chat with a
// deleted prompt.
import { getPrompts } from '~/prompts/promptApi';
import { promptStore } from '~/prompts/promptStore';
import type { Prompt } from '~/prompts/types';
import { chatStore } from '../chatStore';
import type { Chat, Folder } from '../types';

function removePrompt(id: number): void {
  const withoutPrompt = <Owner extends Chat | Folder>(owner: Owner): Owner =>
    owner.promptId === id ? { ...owner, promptId: null, prompt: null } : owner;
  chatStore.setState(({ chats, folders }) => ({
    chats: new Map([...chats].map(([key, chat]) => [key, withoutPrompt(chat)])),
    folders: folders.map(withoutPrompt),
  }));
}

// The user has deleted a prompt on this page.
promptStore.subscribe(({ prompts, deletingId }, { prompts: earlier }) => {
  const has = (list: readonly Prompt[]) => list.some(({ id }) => id === deletingId);
  if (deletingId !== null && has(earlier) && !has(prompts)) removePrompt(deletingId);
});

/** Removes a prompt here if another browser tab or device has deleted it. Resolves with whether this is the case. */
export async function removePromptIfDeleted(id: number | null): Promise<boolean> {
  if (id === null) return false;
  const prompts = await getPrompts().catch(() => undefined);
  const isDeleted = prompts !== undefined && !prompts.some((prompt) => prompt.id === id);
  if (isDeleted) removePrompt(id);
  return isDeleted;
}

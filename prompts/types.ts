/** A permanent instruction. The service puts it before every message of the chats to which it is assigned. */
export interface Prompt {
  id: number;
  /** The original text. The service's own prompts are written in Russian. */
  text: string;
  /** The English translation. Only the service's own prompts have one. */
  textEn?: string | null;
  /** Available to all users, so nobody can delete it. */
  isCommon?: boolean;
  category?: string;
}

export interface PromptPickerProps {
  promptId: number | null;
  /** The prompt of the chat or folder. Shown only if no saved prompt with the id `promptId` has loaded. */
  prompt: Prompt | null;
  /** Called with the prompt that the user chooses for the chat or folder. Null removes the present prompt. */
  onPick: (prompt: Prompt | null) => unknown;
  /** Lets the user create a prompt, which is assigned at once. */
  canCreate?: boolean;
  canUnassignPrompt?: boolean;
}

/** A standing instruction. The service puts it before every message of the chats that have it. */
export interface Prompt {
  id: number;
  /** As its author wrote it; the service's own prompts are written in Russian. */
  text: string;
  /** Only the service's own prompts have one. */
  textEn?: string;
  /** Offered to everyone: nobody can delete it. */
  isCommon?: boolean;
  category?: string;
}

export interface PromptPickerProps {
  promptId: number | null;
  /** Stands in for the saved prompts, which are loaded when they are first looked for. */
  prompt: Prompt | null;
  /** Null takes the prompt off. */
  onPick: (prompt: Prompt | null) => unknown;
  /** A new prompt is picked at once. */
  canCreate?: boolean;
  canUnassignPrompt?: boolean;
}

// Whether the assistant editor is open, and for which assistant.
import { create } from 'zustand';

interface EditorState {
  isOpen: boolean;
  /** The chat of the assistant to edit. If this is undefined, the editor creates an assistant. */
  chatKey?: string;
}

/** Holds whether the assistant editor is open, and for which chat. */
export const editorState = create<EditorState>(() => ({ isOpen: false }));

/** Opens the editor for the assistant of a chat, or without `chatKey` for a new assistant. */
export const openAssistantEditor = (chatKey?: string): void => editorState.setState({ isOpen: true, chatKey });
export const closeAssistantEditor = (): void => editorState.setState({ isOpen: false });

/**
 * Returns a function that tells whether the user has left the editor since this call. Slow requests need it, because
 * the editor may already be open for another assistant.
 */
export function createEditorLeftCheck(): () => boolean {
  const opening = editorState.getState();
  return () => editorState.getState() !== opening;
}

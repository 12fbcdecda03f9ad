// Whether the assistant editor is open, and for which assistant.
import { create } from 'zustand';

interface EditorState {
  isOpen: boolean;
  /** The chat of the assistant to edit. Without it, the editor creates an assistant. */
  chatKey?: string;
}

export const editorState = create<EditorState>(() => ({ isOpen: false }));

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

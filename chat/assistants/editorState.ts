// Whether the assistant editor is open, and on whom.
import { create } from 'zustand';

interface EditorState {
  isOpen: boolean;
  /** Without a chat a new assistant comes of it. */
  chatKey?: string;
}

export const editorState = create<EditorState>(() => ({ isOpen: false }));

export const openAssistantEditor = (chatKey?: string): void => editorState.setState({ isOpen: true, chatKey });
export const closeAssistantEditor = (): void => editorState.setState({ isOpen: false });

/** For what takes a while: returns whether the user has left the editor since, and may have opened the next one. */
export function createEditorLeftCheck(): () => boolean {
  const opening = editorState.getState();
  return () => editorState.getState() !== opening;
}

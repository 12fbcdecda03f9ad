// Whether the assistant editor is open, and on whom.
import { create } from 'zustand';

interface EditorState {
  isOpen: boolean;
  /** Without a chat a new assistant comes of it. */
  chatId?: number;
}

export const editorState = create<EditorState>(() => ({ isOpen: false }));

export const openAssistantEditor = (chatId?: number): void => editorState.setState({ isOpen: true, chatId });
export const closeAssistantEditor = (): void => editorState.setState({ isOpen: false });

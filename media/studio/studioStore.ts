// What the chat page must know of the image studio, even while the studio is closed. The chat page always loads this
// file, so the file imports little.
import { create } from 'zustand';
import { IMAGE_CHAT_ID } from '~/foundation/config/appConstants';

/** The key of the studio's draft, which is stored like the draft of a chat. */
export const STUDIO_DRAFT_KEY = String(IMAGE_CHAT_ID);

interface StudioState {
  isOpen: boolean;
  /** A picture was finished, or is late, and the user hasn't opened the studio since then. */
  hasUnread: boolean;
}

/** Tells whether the studio is open, and whether it shows something that the user hasn't seen yet. */
export const studioStore = create<StudioState>(() => ({ isOpen: false, hasUnread: false }));

/** Marks the studio as open. Call this when it opens. The returned function marks the studio as closed. */
export function markStudioOpen(): () => void {
  studioStore.setState({ isOpen: true, hasUnread: false });
  return () => studioStore.setState({ isOpen: false });
}

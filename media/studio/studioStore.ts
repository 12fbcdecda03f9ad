// What the chat page shows of the studio while that is closed. So it brings no other code along.
import { create } from 'zustand';
import { IMAGE_CHAT_ID } from '~/foundation/config/appConstants';

/** The words of the next request stand among those of the chats, and outlive the page as they do. */
export const STUDIO_DRAFT_KEY = String(IMAGE_CHAT_ID);

interface StudioState {
  isOpen: boolean;
  /** A picture was finished while the studio was closed. */
  hasUnread: boolean;
}

export const studioStore = create<StudioState>(() => ({ isOpen: false, hasUnread: false }));

export function markStudioOpen(): () => void {
  studioStore.setState({ isOpen: true, hasUnread: false });
  return () => studioStore.setState({ isOpen: false });
}

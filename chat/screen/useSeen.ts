import { useLayoutEffect } from 'react';
import { updateChat } from '../chatStore';
import type { Chat } from '../types';

/** For a window that shows the chat: an answer that is on screen is no news. */
export function useSeen({ key, hasUnreadMessage }: Chat): void {
  useLayoutEffect(() => {
    if (hasUnreadMessage) updateChat(key, { hasUnreadMessage: false });
  }, [key, hasUnreadMessage]);
}

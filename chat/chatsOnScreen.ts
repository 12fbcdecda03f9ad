// The chats that are on screen. Their new answers count as seen, and are announced for screen readers.
import { useLayoutEffect } from 'react';
import { updateChat } from './chatStore';
import type { Chat } from './types';

const keysOnScreen: string[] = [];

export const isChatOnScreen = (key: string): boolean => keysOnScreen.includes(key);
export const areSeveralChatsOnScreen = (): boolean => keysOnScreen.length > 1;

/** Marks a chat as being on screen, and removes its mark for unread answers. */
export function useMarkAsOnScreen({ key, hasUnreadMessage }: Chat): void {
  useLayoutEffect(() => {
    keysOnScreen.push(key);
    return () => void keysOnScreen.splice(keysOnScreen.indexOf(key), 1);
  }, [key]);

  useLayoutEffect(() => {
    if (hasUnreadMessage) updateChat(key, { hasUnreadMessage: false });
  }, [key, hasUnreadMessage]);
}

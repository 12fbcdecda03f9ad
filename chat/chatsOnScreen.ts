// The chats that windows show now: what arrives there is seen, and said to whoever listens.
import { useLayoutEffect } from 'react';
import { updateChat } from './chatStore';
import type { Chat } from './types';

const keysOnScreen: string[] = [];

export const isChatOnScreen = (key: string): boolean => keysOnScreen.includes(key);
export const areSeveralChatsOnScreen = (): boolean => keysOnScreen.length > 1;

/** For a window that shows the chat: an answer that is on screen is no news. */
export function useMarkAsOnScreen({ key, hasUnreadMessage }: Chat): void {
  useLayoutEffect(() => {
    keysOnScreen.push(key);
    return () => void keysOnScreen.splice(keysOnScreen.indexOf(key), 1);
  }, [key]);

  useLayoutEffect(() => {
    if (hasUnreadMessage) updateChat(key, { hasUnreadMessage: false });
  }, [key, hasUnreadMessage]);
}

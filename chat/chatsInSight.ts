// The chats that windows show now: what arrives there is seen, and said to whoever listens.
import { useLayoutEffect } from 'react';
import { updateChat } from './chatStore';
import type { Chat } from './types';

const keysInSight: string[] = [];

export const isInSight = (key: string): boolean => keysInSight.includes(key);
export const areSeveralInSight = (): boolean => keysInSight.length > 1;

/** For a window that shows the chat: an answer that is on screen is no news. */
export function useSeen({ key, hasUnreadMessage }: Chat): void {
  useLayoutEffect(() => {
    keysInSight.push(key);
    return () => void keysInSight.splice(keysInSight.indexOf(key), 1);
  }, [key]);

  useLayoutEffect(() => {
    if (hasUnreadMessage) updateChat(key, { hasUnreadMessage: false });
  }, [key, hasUnreadMessage]);
}

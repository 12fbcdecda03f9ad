import { useEffect } from 'react';
import { openNewChat } from './openNewChat';

/** Ctrl+K or Cmd+K opens a new chat. With another key beside them they mean something else. */
export function useNewChatKey(): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      // Other alphabets have another letter in its place.
      const isK = /^[a-z]$/i.test(event.key) ? event.key.toLowerCase() === 'k' : event.code === 'KeyK';
      const { metaKey, ctrlKey, shiftKey, altKey } = event;
      if (!isK || !(metaKey || ctrlKey) || shiftKey || altKey) return;
      // Under a dialog nobody would see it.
      if ((event.target as Element).closest?.('[role="dialog"]')) return;
      event.preventDefault();
      openNewChat();
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
}

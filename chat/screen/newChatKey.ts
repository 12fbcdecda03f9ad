import { useEffect } from 'react';
import { openNewChat } from './openNewChat';

/** Ctrl+K or Cmd+K opens a new chat. */
export function useNewChatKey(): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'k' || !(event.metaKey || event.ctrlKey)) return;
      // Under a dialog nobody would see it.
      if ((event.target as Element).closest?.('[role="dialog"]')) return;
      event.preventDefault();
      openNewChat();
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
}

import { useEffect } from 'react';
import { isCommandKey } from '~/foundation/ui/commandKey';
import { openNewChat } from '../openNewChat';

/** Ctrl+K or Cmd+K opens a new chat. */
export function useNewChatShortcut(): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!isCommandKey(event, 'k')) return;
      // Under a dialog nobody would see it.
      if ((event.target as Element).closest?.('[role="dialog"]')) return;
      event.preventDefault();
      openNewChat();
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
}

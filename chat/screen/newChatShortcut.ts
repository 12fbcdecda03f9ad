import { useEffect } from 'react';
import { isCommandKey } from '~/foundation/ui/commandKey';
import { openNewChat } from '../openNewChat';

/** Opens a new chat when the user presses Ctrl+K or Cmd+K. */
export function useNewChatShortcut(): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!isCommandKey(event, 'k')) return;
      // A dialog would hide the new chat.
      if ((event.target as Element).closest?.('[role="dialog"]')) return;
      event.preventDefault();
      openNewChat();
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
}

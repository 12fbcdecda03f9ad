import { useEffect } from 'react';
import { isCommandKey } from '~/foundation/ui/commandKey';
import { currentChat } from '../openedChat';
import { openNewChat } from '../openNewChat';

/** Opens the new chat of the open chat's folder when the user presses Ctrl+K or Cmd+K. */
export function useNewChatShortcut(): void {
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!isCommandKey(event, 'k')) return;
      // A dialog would hide the new chat.
      if ((event.target as Element).closest?.('[role="dialog"]')) return;
      event.preventDefault();
      openNewChat(currentChat().folderId);
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
}

// Moves chats between folders by dragging them with the mouse. On touch screens, the row's menu moves them.
import { type DragEvent, useState } from 'react';
import { moveChat } from '../../changes/chatChanges';
import { findChat } from '../../chatStore';
import type { Chat } from '../../types';

/** Returns the id of the folder under the mouse. The elements of the list have this id in `data-folder-id`. */
const folderUnder = ({ target }: DragEvent): number | null => {
  const place = (target as Element).closest<HTMLElement>('[data-folder-id]');
  return place ? Number(place.dataset.folderId) : null;
};

/** Returns the chat that the user drags, the folder under the mouse, and the event handlers for dragging. */
export function useChatDrag() {
  const [dragged, setDragged] = useState<Pick<Chat, 'key' | 'folderId'> | null>(null);
  const [targetFolderId, setTargetFolderId] = useState<number | null>(null);

  const end = () => {
    setDragged(null);
    setTargetFolderId(null);
  };

  const dragHandlers = {
    onDragStart(event: DragEvent) {
      const row = (event.target as Element).closest<HTMLElement>('[data-chat-key]');
      const chat = findChat(row?.dataset.chatKey ?? '');
      if (!chat?.id) return;
      event.dataTransfer.effectAllowed = 'copyMove';
      // The browser first takes a picture of the row, which follows the mouse. After that, the row can become
      // transparent.
      requestAnimationFrame(() => setDragged(chat));
    },
    onDragOver(event: DragEvent) {
      if (!dragged) return;
      const folderId = folderUnder(event);
      const isElsewhere = folderId !== null && folderId !== dragged.folderId;
      setTargetFolderId(isElsewhere ? folderId : null);
      if (!isElsewhere) return;
      event.preventDefault();
      event.dataTransfer.dropEffect = 'move';
    },
    onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
      if (!currentTarget.contains(relatedTarget as Node | null)) setTargetFolderId(null);
    },
    onDrop(event: DragEvent) {
      if (!dragged || targetFolderId === null) return;
      event.preventDefault();
      moveChat(dragged.key, targetFolderId);
      end();
    },
    onDragEnd: end,
  };

  return { dragged, targetFolderId, dragHandlers };
}

import { useLanguage } from '~/foundation/shell/language';
import { UndoToast } from '~/messages/UndoToast';
import { undoDeletion } from '../chatActions';
import { usePendingDeletions } from '../chatStore';

/** Deleted chats, for as long as they can be brought back. */
export function DeletionToasts() {
  const { t } = useLanguage();
  return usePendingDeletions().map(({ id, chatIds }) => (
    <UndoToast
      key={id}
      label={t(chatIds.length > 1 ? 'chat:deleted_chats' : 'chat:deleted_chat')}
      onUndo={() => undoDeletion(id)}
    />
  ));
}

/*
 * Draws a folder's row and decides how its deletion proceeds. Opening and closing is left to the
 * parent through onToggle, while the row itself remembers just whether a check for emptiness is
 * running. A folder being saved shows a spinner in place of its buttons.
 */
import { memo, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { Spinner } from '~/messages/Spinner';
import { checkFolderEmpty, deleteFolder } from '../../changes/folders';
import { openChat } from '../../chatAddress';
import type { Folder } from '../../types';
import { openListDialog } from '../listActivity';
import { ListIcon } from '../listIcons';
import styles from './FolderRow.module.css';

interface FolderRowProps {
  folder: Folder;
  isOpen: boolean;
  /**
   * As far as the page knows. It decides whether the check is worth making, not whether the folder
   * may go.
   */
  isEmpty: boolean;
  /** The open chat is in this folder, but the folder is closed and hides it. */
  hidesCurrent: boolean;
  onToggle: (folderId: number) => void;
}

/** Shows a folder in the chat list, with the buttons to open, edit and delete it. */
export const FolderRow = memo(function FolderRow({ folder, isOpen, isEmpty, hidesCurrent, onToggle }: FolderRowProps) {
  const { t } = useLanguage();
  const [isChecking, setIsChecking] = useState(false);

  const remove = async () => {
    // A second click during the check would start another one and could delete or ask twice.
    if (isChecking) return;
    // Shows the spinner just when a check follows. For a folder with chats this stays false and
    // the dialog opens without a wait.
    setIsChecking(isEmpty);
    // Deleting without a question needs both answers. If the page shows no chats but the check
    // returns false, the dialog asks first.
    const canDeleteAtOnce = isEmpty && (await checkFolderEmpty(folder.id));
    setIsChecking(false);
    if (canDeleteAtOnce) deleteFolder(folder.id);
    else openListDialog({ kind: 'deleteFolder', folder });
  };

  return (
    <div className={styles.row} data-hides-current={hidesCurrent || undefined}>
      <button type="button" className={styles.toggle} aria-expanded={isOpen} onClick={() => onToggle(folder.id)}>
        <ListIcon name={isOpen ? 'folderOpen' : 'folder'} size="18px" />
        <span className={styles.name}>{folder.name}</span>
      </button>
      {folder.isSaving ? (
        <span className={styles.saving}>
          <Spinner />
        </span>
      ) : (
        <span className={styles.actions}>
          <IconButton
            size={28}
            label={t('chat:change_folder_settings')}
            data-closes-drawer
            onClick={() => {
              openChat({ chatId: 0, folderId: folder.id, filter: 'all' });
              openListDialog({ kind: 'folder', folder });
            }}
          >
            <ListIcon name="rename" size="16px" />
          </IconButton>
          <IconButton size={28} label={t('common:delete')} data-once onClick={remove}>
            {isChecking ? <Spinner /> : <ListIcon name="trash" size="16px" />}
          </IconButton>
        </span>
      )}
    </div>
  );
});

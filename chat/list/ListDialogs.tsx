// The dialogs of the chat list. Only one is open at a time.
import { useState } from 'react';
import type { OpenStateProps } from '~/foundation/shell/DialogHost';
import { useLanguage } from '~/foundation/shell/language';
import { ConfirmModal } from '~/foundation/ui/controls/ConfirmModal';
import { deleteChats } from '../changes/deleteChats';
import { deleteFolder } from '../changes/folders';
import { FolderForm } from './FolderForm';
import styles from './ListDialogs.module.css';
import { closeListDialog, listState } from './listActivity';
import { ListIcon } from './listIcons';
import { restoreFocus } from './rows/keptFocus';
import { ShareDialog } from './ShareDialog';

/** Shows the dialog that the chat list has opened: for a folder, for a deletion, or with the link to a chat. */
export default function ListDialogs({ isOpen }: OpenStateProps) {
  const { t } = useLanguage();
  const dialog = listState((state) => state.dialog);
  // Keeps the last dialog's content while it fades out. The count is a key, so that each opening starts with new state.
  const [shown, setShown] = useState({ dialog, count: 0 });
  if (dialog && dialog !== shown.dialog) setShown({ dialog, count: shown.count + 1 });

  // A form's request may end after the user has closed the form and opened another dialog, which must stay open.
  const close = () => listState.getState().dialog === shown.dialog && closeListDialog();
  const frame = { isOpen, onClose: close };
  switch (shown.dialog?.kind) {
    case 'folder':
      return <FolderForm key={shown.count} {...frame} folder={shown.dialog.folder} />;
    case 'share':
      return <ShareDialog key={shown.count} {...frame} title={shown.dialog.title} link={shown.dialog.link} />;
    case 'deleteFolder': {
      const { id, name } = shown.dialog.folder;
      return (
        <ConfirmModal
          {...frame}
          returnFocusOnClose
          onCloseComplete={restoreFocus}
          title={t('chat:is_deleted_folder')}
          message={<Named names={[name]}>{t('chat:warning_message_folder')}</Named>}
          onConfirm={() => deleteFolder(id)}
        />
      );
    }
    case 'deleteAssistants': {
      const { chatKeys, names } = shown.dialog;
      return (
        <ConfirmModal
          {...frame}
          returnFocusOnClose
          onCloseComplete={restoreFocus}
          size="lg"
          title={t('common:warning')}
          message={<Named names={names}>{t('common:warning_delete_ask')}</Named>}
          yes={
            <>
              {t('common:yes')}&nbsp;
              <ListIcon name="trash" size="18px" />
            </>
          }
          onConfirm={() => deleteChats(chatKeys, { isFinal: true })}
        />
      );
    }
    default:
      return null;
  }
}

/** Shows the names of what will be deleted, and the question below them. */
const Named = ({ names, children }: { names: readonly string[]; children: string }) => (
  <>
    <b className={styles.names}>{names.join(', ')}</b>
    {children}
  </>
);

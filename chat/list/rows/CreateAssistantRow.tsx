/*
 * Draws a link that looks like a chat row but stands for no chat. A plain click opens the editor
 * without a chat key, and other clicks follow the link's address.
 */
import { useLanguage } from '~/foundation/shell/language';
import { openAssistantEditor } from '../../assistantEditorState';
import { chatHref } from '../../chatAddress';
import { ASSISTANT_CREATE_TAB_ID, ROOT_FOLDER_ID } from '../../chatIds';
import styles from './ChatRow.module.css';
import { isPlainClick } from './isPlainClick';

/** The row above the assistants that opens the form for a new one. */
export function CreateAssistantRow() {
  const { t } = useLanguage();
  return (
    <div className={`${styles.row} ${styles.tab}`}>
      <a
        href={chatHref({ id: ASSISTANT_CREATE_TAB_ID, folderId: ROOT_FOLDER_ID })}
        className={styles.link}
        data-closes-drawer
        data-test-id={`chat_row_${ASSISTANT_CREATE_TAB_ID}`}
        onClick={(event) => {
          // Without preventDefault a plain click would open the editor and also make the browser
          // leave for the address.
          if (!isPlainClick(event)) return;
          event.preventDefault();
          openAssistantEditor();
        }}
      >
        <span className={styles.mainTitle}>{t('chat:assistant_create')}</span>
      </a>
    </div>
  );
}

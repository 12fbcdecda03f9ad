/*
 * Draws a row as a real link, with marks for a busy tab and for unread results. The link's address
 * and the click handler share one `place`, so a plain click through `chooseChat` and a click left
 * to the browser lead to the same tab.
 */
import { useLanguage } from '~/foundation/shell/language';
import { AnimatedDots } from '~/foundation/ui/AnimatedDots';
import { chatHref } from '../../chatAddress';
import { ROOT_FOLDER_ID } from '../../chatIds';
import type { ChatTab } from '../../chatTab';
import { chooseChat } from '../listActions';
import styles from './ChatRow.module.css';
import { isPlainClick } from './isPlainClick';

interface TabRowProps {
  tab: ChatTab;
  isCurrent: boolean;
}

/** A row of the chat list that opens the tab for pictures or the tab for films, instead of a chat. */
export function TabRow({ tab: { id, titleIn, useStatus }, isCurrent }: TabRowProps) {
  const { t } = useLanguage();
  // This hook comes with the tab, so a mounted row must keep a tab whose `useStatus` calls the
  // same hooks in each render.
  const { isBusy, hasUnread } = useStatus();
  const place = { id, folderId: ROOT_FOLDER_ID };

  return (
    <div className={`${styles.row} ${styles.tab}`} data-current={isCurrent || undefined}>
      <a
        href={chatHref(place)}
        className={styles.link}
        aria-current={isCurrent ? 'page' : undefined}
        data-closes-drawer
        data-test-id={`chat_row_${id}`}
        onClick={(event) => {
          // Must come before `preventDefault`, otherwise a click with Ctrl held couldn't open a
          // new browser tab.
          if (!isPlainClick(event)) return;
          event.preventDefault();
          chooseChat(place);
        }}
      >
        <span className={styles.mainTitle}>{titleIn(t)}</span>
        {isBusy && (
          <span className={styles.dots}>
            <AnimatedDots />
          </span>
        )}
        {hasUnread && <span className={styles.unread} role="img" aria-label={t('chat:notification_message')} />}
      </a>
    </div>
  );
}

/*
 * Draws one chat as a link with its marks and buttons, and swaps the whole row for a text field
 * while the chat's key is in newTitles. The chat comes in through props, while renaming, the open
 * menu and the selection are read from listState, which the rows share. A plain click goes to
 * chooseChat and other clicks follow the link's address. Buttons do not change the chat
 * themselves: they call the list's actions or the chat changes, and the row shows the result when
 * it gets new props or state.
 */
import { type MouseEvent, memo } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { textDirection } from '~/foundation/shell/textDirection';
import { AnimatedDots } from '~/foundation/ui/AnimatedDots';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CheckboxCheckedIcon } from '~/foundation/ui/icons/CheckboxCheckedIcon';
import { CheckboxEmptyIcon } from '~/foundation/ui/icons/CheckboxEmptyIcon';
import { DotsVerticalIcon } from '~/foundation/ui/icons/DotsVerticalIcon';
import { Spinner } from '~/messages/Spinner';
import { openAssistantEditor } from '../../assistantEditorState';
import { pinChat } from '../../changes/chatChanges';
import { chatHref } from '../../chatAddress';
import { NEW_CHAT_ID } from '../../chatIds';
import type { ListedChat } from '../../chatLists';
import { CategoryIcon } from '../CategoryIcon';
import { chooseChat, deleteChatsOrConfirm } from '../listActions';
import { closeChatMenu, listState, openChatMenu, toggleChecked } from '../listActivity';
import { ListIcon } from '../listIcons';
import styles from './ChatRow.module.css';
import { isPlainClick } from './isPlainClick';
import { RenameField } from './RenameField';

interface ChatRowProps {
  chat: ListedChat;
  /** The filter in the page's address. The link contains it, so that a new browser tab shows the same list. */
  filter: string | null;
  isCurrent: boolean;
  /**
   * A browser lets links be dragged by default. The row passes a plain false when this is missing,
   * so that dragging has to be switched on.
   */
  isDraggable?: boolean;
  isDragged?: boolean;
  hasCategoryIcon?: boolean;
}

/** Shows a chat in the chat list, or the text field for its title while the user renames it. */
export const ChatRow = memo(function ChatRow(props: ChatRowProps) {
  const { chat, filter, isCurrent, isDraggable, isDragged, hasCategoryIcon } = props;
  const { t } = useLanguage();
  // The selectors here and below return a boolean for this one chat. A title typed in another row
  // changes the shared state but not this value, so this row need not render again.
  const isRenamed = listState(({ newTitles }) => newTitles.has(chat.key));
  const isMenuOpen = listState(({ menu }) => menu?.chatKey === chat.key);
  const isNew = chat.id === NEW_CHAT_ID;
  // The row of a new chat gets no checkbox. The hook stands left of `&&` so that it runs on every
  // render, whatever the chat is.
  const isSelecting = listState((state) => state.isSelecting) && !isNew;
  const { isAwaitingAnswer } = chat.send;
  // For display alone. The field for renaming gets chat.title itself, so an untitled chat starts
  // with an empty field and not with this label as its title.
  const title = chat.title || t('chat:new_chat');

  // Must stay below the hooks: React needs the same hooks in the same order when a row switches to
  // renaming and back.
  if (isRenamed) return <RenameField chatKey={chat.key} title={chat.title} />;

  const open = (event: MouseEvent) => {
    // Returning before preventDefault leaves a click with Ctrl to the browser, which can then open
    // the link in a new tab.
    if (!isPlainClick(event)) return;
    event.preventDefault();
    chooseChat(chat);
  };

  return (
    <div
      className={styles.row}
      data-chat-key={chat.key}
      data-folder-id={chat.folderId}
      data-current={isCurrent || undefined}
      data-dragged={isDragged || undefined}
      data-menu-open={isMenuOpen || undefined}
    >
      {isSelecting && <RowCheckbox chatKey={chat.key} title={title} />}
      <a
        href={chatHref(chat, filter)}
        className={styles.link}
        aria-current={isCurrent ? 'page' : undefined}
        data-closes-drawer
        data-test-id={`chat_row_${chat.id}`}
        draggable={Boolean(isDraggable)}
        onClick={open}
      >
        {hasCategoryIcon && <CategoryIcon category={chat.category} size="18px" />}
        <span className={isNew ? styles.mainTitle : styles.title} dir={textDirection(title)}>
          {title}
        </span>
        {isAwaitingAnswer && !isNew && (
          <span className={styles.dots}>
            <AnimatedDots />
          </span>
        )}
        {chat.hasUnreadMessage && !chat.isSaving && (
          <span className={styles.unread} role="img" aria-label={t('chat:notification_message')} />
        )}
      </a>
      {chat.isSaving && (
        <span className={styles.saving}>
          <Spinner />
        </span>
      )}
      {!isNew && !chat.isSaving && !isAwaitingAnswer && (
        <RowActions chat={chat} isSelecting={isSelecting} isMenuOpen={isMenuOpen} />
      )}
    </div>
  );
});

function RowCheckbox({ chatKey, title }: { chatKey: string; title: string }) {
  // Reduced to a boolean, so that checking one chat renders its own checkbox again and not those
  // of all rows.
  const isChecked = listState(({ checkedKeys }) => checkedKeys.includes(chatKey));
  return (
    <label className={styles.checkbox}>
      <input type="checkbox" checked={isChecked} aria-label={title} onChange={() => toggleChecked(chatKey)} />
      {isChecked ? <CheckboxCheckedIcon size="18px" /> : <CheckboxEmptyIcon size="18px" color="currentColor" />}
    </label>
  );
}

interface RowActionsProps {
  chat: ListedChat;
  isSelecting: boolean;
  /**
   * Comes from the row, which also marks itself with it, so that the row and the button's
   * aria-expanded agree. It also decides whether a click closes the menu or opens it at the
   * button.
   */
  isMenuOpen: boolean;
}

/**
 * The row leaves this out for a new chat, while saving and before the answer begins. During
 * selection just the pin remains, since deleting then goes through the checked chats. An assistant
 * has an edit button in place of pin and menu, so it can be deleted here but not renamed or
 * unpinned.
 */
function RowActions({ chat, isSelecting, isMenuOpen }: RowActionsProps) {
  const { t } = useLanguage();

  return (
    <>
      {chat.isPinned && !chat.assistant && (
        <IconButton size={28} className={styles.pin} label={t('chat:unpin')} onClick={() => pinChat(chat.key, false)}>
          <ListIcon name="pin" size="16px" />
        </IconButton>
      )}
      {!isSelecting && (
        <span className={styles.actions}>
          {chat.assistant && (
            <IconButton
              size={28}
              label={t('chat:assistant_edit')}
              data-closes-drawer
              data-test-id={`assistant_edit_${chat.id}`}
              onClick={() => openAssistantEditor(chat.key)}
            >
              <ListIcon name="rename" size="18px" />
            </IconButton>
          )}
          <IconButton size={28} label={t('common:delete')} data-once onClick={() => deleteChatsOrConfirm([chat.key])}>
            <ListIcon name="trash" size="18px" />
          </IconButton>
          {!chat.assistant && (
            <IconButton
              size={28}
              label={t('common:actions')}
              aria-haspopup="menu"
              aria-expanded={isMenuOpen}
              data-test-id={`chat_row_menu_${chat.id}`}
              onClick={({ currentTarget }) => (isMenuOpen ? closeChatMenu() : openChatMenu(chat.key, currentTarget))}
            >
              <DotsVerticalIcon size="18px" color="currentColor" />
            </IconButton>
          )}
        </span>
      )}
    </>
  );
}

// The list of chats and folders, beside the page or in a drawer.
import {
  type CSSProperties,
  type FocusEvent,
  type PointerEvent,
  Suspense,
  useCallback,
  useEffect,
  useMemo,
  useState,
} from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { localStore } from '~/foundation/native/storage';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { isDialogShown } from '~/foundation/ui/controls/openDialogs';
import { TooltipIconButton } from '~/foundation/ui/controls/TooltipIconButton';
import { lazyOptional } from '~/foundation/ui/lateParts/lazyPart';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { useIsNarrow } from '~/foundation/ui/screen';
import { readChatAddress, useChatAddress } from '../chatAddress';
import { keyOfChat } from '../chatKeys';
import { folderListName, type ListedChat, listNameOf } from '../chatLists';
import { chatStore } from '../chatStore';
import type { ChatTab } from '../chatTab';
import { openNewChat } from '../openNewChat';
import styles from './ChatList.module.css';
import { ChatMenu } from './ChatMenu';
import { EmptyList } from './EmptyList';
import { FilterBar } from './FilterBar';
import { chooseChat } from './listActions';
import { leaveList, openListDialog } from './listActivity';
import { ListIcon } from './listIcons';
import { withListRefresh } from './listRefreshCode';
import { loadShownList } from './loadChats';
import { ChatRow } from './rows/ChatRow';
import { CreateAssistantRow } from './rows/CreateAssistantRow';
import { FolderRow } from './rows/FolderRow';
import { restoreFocus } from './rows/keptFocus';
import { buildListRows, type ListRow, neighbourOf, placeOfFolder } from './rows/listRows';
import { MoreRow } from './rows/MoreRow';
import { TabRow } from './rows/TabRow';
import { useChatDrag } from './rows/useChatDrag';
import { useChatPreview } from './rows/useChatPreview';
import { WindowedRows } from './rows/WindowedRows';
import { type ChatListView, listView, useChatListView, useIsLoadingChats, useShownCategory } from './shownChats';

const ChatPreview = lazyOptional(() => import('./rows/ChatPreview'));

const ROW_HEIGHT = 36;
const TOUCH_ROW_HEIGHT = 44;

const markTouch = ({ currentTarget, pointerType }: PointerEvent) =>
  currentTarget.toggleAttribute('data-touched', pointerType === 'touch');

/**
 * Mark the list while the user taps it, until they use the mouse or the keyboard again. The styles of its rows then hide
 * the buttons that a mouse shows.
 */
const touchHandlers = {
  onPointerDownCapture: markTouch,
  onPointerMoveCapture: markTouch,
  onFocus({ currentTarget, target }: FocusEvent) {
    if (target.matches(':focus-visible')) currentTarget.removeAttribute('data-touched');
  },
};

interface ChatListProps {
  tabs: readonly ChatTab[];
  /** The list stands in a drawer, and no dialog covers the drawer. */
  isDrawerOnTop?: boolean;
}

/** Shows the user's chats and folders, and the tabs such as the image studio. The filters are above them. */
export function ChatList({ tabs, isDrawerOnTop = false }: ChatListProps) {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const isNarrow = useIsNarrow();
  const { chatId, folderId, filter, givenFilter } = useChatAddress();
  const view = useChatListView();
  const isLoading = useIsLoadingChats();
  const { openFolders, toggleFolder } = useOpenFolders();
  const { dragged, targetFolderId, dragHandlers } = useChatDrag();
  const { preview, previewHandlers } = useChatPreview(isNarrow || dragged !== null);
  const rows = useRows(view, openFolders);
  useAltArrows(isDrawerOnTop);
  useBackOnline(loadShownList);
  useEffect(() => leaveList, []);
  const category = useShownCategory();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of either opens another list.
  useEffect(() => void withListRefresh(({ refreshOpenedList }) => refreshOpenedList()), [filter, category]);
  const isEmpty = rows.length === 0;
  useEffect(() => {
    if (isEmpty) restoreFocus();
  }, [isEmpty]);

  const rowHeight = isNarrow ? TOUCH_ROW_HEIGHT : ROW_HEIGHT;
  const hasCategoryIcons = Boolean(user?.settings?.isAllowedToShowCategory) && filter !== 'assistant';
  const isCurrent = (chat: ListedChat) => chat.id === chatId && (chatId !== 0 || chat.folderId === folderId);
  const currentRow = rows.find((row) => 'chat' in row && isCurrent(row.chat));
  const target = targetFolderId === null ? null : placeOfFolder(rows, targetFolderId);
  const openFolder = view.folders.find(({ folder }) => folder.id === folderId && openFolders.includes(folder.id));
  // Never the chats of a closed folder, because the user doesn't see them.
  const selectable = (filter === 'all' && openFolder?.chats) || view.chats;

  const drawChat = (chat: ListedChat, isDraggable = false) => (
    <ChatRow
      chat={chat}
      filter={givenFilter}
      isCurrent={isCurrent(chat)}
      isDraggable={isDraggable}
      isDragged={chat.key === dragged?.key}
      hasCategoryIcon={hasCategoryIcons && chat.id !== 0}
    />
  );

  const drawRow = (row: ListRow) => {
    switch (row.kind) {
      case 'folder':
        return (
          <FolderRow
            folder={row.folder}
            isOpen={row.isOpen}
            isEmpty={row.isEmpty}
            hidesCurrent={!row.isOpen && row.folderId === folderId}
            onToggle={toggleFolder}
          />
        );
      case 'chat':
        return drawChat(row.chat, filter === 'all' && !isNarrow);
      case 'more':
        return <MoreRow folderId={row.folderId} isLoading={isLoading} />;
    }
  };

  return (
    <div
      className={styles.list}
      data-chat-list
      style={{ '--rowHeight': `${rowHeight}px` } as CSSProperties}
      {...touchHandlers}
      {...dragHandlers}
      {...previewHandlers}
    >
      <div className={styles.still}>
        <FilterBar
          filter={filter}
          canSelect={
            selectable.length + view.chats.length > 0 &&
            (filter === 'all' || filter === 'site' || filter === 'extension')
          }
          selectableKeys={() => selectable.map(({ key }) => key)}
        />
        {filter === 'all' && tabs.map((tab) => <TabRow key={tab.id} tab={tab} isCurrent={tab.id === chatId} />)}
        {filter === 'assistant' && <CreateAssistantRow />}
        {filter !== 'assistant' && filter !== 'extension' && (
          <div className={styles.newChat}>
            {drawChat(view.newChat)}
            {filter === 'all' && (
              <TooltipIconButton
                size={32}
                label={t('chat:folder_create')}
                openDelay={200}
                data-closes-drawer
                data-test-id="button_folder_create"
                onClick={() => {
                  // The new chat opens behind the dialog. `chooseChat` could also focus the message field. Then the
                  // user would type the folder's name into that field.
                  openNewChat();
                  openListDialog({ kind: 'folder' });
                }}
              >
                <ListIcon name="folderPlus" size="18px" />
              </TooltipIconButton>
            )}
          </div>
        )}
      </div>
      {!isEmpty ? (
        <WindowedRows
          rows={rows}
          rowHeight={rowHeight}
          label={t('common:chat')}
          currentKey={currentRow?.key ?? ''}
          keptKey={dragged?.key}
          backdrop={
            target && (
              <li
                aria-hidden="true"
                className={styles.target}
                style={{ top: target.first * rowHeight, height: target.count * rowHeight }}
              />
            )
          }
        >
          {drawRow}
        </WindowedRows>
      ) : (
        <div className={styles.still}>
          <EmptyList filter={filter} isLoading={isLoading} />
        </div>
      )}
      {dragged && dragged.folderId !== 0 && (
        <div className={styles.wayOut} data-folder-id={0} data-is-target={targetFolderId === 0 || undefined}>
          {t('chat:dragging_chat_from_folder')}
        </div>
      )}
      <ChatMenu />
      <Suspense>{preview && preview.chatKey !== keyOfChat(chatId) && <ChatPreview {...preview} />}</Suspense>
    </div>
  );
}

function useRows(view: ChatListView, openFolders: readonly number[]): ListRow[] {
  const { filter } = useChatAddress();
  const lists = chatStore((state) => state.lists);
  const category = useShownCategory();

  return useMemo(() => {
    const nameOf = (folderId: number) => (folderId ? folderListName(folderId) : listNameOf(filter, category));
    return buildListRows(view, {
      openFolders,
      hasFolders: filter === 'all',
      hasMore: (folderId) => lists[nameOf(folderId)]?.hasMore ?? false,
    });
  }, [view, lists, category, openFolders, filter]);
}

/** Returns the ids of the open folders, which the browser stores, and a function that opens or closes a folder. */
function useOpenFolders() {
  // Not `useLocalStorageState`, which returns the stored folders only after the list has scrolled to the open chat.
  const [openFolders, setOpenFolders] = useState(() => {
    const stored = localStore.readJson(storageKeys.OPEN_FOLDERS);
    return Array.isArray(stored) ? (stored as number[]) : [];
  });
  useEffect(() => localStore.setItem(storageKeys.OPEN_FOLDERS, JSON.stringify(openFolders)), [openFolders]);
  const toggleFolder = useCallback(
    (id: number) =>
      setOpenFolders((open) => (open.includes(id) ? open.filter((other) => other !== id) : [...open, id])),
    [],
  );
  return { openFolders, toggleFolder };
}

/**
 * Returns whether Alt with an arrow key moves the caret. On Apple's devices, it moves by a paragraph in a text field
 * that isn't empty.
 */
function movesCaret(target: EventTarget | null): boolean {
  const { value, selectionStart } = target as Partial<HTMLTextAreaElement>;
  return navigator.userAgent.includes('Mac') && Boolean(value) && typeof selectionStart === 'number';
}

/** Opens the next or the previous chat of the same folder when the user presses Alt with an arrow. */
function useAltArrows(isDrawerOnTop: boolean): void {
  useEffect(() => {
    const onKeyDown = ({ altKey, key, target }: KeyboardEvent) => {
      if (!altKey || (key !== 'ArrowDown' && key !== 'ArrowUp') || movesCaret(target)) return;
      // The user doesn't see the chat behind a dialog. The list's own drawer is registered as a dialog, too.
      if (!isDrawerOnTop && isDialogShown()) return;
      const address = readChatAddress();
      const chat = neighbourOf(address, listView(address.filter), key === 'ArrowDown' ? 1 : -1);
      if (chat) chooseChat(chat);
    };
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [isDrawerOnTop]);
}

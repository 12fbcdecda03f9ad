/*
 * Draws one popup menu for the chat that the shared list state names, next to the button stored
 * with it. The outer component waits for that state, and the inner one looks up the chat and the
 * folders in the chat store. Sharing, pinning and moving act on the chat at once, while renaming
 * is only started here, through the list state.
 */
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { truncateText } from '~/foundation/format/text';
import { useLanguage } from '~/foundation/shell/language';
import { PopupMenu, PopupMenuDivider, PopupMenuItem } from '~/foundation/ui/controls/PopupMenu';
import { moveChat, pinChat } from '../changes/chatChanges';
import { chatStore, useChat } from '../chatStore';
import { closeChatMenu, listState, startRenaming } from './listActivity';
import { ListIcon } from './listIcons';
import { shareChatLink } from './shareChatLink';

/** The menu with a chat's actions. All rows of the chat list share it, because only one menu can be open. */
export function ChatMenu() {
  const menu = listState((state) => state.menu);
  // The key gives another chat's menu a fresh mount, so nothing carries over from the previous
  // one.
  return menu && <OpenChatMenu key={menu.chatKey} chatKey={menu.chatKey} anchor={menu.anchor} />;
}

function OpenChatMenu({ chatKey, anchor }: { chatKey: string; anchor: HTMLButtonElement }) {
  const { t } = useLanguage();
  const chat = useChat(chatKey);
  const folders = chatStore((state) => state.folders);
  if (!chat) return null;

  // Offers every folder but the chat's own, and the general list as id 0 if the chat is in a
  // folder. With folders 7 and 8, a chat in 7 gets 8 and 0, and a chat outside folders gets 7 and
  // 8. If nothing is left, the divider is omitted too.
  const places = [...folders, ...(chat.folderId ? [{ id: 0, name: t('common:general') }] : [])].filter(
    ({ id }) => id !== chat.folderId,
  );

  return (
    <PopupMenu label={t('common:actions')} anchor={anchor} closesOnLeave onClose={closeChatMenu}>
      <PopupMenuItem icon={<ListIcon name="share" size="18px" />} onClick={() => shareChatLink(chat)}>
        {t('common:share')}
      </PopupMenuItem>
      <PopupMenuItem icon={<ListIcon name="pin" size="18px" />} onClick={() => pinChat(chatKey, !chat.isPinned)}>
        {t(chat.isPinned ? 'chat:unpin' : 'chat:pin_it')}
      </PopupMenuItem>
      <PopupMenuItem icon={<ListIcon name="rename" size="18px" />} onClick={() => startRenaming(chatKey)}>
        {t('chat:rename')}
      </PopupMenuItem>
      {places.length > 0 && <PopupMenuDivider />}
      {places.map(({ id, name }) => (
        <PopupMenuItem key={id} icon={<ListIcon name="folder" size="18px" />} onClick={() => moveChat(chatKey, id)}>
          {truncateText(t('common:move_to_all', { folder: name }), isMobileUserAgent() ? 30 : 50)}
        </PopupMenuItem>
      ))}
    </PopupMenu>
  );
}

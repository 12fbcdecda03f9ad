// Shows the chat list beside the content column if there is room, otherwise in a drawer.
import { useEffect } from 'react';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { useLayout } from '~/frame/layout/layoutContext';
import sidePanel from '~/frame/layout/sidePanel.module.css';
import { useSidebarVisibility } from '~/frame/layout/useSidebarVisibility';
import type { ChatTab } from '../chatTab';
import { ChatList } from './ChatList';
import { closeListDialog, listState } from './listActivity';

const ChatListDrawer = lazyDialog(() => import('./ChatListDrawer'));
const ListDialogs = lazyDialog(() => import('./ListDialogs'));

interface ChatListPanelProps {
  tabs: readonly ChatTab[];
  /** Ignored while the list has room beside the page. */
  isDrawerOpen: boolean;
  onCloseDrawer: () => void;
}

/** Shows the chat list beside the page, or in a drawer if there is no room. */
export function ChatListPanel({ tabs, isDrawerOpen, onCloseDrawer }: ChatListPanelProps) {
  const { sidebarRef } = useLayout();
  const { isShowSidebar: hasRoom } = useSidebarVisibility();
  const isDrawn = isDrawerOpen && !hasRoom;

  // Closes the drawer when the list gets room beside the page. Otherwise the drawer would open by itself when the
  // browser window gets narrower again.
  useEffect(() => {
    if (hasRoom && isDrawerOpen) onCloseDrawer();
  }, [hasRoom, isDrawerOpen, onCloseDrawer]);

  return (
    <>
      <aside ref={sidebarRef} className={sidePanel.left}>
        {hasRoom && <ChatList tabs={tabs} />}
      </aside>
      <ChatListDrawer tabs={tabs} isOpen={isDrawn} onClose={onCloseDrawer} />
      <Dialogs />
    </>
  );
}

function Dialogs() {
  const isAsked = listState(({ dialog }) => dialog !== null);
  // Closes the open dialog when the user leaves the page.
  useEffect(() => closeListDialog, []);
  return <ListDialogs isOpen={isAsked} onClose={closeListDialog} />;
}

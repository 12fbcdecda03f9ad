// The chats beside the content column where there is room for them, otherwise in a drawer.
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
  /** Counts where there is no room beside the page. */
  isDrawerOpen: boolean;
  onCloseDrawer: () => void;
}

export function ChatListPanel({ tabs, isDrawerOpen, onCloseDrawer }: ChatListPanelProps) {
  const { sidebarRef } = useLayout();
  const { isShowSidebar: hasRoom } = useSidebarVisibility();
  const isDrawn = isDrawerOpen && !hasRoom;

  // A drawer must not jump out once the window gets narrower again.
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
  // No dialog outlasts its page.
  useEffect(() => closeListDialog, []);
  return <ListDialogs isOpen={isAsked} onClose={closeListDialog} />;
}

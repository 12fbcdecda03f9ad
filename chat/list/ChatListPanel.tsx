// The chats beside the content column where there is room for them, otherwise in a drawer.
import { Suspense, useEffect, useState } from 'react';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { useLayout } from '~/frame/layout/layoutContext';
import sidePanel from '~/frame/layout/sidePanel.module.css';
import { useSidebarVisibility } from '~/frame/layout/useSidebarVisibility';
import type { ChatTab } from '../chatTab';
import { ChatList } from './ChatList';
import { closeListDialog, listState } from './listActivity';

const ChatListDrawer = lazyOverlay(() =>
  import('./ChatListDrawer').then((module) => ({ default: module.ChatListDrawer })),
);
const ListDialogs = lazyOverlay(() => import('./ListDialogs').then((module) => ({ default: module.ListDialogs })));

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

  // Loaded with its first use, then kept, so that it can slide out.
  const [wasDrawn, setWasDrawn] = useState(false);
  if (isDrawn && !wasDrawn) setWasDrawn(true);

  // A drawer must not jump out once the window gets narrower again.
  useEffect(() => {
    if (hasRoom && isDrawerOpen) onCloseDrawer();
  }, [hasRoom, isDrawerOpen, onCloseDrawer]);

  return (
    <>
      <aside ref={sidebarRef} className={sidePanel.left}>
        {hasRoom && <ChatList tabs={tabs} />}
      </aside>
      {wasDrawn && (
        <Suspense>
          <ChatListDrawer tabs={tabs} isOpen={isDrawn} onClose={onCloseDrawer} />
        </Suspense>
      )}
      <Dialogs />
    </>
  );
}

/** Loaded with the first dialog, then kept, so that it can close in peace. */
function Dialogs() {
  const isAsked = listState(({ dialog }) => dialog !== null);
  const [wasAsked, setWasAsked] = useState(isAsked);
  if (isAsked && !wasAsked) setWasAsked(true);
  // No dialog outlasts its page.
  useEffect(() => closeListDialog, []);
  return wasAsked ? (
    <Suspense>
      <ListDialogs />
    </Suspense>
  ) : null;
}

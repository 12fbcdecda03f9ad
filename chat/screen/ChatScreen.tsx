// The chat page: the list of chats on the left, the open chat or a tab such as the studio beside it, and their dialogs.
import { Suspense, useCallback, useState } from 'react';
import { attachDroppedFiles } from '~/attachments/attachments';
import { useFileDrag } from '~/attachments/fileDrag';
import { useIsOverHomeBar } from '~/foundation/shell/appType';
import { useCanvas } from '~/foundation/shell/canvas';
import { useIsNarrow } from '~/foundation/ui/screen';
import { useSidebarVisibility } from '~/frame/layout/useSidebarVisibility';
import { Spinner } from '~/messages/Spinner';
import { useLoadModelLists } from '~/models/useLoadModelLists';
import { AssistantEditorSlot } from '../assistants/AssistantEditorSlot';
import { useChatAddress } from '../chatAddress';
import { NEW_CHAT_ID } from '../chatIds';
import { keyOfChat } from '../chatKeys';
import type { ChatTab } from '../chatTab';
import { dropKeyOf } from '../conversation/editQuestion';
import { ChatListPanel } from '../list/ChatListPanel';
import { useCurrentChat } from '../openedChat';
import styles from './ChatScreen.module.css';
import { ChatWindow, type ChatWindowProps } from './ChatWindow';
import { HtmlPreviewPanel } from './HtmlPreviewPanel';
import { ModelChoice } from './ModelChoice';
import { useNewChatShortcut } from './newChatShortcut';
import { PromoCodeNotice } from './PromoCodeNotice';
import { useChatStartUp } from './startUp';
import { useHandleLinkParams } from './useHandleLinkParams';

const NO_TABS: readonly ChatTab[] = [];

/** Shows the whole chat page: the list of chats, the open chat or tab, and their dialogs. */
export function ChatScreen({ tabs = NO_TABS }: { tabs?: readonly ChatTab[] }) {
  const isReady = useChatStartUp();
  const { chatId } = useChatAddress();
  const [isListOpen, setIsListOpen] = useState(false);
  const [isPickerOpen, setIsPickerOpen] = useState(false);
  const { isShowSidebar } = useSidebarVisibility();
  const { isCanvasOpen } = useCanvas();
  const isCovered = useIsNarrow() && isCanvasOpen;
  const openList = useCallback(() => setIsListOpen(true), []);
  const closeList = useCallback(() => setIsListOpen(false), []);
  const openPicker = useCallback(() => setIsPickerOpen(true), []);
  useLoadModelLists();
  useHandleLinkParams();
  useNewChatShortcut();

  const tab = tabs.find(({ id }) => id === chatId);
  const onOpenList = isShowSidebar ? undefined : openList;

  return (
    <>
      <ChatListPanel tabs={tabs} isDrawerOpen={isListOpen} onCloseDrawer={closeList} />
      <main className={styles.window} data-beside-preview={isCanvasOpen || undefined} inert={isCovered}>
        {tab ? (
          <Suspense fallback={<Waiting />}>
            <tab.Screen onOpenList={onOpenList} />
          </Suspense>
        ) : (
          <OpenedChat isReady={isReady} tabs={tabs} onChooseModel={openPicker} onOpenList={onOpenList} />
        )}
      </main>
      <HtmlPreviewPanel />
      <ModelChoice isOpen={isPickerOpen} onClose={() => setIsPickerOpen(false)} />
      <AssistantEditorSlot isReady={isReady} />
      <PromoCodeNotice />
    </>
  );
}

const Waiting = () => (
  <div className={styles.waiting}>
    <Spinner />
  </div>
);

/** Shows the open chat. A separate component, so that a growing answer doesn't render the whole page again. */
function OpenedChat(props: Omit<ChatWindowProps, 'chat' | 'isAwaited' | 'draftKey' | 'isDragActive'>) {
  const chat = useCurrentChat();
  const { chatId, filter } = useChatAddress();
  // Until the chat that the address names has loaded, the composer already belongs to it.
  const isAwaited = chatId > NEW_CHAT_ID && (!props.isReady || chat.id === NEW_CHAT_ID);
  const draftKey = isAwaited ? keyOfChat(chatId) : chat.key;
  const dropIntoChat = (files: Promise<File[]>) => attachDroppedFiles(isAwaited ? draftKey : dropKeyOf(chat), files);
  // The list of assistants has no composer, so a file that is dropped there would land unseen in the new chat.
  const hasComposer = filter !== 'assistant' || chat.assistant !== null;
  const { isDragActive, dropZone } = useFileDrag(hasComposer && !chat.send.isAwaitingAnswer ? dropIntoChat : undefined);
  return (
    <div className={styles.dropZone} data-over-home-bar={useIsOverHomeBar() || undefined} {...dropZone}>
      <ChatWindow {...props} chat={chat} isAwaited={isAwaited} draftKey={draftKey} isDragActive={isDragActive} />
    </div>
  );
}

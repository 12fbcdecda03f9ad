// The chat page: the chats on the left, the open one in the middle, and what they ask for over them.
import { useCallback, useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { useCanvas } from '~/foundation/shell/canvas';
import { useSidebarVisibility } from '~/frame/layout/useSidebarVisibility';
import { loadModels, useModelsRefresh } from '~/models/modelsStore';
import { dropFiles } from '../attachments';
import { currentChat, isBusy } from '../chatStore';
import { ChatListPanel } from '../list/ChatListPanel';
import { DeletionToasts } from '../list/DeletionToasts';
import { findWayOut, useChatStartUp } from '../startUp';
import { ChatModelPicker } from './ChatModelPicker';
import styles from './ChatScreen.module.css';
import { ChatWindow } from './ChatWindow';
import { useFileDrag } from './fileDrag';
import { HtmlPreviewPanel } from './HtmlPreviewPanel';
import { PromoCodeNotice } from './PromoCodeNotice';
import { useArrival } from './useArrival';

function dropIntoChat(files: File[]): void {
  const chat = currentChat();
  if (!isBusy(chat) && !chat.assistant) dropFiles(files);
}

/** The names of the models come in behind the chats: nobody waits for them. */
function useModelLists(): void {
  const navigate = useNavigate();
  useModelsRefresh();
  useEffect(() => {
    let isLeft = false;
    loadModels().catch(async (failure) => {
      const target = await findWayOut(failure);
      if (!isLeft) navigate(target, { replace: true });
    });
    return () => {
      isLeft = true;
    };
  }, [navigate]);
}

export function ChatScreen() {
  const isReady = useChatStartUp();
  const [isListOpen, setIsListOpen] = useState(false);
  const [isPickerOpen, setIsPickerOpen] = useState(false);
  const { isShowSidebar } = useSidebarVisibility();
  const { isCanvasOpen } = useCanvas();
  const { isDragActive, dropZone } = useFileDrag(dropIntoChat);
  const openList = useCallback(() => setIsListOpen(true), []);
  const closeList = useCallback(() => setIsListOpen(false), []);
  const openPicker = useCallback(() => setIsPickerOpen(true), []);
  useModelLists();
  useArrival();

  return (
    <>
      <ChatListPanel isDrawerOpen={isListOpen} onCloseDrawer={closeList} />
      <main className={styles.window} data-beside-preview={isCanvasOpen || undefined} {...dropZone}>
        <ChatWindow
          isReady={isReady}
          isDragActive={isDragActive}
          onChooseModel={openPicker}
          onOpenList={isShowSidebar ? undefined : openList}
        />
      </main>
      <HtmlPreviewPanel />
      <ChatModelPicker isOpen={isPickerOpen} onClose={() => setIsPickerOpen(false)} />
      <DeletionToasts />
      <PromoCodeNotice />
    </>
  );
}

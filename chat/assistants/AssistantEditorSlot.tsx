import { useEffect, useState } from 'react';
import { storageKeys } from '~/foundation/config/storageKeys';
import { sessionStore } from '~/foundation/native/storage';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { closeAssistantEditor, editorState, openAssistantEditor } from '../assistantEditorState';
import { openChat, useChatAddress } from '../chatAddress';
import { ASSISTANT_CREATE_TAB_ID, NEW_CHAT_ID } from '../chatIds';
import { chatStore } from '../chatStore';
import type { UnsavedAssistant } from './unsavedAssistant';

const AssistantEditor = lazyDialog(() => import('./AssistantEditor'));

/**
 * Shows the assistant editor while it is open. The editor's code loads when the editor first opens. The editor gets
 * another `key` each time it opens, so that it begins with new state. `isReady` is false until the chats have loaded.
 */
export function AssistantEditorSlot({ isReady }: { isReady: boolean }) {
  const { isOpen, chatKey } = editorState();
  const [openings, setOpenings] = useState({ isOpen, count: 0 });
  if (isOpen !== openings.isOpen) setOpenings({ isOpen, count: openings.count + Number(isOpen) });
  // Closes the editor when the user leaves the page.
  useEffect(() => closeAssistantEditor, []);
  useCreateAddress();
  useReopening(isReady);

  return <AssistantEditor key={openings.count} isOpen={isOpen} onClose={closeAssistantEditor} chatKey={chatKey} />;
}

/** If the address asks for a new assistant, opens the editor for it and shows the list of assistants. */
function useCreateAddress(): void {
  const { chatId } = useChatAddress();
  useEffect(() => {
    if (chatId !== ASSISTANT_CREATE_TAB_ID) return;
    openAssistantEditor();
    openChat({ chatId: NEW_CHAT_ID, filter: 'assistant' }, { inPlace: true });
  }, [chatId]);
}

/** Opens the editor again if the user had unsaved changes there when the page was reloaded. */
function useReopening(isReady: boolean): void {
  useEffect(() => {
    const unsaved = sessionStore.readJson(storageKeys.UNSAVED_ASSISTANT) as UnsavedAssistant | null;
    if (!isReady || !unsaved || editorState.getState().isOpen) return;
    const chats = [...chatStore.getState().chats.values()];
    const chat = chats.find(({ assistant }) => assistant && assistant.id === unsaved.assistantId);
    if (chat || unsaved.assistantId === undefined) openAssistantEditor(chat?.key);
  }, [isReady]);
}

import { useEffect, useState } from 'react';
import { lazyDialog } from '~/foundation/ui/lateParts/lazyPart';
import { openChat, useChatAddress } from '../chatAddress';
import { ASSISTANT_CREATE_TAB_ID, NEW_CHAT_ID } from '../chatIds';
import { loadShownList } from '../list/loadChats';
import { closeAssistantEditor, editorState, openAssistantEditor } from './editorState';

const AssistantEditor = lazyDialog(() => import('./AssistantEditor'));

/** Where the assistant editor appears; its code comes with the first opening. Each opening begins anew. */
export function AssistantEditorSlot() {
  const { isOpen, chatKey } = editorState();
  const [openings, setOpenings] = useState({ isOpen, count: 0 });
  if (isOpen !== openings.isOpen) setOpenings({ isOpen, count: openings.count + Number(isOpen) });
  // No dialog outlasts its page.
  useEffect(() => closeAssistantEditor, []);
  useCreateAddress();

  return <AssistantEditor key={openings.count} isOpen={isOpen} onClose={closeAssistantEditor} chatKey={chatKey} />;
}

/** An address can ask for a new assistant, and leads on to the assistants that are there. */
function useCreateAddress(): void {
  const { chatId } = useChatAddress();
  useEffect(() => {
    if (chatId !== ASSISTANT_CREATE_TAB_ID) return;
    openAssistantEditor();
    openChat({ chatId: NEW_CHAT_ID, filter: 'assistant' }, { inPlace: true });
    loadShownList();
  }, [chatId]);
}

// The open chat: what the store knows of it, put together for the window that draws it.
import { useState } from 'react';
import { NEW_CHAT_ID } from '~/foundation/config/appConstants';
import { useCanvas } from '~/foundation/shell/canvas';
import { useUserContext } from '~/foundation/shell/user';
import { useIsMobile } from '~/foundation/ui/screen';
import { ChatLoader } from '~/messages/ChatLoader';
import { ChatView } from '~/messages/ChatView';
import type { MessageActions } from '~/messages/chatViewProps';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { useChatModelNames } from '~/models/modelNames';
import { PromptPicker } from '~/prompts/PromptPicker';
import { changePrompt } from '../chatActions';
import { useChatAddress } from '../chatAddress';
import { chatStore, useCurrentChat } from '../chatStore';
import { cancelDelete, cancelEdit, editMessage, pressDelete, submitEdit } from '../messageActions';
import { keyOfChat } from '../normalize';
import { repeatLastMessage, sendMessage } from '../sendMessage';
import { AssistantTokens } from './AssistantTokens';
import { Greeting, NoAssistant } from './Greeting';
import { openNewChat } from './openNewChat';
import { choosePromptExamples } from './promptExamples';
import { useAnswerChoices } from './useAnswerChoices';
import { useComposer } from './useComposer';

const submit = (text: string) => void sendMessage(text);

const editInComposer: MessageActions = {
  onDelete: pressDelete,
  onCancelDelete: cancelDelete,
  onEdit: editMessage,
  onCancelEdit: cancelEdit,
  onRepeat: submit,
};
const editInPlace: MessageActions = { ...editInComposer, onSubmitEdit: submitEdit };

/** Whoever has chats needs no examples. */
const EXAMPLES_UNTIL = 3;

interface ChatWindowProps {
  /** Until the chats are there, one can already write. */
  isReady: boolean;
  isDragActive: boolean;
  onChooseModel: () => void;
  /** Given where the list of chats does not stand beside the window. */
  onOpenList?: () => void;
}

export function ChatWindow({ isReady, isDragActive, onChooseModel, onOpenList }: ChatWindowProps) {
  const chat = useCurrentChat();
  const { user, displayedUsername } = useUserContext();
  const { modelNameOf } = useChatModelNames();
  const { handleRunCode } = useCanvas();
  const { isMobile } = useIsMobile();
  const { chatId, filter } = useChatAddress();
  const isAmongAssistants = filter === 'assistant';
  const isAwaited = !isReady && chatId > 0;
  const hasFewChats = chatStore(({ chats }) => chats.size < EXAMPLES_UNTIL);
  const [examples] = useState(choosePromptExamples);
  const answerChoices = useAnswerChoices(chat);
  const composer = useComposer(chat, { isReady, draftKey: isAwaited ? keyOfChat(chatId) : chat.key, onChooseModel });

  const { assistant, send } = chat;
  const isWithoutAssistant = isAmongAssistants && !assistant;

  return (
    <ChatView
      chatId={chat.id}
      messages={chat.messages}
      isLoadingMessages={isAwaited || chat.isLoadingMessages}
      isLoading={send.isAwaitingAnswer}
      isStreamRunning={send.isStreamRunning}
      error={send.error}
      onRepeatRequest={() => repeatLastMessage(chat.id)}
      user={user}
      displayedUsername={displayedUsername}
      modelNameOf={modelNameOf}
      isReadOnly={isAmongAssistants}
      onRunHtml={handleRunCode}
      panel={{
        modelSwitcher: !isAmongAssistants && <ModelSwitcherButton models={chat.model} onOpen={onChooseModel} />,
        prompts: !isAmongAssistants && (
          <PromptPicker
            promptId={chat.promptId}
            prompt={chat.prompt}
            onPick={changePrompt}
            canCreate
            canTakeOff={chat.id !== NEW_CHAT_ID}
          />
        ),
        tokens: isAmongAssistants && <AssistantTokens />,
        title: assistant?.name,
      }}
      placeholder={isWithoutAssistant ? <NoAssistant /> : <Greeting assistant={assistant} />}
      questions={isReady && hasFewChats && !isAmongAssistants ? examples : undefined}
      loader={
        <ChatLoader
          isLoading={send.isAwaitingAnswer}
          error={send.error}
          isAwaitingChoice={send.linksInQuestion.length > 0}
        />
      }
      answerChoices={answerChoices}
      actions={{ ...(isMobile ? editInComposer : editInPlace), isDeleting: chat.isDeletingMessages }}
      onSubmit={submit}
      composer={isWithoutAssistant ? undefined : composer}
      isDragActive={isDragActive}
      onNewChat={openNewChat}
      onOpenSidebar={onOpenList}
    />
  );
}

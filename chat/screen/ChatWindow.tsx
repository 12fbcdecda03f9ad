// Collects the data and functions with which `ChatView` shows the open chat.
import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useAttachments } from '~/attachments/attachments';
import { useCanvas } from '~/foundation/shell/canvas';
import { useUserContext } from '~/foundation/shell/user';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { ChatLoader } from '~/messages/ChatLoader';
import { ChatView } from '~/messages/ChatView';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { getModelLongName, useChatModelNames } from '~/models/modelNames';
import { SettingsButton } from '~/settings/SettingsButton';
import { openAssistantEditor } from '../assistantEditorState';
import { useChatAddress } from '../chatAddress';
import { chatStore, countChats, isBusy } from '../chatStore';
import { useMarkAsOnScreen } from '../chatsOnScreen';
import type { ChatTab } from '../chatTab';
import { useAnswerChoices } from '../conversation/useAnswerChoices';
import { canPayFor, useConversationActions, useFailure } from '../conversation/useConversationActions';
import { createHandOver } from '../sending/mediaRequest';
import { loadConversation } from '../sending/restoredQuestions';
import type { QuestionOptions } from '../sending/submitQuestion';
import type { Chat } from '../types';
import { AssistantTokens } from './AssistantTokens';
import { ChatPrompt } from './ChatPrompt';
import { Greeting, NoAssistant } from './Greeting';
import { choosePromptExamples } from './promptExamples';
import { useComposer } from './useComposer';
import { useVoice } from './useVoice';

/** Users with at least this many chats see no example questions, because they know what to ask. */
const EXAMPLES_UNTIL = 3;

export interface ChatWindowProps {
  chat: Chat;
  /** False until the chats have loaded. The user can already write. */
  isReady: boolean;
  /** The address names a chat that hasn't loaded yet. `chat` is a new chat then, which the page doesn't show. */
  isAwaited: boolean;
  draftKey: string;
  isDragActive: boolean;
  onChooseModel: () => void;
  tabs: readonly ChatTab[];
  /** Opens the list of chats. Undefined if the list is visible beside the chat. */
  onOpenList?: () => void;
}

/** Shows the open chat: its messages and the composer. */
export function ChatWindow(props: ChatWindowProps) {
  const { chat, isReady, isAwaited, draftKey, isDragActive, onChooseModel, tabs, onOpenList } = props;
  const { user, displayedUsername } = useUserContext();
  const { modelNameOf } = useChatModelNames();
  const { handleRunCode } = useCanvas();
  const isAmongAssistants = useChatAddress().filter === 'assistant';
  const hasFewChats = chatStore((state) => countChats(state) < EXAMPLES_UNTIL);
  const [examples] = useState(choosePromptExamples);
  const conversation = useConversationActions(chat.key, useHandOver(chat.key, tabs));
  const answerChoices = useAnswerChoices(chat, conversation.sendDirectly);
  // Dictated text is submitted like typed text, so it waits in the composer until the chats have loaded.
  const voice = useVoice((text) => composer.onSubmit(text));
  const composer = useComposer(chat, {
    isReady: isReady && !isAwaited,
    isMissing: isReady && isAwaited,
    draftKey,
    tabs,
    onChooseModel,
    onSubmit: conversation.send,
    onOpenVoice: voice.open,
    isListHidden: onOpenList !== undefined,
  });
  const { uploading, refusal } = useAttachments(composer.draftKey ?? draftKey);
  const isFileUploading = uploading !== null;
  useMarkAsOnScreen(chat);

  const { assistant, send, loadFailure } = chat;
  const failure = useFailure(chat);
  const requestFailure = loadFailure ?? failure;
  useBackOnline(() => loadConversation(chat.key), Boolean(loadFailure));
  const repeat = loadFailure
    ? () => void loadConversation(chat.key)
    : send.question && !isBusy(chat) && conversation.repeat;
  // Hides the repeat button while the last message is marked: the user is about to delete it, or is editing a message.
  // A repeated request could lose the edited text.
  const isLastMarkedToDelete = chat.messages.at(-1)?.isMarkedToDelete ?? false;
  const isWithoutAssistant = isAmongAssistants && !assistant;

  return (
    <ChatView
      chatKey={chat.key}
      messages={chat.messages}
      isLoadingMessages={isAwaited || chat.isLoadingMessages}
      isLoading={send.isAwaitingAnswer}
      isStreamRunning={send.isStreamRunning}
      error={requestFailure ?? refusal}
      // Below the error of a refused document, "Repeat" would send the last question again, and cost another request.
      onRepeatRequest={(!isLastMarkedToDelete && requestFailure && repeat) || undefined}
      canPay={canPayFor(chat, user)}
      user={user}
      displayedUsername={displayedUsername}
      modelNameOf={modelNameOf}
      isReadOnly={isAmongAssistants}
      onRunHtml={handleRunCode}
      panel={{
        modelSwitcher: !isWithoutAssistant && (
          <ModelSwitcherButton
            models={assistant?.model || chat.model}
            name={getModelLongName(assistant?.model ?? '', 'assistant')}
            onOpen={assistant ? () => openAssistantEditor(chat.key) : onChooseModel}
          />
        ),
        prompts: !isAmongAssistants && !assistant && <ChatPrompt chat={chat} />,
        settings: !isAmongAssistants && <SettingsButton />,
        tokens: isAmongAssistants && <AssistantTokens />,
        title: assistant?.name,
      }}
      placeholder={isWithoutAssistant ? <NoAssistant /> : !loadFailure && <Greeting assistant={assistant} />}
      isPlaceholderDelayed={!isReady}
      questions={isReady && hasFewChats && !isAmongAssistants && !isFileUploading ? examples : undefined}
      loader={
        <ChatLoader
          isLoading={send.isAwaitingAnswer}
          error={failure}
          isFileUploading={isFileUploading}
          isAwaitingChoice={send.linksToConfirm.length > 0}
        />
      }
      answerChoices={answerChoices}
      actions={conversation.actions}
      isDeleting={chat.isDeletingMessages}
      onSubmit={conversation.sendDirectly}
      composer={isWithoutAssistant ? undefined : composer}
      aboveComposer={voice.dialogs}
      isDragActive={isDragActive}
      onOpenSidebar={onOpenList}
    />
  );
}

/** Returns options for sending a question: if it asks for a picture or film, it goes to the tab that makes them. */
function useHandOver(chatKey: string, tabs: readonly ChatTab[]): QuestionOptions {
  const shown = useRef<string>(undefined);
  useLayoutEffect(() => {
    shown.current = chatKey;
    return () => {
      shown.current = undefined;
    };
  }, [chatKey]);

  return useMemo(() => ({ handOver: createHandOver(tabs, (key) => key === shown.current) }), [tabs]);
}

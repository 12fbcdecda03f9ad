// One of several chats side by side, each with another model. Each pane subscribes to its own chat, so that no pane is
// rendered again for another pane's answer.
import { type MouseEvent, memo, useMemo } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { ExpandIcon } from '~/foundation/ui/icons/ExpandIcon';
import { TrashIcon } from '~/foundation/ui/icons/TrashIcon';
import { useIsNarrow } from '~/foundation/ui/screen';
import { ChatLoader } from '~/messages/ChatLoader';
import { ChatView } from '~/messages/ChatView';
import { ModelSwitcherButton } from '~/models/ModelSwitcherButton';
import { useChatModelNames } from '~/models/modelNames';
import { chatHref } from '../chatAddress';
import { chatStore, isBusy, useChat } from '../chatStore';
import { useMarkAsOnScreen } from '../chatsOnScreen';
import { useAnswerChoices } from '../conversation/useAnswerChoices';
import { canPayFor, useConversationActions, useFailure } from '../conversation/useConversationActions';
import { isPlainClick } from '../list/rows/isPlainClick';
import type { Chat } from '../types';
import styles from './ModelPane.module.css';
import { sendOptionsOf } from './modelPanes';

/**
 * Actions on a whole pane. The functions must stay the same between renderings, otherwise all panes are rendered again.
 */
export interface PaneActions {
  onChooseModel: (chatKey: string) => void;
  /** Closes the dialog with the panes, and opens this chat on the page. */
  onOpen: (chatKey: string) => void;
  onDelete: (chatKey: string) => void;
  onClose: (chatKey: string) => void;
}

interface PaneProps extends PaneActions {
  chatKey: string;
}

/** Shows the chat with one of several models that answer side by side. */
export const ModelPane = memo(function ModelPane({ chatKey, ...actions }: PaneProps) {
  const chat = useChat(chatKey);
  const { modelNameOf } = useChatModelNames();
  // On narrow screens, `PaneRow` shows one header for all panes.
  const hasHeader = !useIsNarrow();
  if (!chat) return null;
  return (
    <section className={styles.pane} aria-label={modelNameOf(chat.model)}>
      {hasHeader && <PaneHeader chatKey={chatKey} {...actions} />}
      <PaneConversation chat={chat} />
    </section>
  );
});

/** Shows the model of a pane, and the buttons that delete, open and close its chat. */
export const PaneHeader = memo(function PaneHeader({ chatKey, ...actions }: PaneProps) {
  const { t } = useLanguage();
  // Only these fields, because the chat changes with each word of an answer.
  const id = chatStore(({ chats }) => chats.get(chatKey)?.id ?? 0);
  const folderId = chatStore(({ chats }) => chats.get(chatKey)?.folderId ?? 0);
  const model = chatStore(({ chats }) => chats.get(chatKey)?.model ?? '');

  const open = (event: MouseEvent) => {
    if (!isPlainClick(event)) return;
    event.preventDefault();
    actions.onOpen(chatKey);
  };

  return (
    <header className={styles.header}>
      <ModelSwitcherButton models={model} onOpen={() => actions.onChooseModel(chatKey)} />
      <span className={styles.actions}>
        <IconButton
          size={32}
          className={styles.delete}
          label={t('common:delete')}
          data-once
          onClick={() => actions.onDelete(chatKey)}
        >
          <TrashIcon size="18px" color="currentColor" />
        </IconButton>
        <a
          href={chatHref({ id, folderId })}
          aria-label={t('extension:open_on_site')}
          title={t('extension:open_on_site')}
          onClick={open}
        >
          <ExpandIcon size="18px" color="currentColor" />
        </a>
        <IconButton size={32} label={t('common:close')} onClick={() => actions.onClose(chatKey)}>
          <CloseIcon size="18px" color="currentColor" />
        </IconButton>
      </span>
    </header>
  );
});

function PaneConversation({ chat }: { chat: Chat }) {
  const { t } = useLanguage();
  const { user, displayedUsername } = useUserContext();
  const { modelNameOf } = useChatModelNames();
  const { key, model, send } = chat;
  const conversation = useConversationActions(
    key,
    useMemo(() => sendOptionsOf(model), [model]),
  );
  const actions = useMemo(() => {
    const { onDelete, onCancelDelete, onToggleSpeech } = conversation.actions;
    return { onDelete, onCancelDelete, onToggleSpeech };
  }, [conversation]);
  const answerChoices = useAnswerChoices(chat, conversation.sendDirectly);
  const isAnswering = isBusy(chat);
  const failure = useFailure(chat);
  useMarkAsOnScreen(chat);

  const composer = useMemo(
    () => ({
      placeholder: t('chat:message_placeholder'),
      onSubmit: conversation.send,
      isBusy: isAnswering,
      draftKey: key,
    }),
    [t, conversation, isAnswering, key],
  );

  return (
    <ChatView
      chatKey={key}
      messages={chat.messages}
      isLoading={send.isAwaitingAnswer}
      isStreamRunning={send.isStreamRunning}
      error={failure}
      onRepeatRequest={send.question && !isAnswering ? conversation.repeat : undefined}
      canPay={canPayFor(chat, user)}
      user={user}
      displayedUsername={displayedUsername}
      modelNameOf={modelNameOf}
      isOneOfSeveralChats
      loader={<ChatLoader isLoading={send.isAwaitingAnswer} error={failure} />}
      answerChoices={answerChoices}
      actions={actions}
      isDeleting={chat.isDeletingMessages}
      onSubmit={conversation.sendDirectly}
      composer={composer}
    />
  );
}

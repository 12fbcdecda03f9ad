/*
 * Draws one chat message, from its outer article down to its text, media and buttons.
 * `MessageItem` sets the article's attributes and reserved height and asks `kindOf` what the
 * message is. `MessageContent` then sends failures to the error panels and everything else to
 * `MessageBubble`, which shows either the editor or the normal body. Nothing here holds state: the
 * message and the shared `commonProps` flow down, and user actions go back up through
 * `commonProps.actions`.
 */
import { memo } from 'react';
import { AnswerText } from '../answer/AnswerText';
import { ChatLoader } from '../ChatLoader';
import { estimateHeight } from '../messageChunks';
import type { ChatMessage } from '../types';
import { CollapsibleText } from './CollapsibleText';
import type { CommonMessageProps } from './commonMessageProps';
import { MediaErrorPanel, MessageErrorPanel } from './ErrorPanels';
import { MediaActionButtons } from './MediaActionButtons';
import { MediaMessageGrid } from './MediaMessageGrid';
import { MessageActionBar } from './MessageActionBar';
import { MessageAttachments } from './MessageAttachments';
import { MessageHeader } from './MessageHeader';
import styles from './MessageItem.module.css';
import { ReasoningBlock } from './ReasoningBlock';

/**
 * Height in pixels that stands in for the estimate while an answer grows.
 */
const GROWING_HEIGHT = 300;

interface MessageItemProps {
  message: ChatMessage;
  /**
   * `memo` compares this object by identity. If the caller builds a new one for each render, every
   * message is drawn again, even when only the last answer has grown.
   */
  commonProps: CommonMessageProps;
  /** The answer is still growing. */
  isGrowing: boolean;
  /**
   * This flag and the next pass through unchanged to `MessageActionBar`, where they choose its
   * buttons.
   */
  isDeleting: boolean;
  isEditRunning: boolean;
  /** The text of the question whose answer failed, if this message shows the failure. */
  question?: string;
}

/** Shows one message of a chat, with its header and its buttons. */
export const MessageItem = memo(function MessageItem(props: MessageItemProps) {
  const { message, commonProps, isGrowing } = props;
  // Counting the lines of a growing answer would take longer with each piece that arrives.
  const height = isGrowing ? GROWING_HEIGHT : estimateHeight(message);
  // With `auto`, the browser uses the size it remembers from drawing the article, if it has one,
  // and otherwise the given height. The estimate thus matters mainly before the first drawing,
  // when it keeps the scroll position from jumping. `CopyMessageButton` relies on
  // `data-message-id`.
  return (
    <article
      className={`${styles.item} ${message.awaitedMedia ? 'pending' : ''}`}
      data-message-id={message.id}
      data-author={message.isAssistant ? 'assistant' : 'user'}
      data-marked={message.isMarkedToDelete || undefined}
      style={{ containIntrinsicHeight: `auto ${height}px` }}
    >
      <MessageContent {...props} kind={commonProps.kindOf(message)} />
    </article>
  );
});

/**
 * Takes `kind` and `question` out of the props, because only the choice of panel and the repeat
 * button need them.
 */
function MessageContent({
  kind,
  question,
  ...props
}: MessageItemProps & { kind: ReturnType<CommonMessageProps['kindOf']> }) {
  const { message, commonProps } = props;
  const { isSignedIn, actions } = commonProps;
  const { error, label, text, chatModel } = message;

  // Repeating sends the text of the question again, not the failed message. If the question or the
  // handler is missing, `repeat` is undefined and the panel draws no repeat button.
  if (kind === 'error') {
    const repeat = question && actions.onRepeat ? () => actions.onRepeat?.(question) : undefined;
    return <MessageErrorPanel text={text} error={error} isSignedIn={isSignedIn} onRepeat={repeat} />;
  }
  // A failed picture or film keeps its service buttons, so the user can still order something from
  // the panel. Without `mediaButtons`, the empty list draws nothing.
  if (kind === 'error-image' || kind === 'error-video') {
    const modelName = chatModel && commonProps.modelNameOf?.(chatModel);
    return (
      <MediaErrorPanel error={error} label={label} modelName={modelName} isSignedIn={isSignedIn}>
        <MediaActionButtons
          buttons={message.mediaButtons ?? []}
          onPress={(button) => actions.onMediaButton?.(message, button)}
        />
      </MediaErrorPanel>
    );
  }
  return <MessageBubble {...props} />;
}

/**
 * `marks` holds what is left of the props, `isDeleting` and `isEditRunning`, and goes to the
 * action bar as it is.
 */
function MessageBubble({ message, commonProps, isGrowing, ...marks }: MessageItemProps) {
  const { actions, isReadOnly, collapseTextLimit } = commonProps;
  const { isAssistant, text, reasoning } = message;

  // The editor replaces the whole body, but the action bar stays, because it holds the button that
  // cancels a running edit. Without `renderEditor` the message is shown normally, even if it is
  // marked as being edited.
  if (message.isEditing && actions.renderEditor) {
    return (
      <>
        <MessageHeader message={message} commonProps={commonProps} />
        <div className={styles.editor}>{actions.renderEditor(message)}</div>
        <MessageActionBar message={message} actions={actions} {...marks} />
      </>
    );
  }
  // The `id` is left out when several chats share the page, since an id may occur only once in a
  // document. The action bar is missing while an answer grows, while media is awaited and for
  // films; a film can still be deleted with the button in `MediaMessageGrid`. Only questions go
  // through `CollapsibleText`, so a long answer is never collapsed by `collapseTextLimit` here.
  return (
    <>
      <MessageHeader message={message} commonProps={commonProps} />
      <div
        id={commonProps.isOneOfSeveralChats ? undefined : message.id}
        className={styles.body}
        role={message.isMarkedToDelete ? 'deletion' : undefined}
        // The browser would translate a growing answer again with each piece that arrives.
        translate={isGrowing ? 'no' : undefined}
      >
        <MediaMessageGrid message={message} actions={actions} />
        {reasoning && <ReasoningBlock reasoning={reasoning} isReasoningActive={message.isReasoningActive} />}
        {isAssistant && (
          <AnswerText
            message={message}
            isGrowing={isGrowing}
            isReadOnly={isReadOnly}
            onRunHtml={commonProps.onRunHtml}
          />
        )}
        {text && !message.videoUrl && message.mediaButtons && (
          <div className={styles.mediaButtons}>
            <MediaActionButtons
              buttons={message.mediaButtons}
              onPress={(button) => actions.onMediaButton?.(message, button)}
            />
          </div>
        )}
        {!isAssistant && text && <CollapsibleText text={text} limit={collapseTextLimit} />}
        <MessageAttachments message={message} />
      </div>
      {!isGrowing && !message.videoUrl && !message.awaitedMedia && (
        <MessageActionBar message={message} actions={actions} {...marks} />
      )}
      {message.awaitedMedia && (
        <div className={styles.awaited}>
          <ChatLoader media={message.awaitedMedia} />
        </div>
      )}
    </>
  );
}

// The scrolling list of a chat's messages.
import { type ReactNode, startTransition, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { prefetchSmallWhenIdle } from '~/foundation/shell/idleCode';
import { useLanguage } from '~/foundation/shell/language';
import { prepareCopying, prepareCopyingOnSelection } from './answer/copying/prepareCopying';
import styles from './MessageList.module.css';
import type { CommonMessageProps } from './message/commonMessageProps';
import { MessageChunk } from './message/MessageChunk';
import { type MessageChunk as Chunk, countChunksFromEnd, cutIntoChunks } from './messageChunks';
import { findQuestionTextBefore, isLastQuestionFromService } from './messageKinds';
import { ScrollButtons } from './ScrollButtons';
import type { ChatMessage } from './types';
import { useFollowEndOfList } from './useFollowEndOfList';
import { useRestoreMessageFocus } from './useRestoreMessageFocus';

interface MessageListProps {
  messages: ChatMessage[];
  commonProps: CommonMessageProps;
  /**
   * The draft key of the composer below the messages. The composer gets the focus if the focused message disappears.
   */
  composerKey?: string;
  isStreamRunning: boolean;
  isDeleting: boolean;
  /** The chat can only be read, so it has no buttons that scroll it. */
  isWithoutComposer: boolean;
  /** The chat has no messages, as opposed to a chat whose messages are still loading. */
  isEmpty: boolean;
  /** The list shows its first line, not its end: an empty chat has nothing below its greeting that is more important. */
  opensAtStart: boolean;
  /** Shown while the list has no messages: the greeting, or a placeholder while the messages are loading. */
  before?: ReactNode;
  /** Shown after the messages. */
  children?: ReactNode;
}

export function MessageList(props: MessageListProps) {
  const {
    messages,
    commonProps,
    isStreamRunning,
    isDeleting,
    isWithoutComposer,
    isEmpty,
    opensAtStart,
    before,
    children,
  } = props;
  const { t } = useLanguage();
  const followed = useFollowEndOfList();
  const {
    scroller,
    content,
    isFarFromEnd,
    isFarFromStart,
    isAtEnd,
    goToEnd,
    stopFollowingEnd,
    showMessage,
    showTallMessageFromStart,
    onScroll,
  } = followed;
  const { goToStart } = followed;
  const keptFocus = useRestoreMessageFocus(content, props.composerKey);
  const chunks = useChunks(messages);
  const firstChunkIndexToDraw = useFirstChunkIndexToDraw(chunks);
  const [hasNewMessage, setHasNewMessage] = useState(false);
  const last = messages.at(-1);
  const editedId = messages.find(({ isEditing }) => isEditing)?.id;
  const isEditRunning = editedId !== undefined;

  const shown = useRef<readonly ChatMessage[]>([]);
  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = messages;
    if (!last || last.id === before.at(-1)?.id) return;
    if (before.length > 0 && isLastQuestionFromService(messages)) {
      if (before.some(({ id }) => id === last.id)) return;
      stopFollowingEnd();
      setHasNewMessage(!isAtEnd());
      return;
    }
    if (messages.length <= before.length) return;
    // A chat opens at its end, and the user always sees the question that they have just sent.
    if (before.length === 0) goToEnd();
    else if (!last.isAssistant) goToEnd(isFarFromEnd ? 'instant' : preferredScrollBehavior());
    else if (!isAtEnd()) setHasNewMessage(true);
    else if (!isStreamRunning) showTallMessageFromStart();
  }, [messages, last, isStreamRunning, isFarFromEnd, goToEnd, isAtEnd, stopFollowingEnd, showTallMessageFromStart]);

  // Shows the greeting from its first line, even if the window is too low for all of it. When the first message
  // replaces the greeting, the list scrolls to its end.
  useLayoutEffect(() => {
    if (!opensAtStart) return;
    goToStart('instant');
    return () => goToEnd();
  }, [opensAtStart, goToStart, goToEnd]);

  useEffect(() => {
    if (editedId) showMessage(editedId, preferredScrollBehavior());
  }, [editedId, showMessage]);

  useEffect(prepareCopyingOnSelection, []);
  // Load the code for copying early, because a finger taps a copy button without hovering over it first.
  useEffect(() => prefetchSmallWhenIdle(prepareCopying), []);

  const handleScroll = () => {
    onScroll();
    if (hasNewMessage && isAtEnd()) setHasNewMessage(false);
  };

  return (
    <div className={styles.frame}>
      <section
        ref={scroller}
        id={commonProps.isOneOfSeveralChats ? undefined : 'chat-messages-container'}
        className={styles.scroller}
        data-scroller
        aria-label={t('common:chat')}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys and Page Up scroll only an element that has the focus
        tabIndex={0}
        onScroll={handleScroll}
      >
        <div ref={content} {...keptFocus} className={styles.content} data-is-empty={isEmpty || undefined}>
          {before}
          {chunks.map(({ key, messages: chunk }, place) => (
            <MessageChunk
              key={key}
              messages={chunk}
              commonProps={commonProps}
              isDue={place >= firstChunkIndexToDraw || chunk.some(({ isEditing }) => isEditing)}
              growingId={isStreamRunning && place === chunks.length - 1 ? last?.id : undefined}
              isDeleting={isDeleting && chunk.some(isMarked)}
              isEditRunning={isEditRunning && chunk.some(isMarked)}
              earlierQuestion={
                chunk.some(({ error }) => error)
                  ? findQuestionTextBefore(messages, messages.indexOf(chunk[0] as ChatMessage))
                  : undefined
              }
            />
          ))}
          {children}
        </div>
      </section>
      {!isWithoutComposer && (
        <ScrollButtons
          of={t('common:chat')}
          isUpShown={isFarFromStart}
          isDownShown={isFarFromEnd || hasNewMessage}
          hasNewMessage={hasNewMessage}
          onUp={() => goToStart(preferredScrollBehavior())}
          onDown={() => goToEnd(preferredScrollBehavior())}
        />
      )}
    </div>
  );
}

const preferredScrollBehavior = (): ScrollBehavior =>
  window.matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth';

const isMarked = ({ isMarkedToDelete }: ChatMessage) => isMarkedToDelete === true;

function useChunks(messages: ChatMessage[]): Chunk[] {
  const [cut, setCut] = useState(() => ({ messages, chunks: cutIntoChunks(messages) }));
  if (cut.messages === messages) return cut.chunks;
  const chunks = cutIntoChunks(messages, cut.chunks);
  setCut({ messages, chunks });
  return chunks;
}

/** How much of the chat's end is drawn at once, in characters: about ten short messages, or one long answer. */
const CHARACTERS_DRAWN_AT_ONCE = 10_000;
/** Limits how much is drawn before the user scrolls there, because leaving a chat takes long if all of it is drawn. */
const MAX_CHARACTERS_DRAWN_AHEAD = 200_000;

/**
 * Returns the index of the first chunk to draw. Earlier chunks are drawn when the user scrolls near them. The index
 * starts near the end, and decreases while the browser is idle, until `MAX_CHARACTERS_DRAWN_AHEAD` characters are
 * drawn.
 */
function useFirstChunkIndexToDraw(chunks: Chunk[]): number {
  const [added, setAdded] = useState(0);
  const drawn = countChunksFromEnd(chunks, CHARACTERS_DRAWN_AT_ONCE) + added;
  const isDone = drawn >= countChunksFromEnd(chunks, MAX_CHARACTERS_DRAWN_AHEAD);

  useEffect(() => {
    if (isDone) return;
    const drawNext = () => startTransition(() => setAdded(added + 1));
    if (!window.requestIdleCallback) {
      const timer = setTimeout(drawNext, 50);
      return () => clearTimeout(timer);
    }
    const request = requestIdleCallback(drawNext);
    return () => cancelIdleCallback(request);
  }, [added, isDone]);

  useEffect(() => {
    // The printed chat must be complete, so draw the remaining chunks at once.
    const drawAll = () => flushSync(() => setAdded(Number.POSITIVE_INFINITY));
    window.addEventListener('beforeprint', drawAll);
    return () => window.removeEventListener('beforeprint', drawAll);
  }, []);

  return Math.max(0, chunks.length - drawn);
}

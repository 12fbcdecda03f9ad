// The scrolling list of one conversation.
import { type ReactNode, startTransition, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { fetchSmallWhenIdle } from '~/foundation/shell/idleCode';
import { useLanguage } from '~/foundation/shell/language';
import { prepareCopying, watchSelection } from './answer/copying/prepareCopying';
import styles from './MessageList.module.css';
import { MessageChunk } from './message/MessageChunk';
import type { MessageLook } from './message/messageLook';
import { type MessageChunk as Chunk, countFromEnd, cutIntoChunks } from './messageChunks';
import { questionBefore, wasAskedElsewhere } from './messageKinds';
import { ScrollButtons } from './ScrollButtons';
import type { ChatMessage } from './types';
import { useFollowedEnd } from './useFollowedEnd';
import { useKeptFocus } from './useKeptFocus';

interface MessageListProps {
  messages: ChatMessage[];
  look: MessageLook;
  /** Whose text is written below the messages. */
  composerKey?: string;
  isStreamRunning: boolean;
  isDeleting: boolean;
  /** The chat can only be read, so it opens at its beginning. */
  isDocument: boolean;
  /** The chat has no messages, as opposed to none yet. */
  isEmpty: boolean;
  /** Nothing but a greeting is shown. */
  isGreeting: boolean;
  /** Stands before the messages, or in their place. */
  before?: ReactNode;
  /** Stands after the messages. */
  children?: ReactNode;
}

export function MessageList(props: MessageListProps) {
  const { messages, look, isStreamRunning, isDeleting, isDocument, isEmpty, isGreeting, before, children } = props;
  const { t } = useLanguage();
  const followed = useFollowedEnd(!isDocument);
  const { scroller, content, isFarFromEnd, isFarFromStart, isAtEnd, goToEnd, stay, showBeginning, onScroll } = followed;
  const { goToStart } = followed;
  const keptFocus = useKeptFocus(content, props.composerKey);
  const chunks = useChunks(messages);
  const dueFrom = useDueFrom(chunks);
  const [hasNewMessage, setHasNewMessage] = useState(false);
  const last = messages.at(-1);
  const isEditRunning = messages.some(({ isEditing }) => isEditing);

  const shown = useRef<readonly ChatMessage[]>([]);
  useLayoutEffect(() => {
    const before = shown.current;
    shown.current = messages;
    if (isDocument || !last || last.id === before.at(-1)?.id) return;
    if (before.length > 0 && wasAskedElsewhere(messages)) {
      if (before.some(({ id }) => id === last.id)) return;
      stay();
      setHasNewMessage(!isAtEnd());
      return;
    }
    if (messages.length <= before.length) return;
    // A chat opens at its end, and what the user has just sent is always seen.
    if (before.length === 0 || !last.isAssistant) goToEnd();
    else if (!isAtEnd()) setHasNewMessage(true);
    else if (!isStreamRunning) showBeginning();
  }, [isDocument, messages, last, isStreamRunning, goToEnd, isAtEnd, stay, showBeginning]);

  // In a low window a greeting is read from its beginning. What comes after it is seen as in any chat.
  useLayoutEffect(() => {
    if (!isGreeting || isDocument) return;
    goToStart('instant');
    return () => goToEnd();
  }, [isGreeting, isDocument, goToStart, goToEnd]);

  useEffect(watchSelection, []);
  // Nothing announces a finger on a copy button.
  useEffect(() => fetchSmallWhenIdle(prepareCopying), []);

  const handleScroll = () => {
    onScroll();
    if (hasNewMessage && isAtEnd()) setHasNewMessage(false);
  };

  return (
    <div className={styles.frame}>
      <section
        ref={scroller}
        className={styles.scroller}
        data-scroller
        aria-label={t('common:chat')}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: arrows and Page Up scroll what has the focus
        tabIndex={0}
        onScroll={handleScroll}
      >
        <div ref={content} {...keptFocus} className={styles.content} data-is-empty={isEmpty || undefined}>
          {before}
          {chunks.map(({ key, messages: chunk }, place) => (
            <MessageChunk
              key={key}
              messages={chunk}
              look={look}
              isDue={place >= dueFrom}
              growingId={isStreamRunning && place === chunks.length - 1 ? last?.id : undefined}
              isDeleting={isDeleting && chunk.some(isMarked)}
              isEditRunning={isEditRunning && chunk.some(isMarked)}
              earlierQuestion={
                chunk.some(({ error }) => error)
                  ? questionBefore(messages, messages.indexOf(chunk[0] as ChatMessage))
                  : undefined
              }
            />
          ))}
          {children}
        </div>
      </section>
      {!isDocument && (
        <ScrollButtons
          of={t('common:chat')}
          isUpShown={isFarFromStart}
          isDownShown={isFarFromEnd || hasNewMessage}
          hasNewMessage={hasNewMessage}
          onUp={() => goToStart(glide())}
          onDown={() => goToEnd(glide())}
        />
      )}
    </div>
  );
}

const glide = (): ScrollBehavior =>
  window.matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth';

const isMarked = ({ isMarkedToDelete }: ChatMessage) => isMarkedToDelete === true;

function useChunks(messages: ChatMessage[]): Chunk[] {
  const [cut, setCut] = useState(() => ({ messages, chunks: cutIntoChunks(messages) }));
  if (cut.messages === messages) return cut.chunks;
  const chunks = cutIntoChunks(messages, cut.chunks);
  setCut({ messages, chunks });
  return chunks;
}

/** In characters: more than one run of short messages, or one long answer. */
const SHOWN_AT_ONCE = 10_000;
/** Beyond these a run waits until the user comes near: a chat that holds everything is slow to leave. */
const SHOWN_IN_TIME = 200_000;

/** The first run to draw. It begins near the end and moves up while the browser has nothing else to do. */
function useDueFrom(chunks: Chunk[]): number {
  const [added, setAdded] = useState(0);
  const drawn = countFromEnd(chunks, SHOWN_AT_ONCE) + added;
  const isDone = drawn >= countFromEnd(chunks, SHOWN_IN_TIME);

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
    // Paper waits for nothing.
    const drawAll = () => flushSync(() => setAdded(Number.POSITIVE_INFINITY));
    window.addEventListener('beforeprint', drawAll);
    return () => window.removeEventListener('beforeprint', drawAll);
  }, []);

  return Math.max(0, chunks.length - drawn);
}

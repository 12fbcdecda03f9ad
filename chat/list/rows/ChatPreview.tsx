// Shows the last messages of a chat beside its row while the mouse rests on the row.
import { type PointerEvent, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { AnswerText } from '~/messages/answer/AnswerText';
import type { ChatMessage } from '~/messages/types';
import { useChatModelNames } from '~/models/modelNames';
import { useChat } from '../../chatStore';
import styles from './ChatPreview.module.css';

const DELAY_MS = 600;
const SHOWN_MESSAGES = 4;
const SHOWN_LENGTH = 280;

interface PreviewPlace {
  chatKey: string;
  top: number;
  left: number;
}

/** Returns event handlers for the element around the rows, and the position of the preview while it is shown. */
export function useChatPreview(isOff: boolean) {
  const [place, setPlace] = useState<PreviewPlace | null>(null);
  const timer = useRef(0);
  const hoveredRow = useRef<Element | null>(null);
  const pointer = useRef({ x: 0, y: 0 });

  /** Hides the preview until the mouse moves to another row. */
  const hide = useCallback(() => {
    clearTimeout(timer.current);
    setPlace(null);
  }, []);

  useEffect(() => {
    window.addEventListener('keydown', hide);
    return () => {
      window.removeEventListener('keydown', hide);
      hide();
    };
  }, [hide]);

  const leave = () => {
    hoveredRow.current = null;
    hide();
  };

  const rowOf = (target: EventTarget) => (target as Element).closest<HTMLElement>('[data-chat-key]');

  // When the list moves and another row comes under the resting mouse, the preview disappears. That row doesn't open a
  // preview.
  const onPointerOver = ({ target }: PointerEvent) => {
    if (rowOf(target) !== hoveredRow.current) leave();
  };

  const onPointerMove = ({ target, pointerType, screenX, screenY }: PointerEvent) => {
    const hasMoved = screenX !== pointer.current.x || screenY !== pointer.current.y;
    pointer.current = { x: screenX, y: screenY };
    const row = rowOf(target);
    if (pointerType !== 'mouse' || !hasMoved || row === hoveredRow.current) return;
    leave();
    hoveredRow.current = row;
    if (!row) return;
    timer.current = window.setTimeout(() => {
      const { top, right } = row.getBoundingClientRect();
      setPlace({ chatKey: row.dataset.chatKey ?? '', top, left: right + 12 });
    }, DELAY_MS);
  };

  return {
    preview: isOff ? null : place,
    previewHandlers: { onPointerOver, onPointerMove, onPointerLeave: leave, onPointerDown: hide, onWheel: hide },
  };
}

/** Shows the last messages of a chat beside its row in the chat list. */
export function ChatPreview({ chatKey, top, left }: PreviewPlace) {
  const messages = useChat(chatKey)?.messages ?? [];
  const { modelNameOf } = useChatModelNames();
  // Browsers of early 2023 have no popovers, so they show no preview.
  if (messages.length === 0 || !HTMLElement.prototype.showPopover) return null;

  const isInUpperHalf = top < window.innerHeight / 2;
  return (
    <div
      // A popover lies in the browser's top layer, so that no code block or button of the page covers it.
      ref={showOnTop}
      popover="manual"
      className={styles.preview}
      style={{ left, ...(isInUpperHalf ? { top } : { bottom: Math.max(8, window.innerHeight - top - 40) }) }}
    >
      {messages.slice(-SHOWN_MESSAGES).map((message) => (
        <div key={message.id} className={styles.message} data-own={!message.isAssistant || undefined}>
          {message.isAssistant && message.chatModel && <b>{modelNameOf(message.chatModel)}</b>}
          <PreviewText message={message} />
        </div>
      ))}
    </div>
  );
}

const showOnTop = (preview: HTMLDivElement | null): void => preview?.showPopover();

function PreviewText({ message }: { message: ChatMessage }) {
  const beginning = useMemo(() => ({ ...message, text: message.text.slice(0, SHOWN_LENGTH) }), [message]);
  if (!message.isAssistant) return <p>{beginning.text}</p>;
  return (
    <div className={styles.answer}>
      {/* The text may be cut anywhere, so it is rendered like an answer that is still growing. */}
      <AnswerText message={beginning} isGrowing isReadOnly />
    </div>
  );
}

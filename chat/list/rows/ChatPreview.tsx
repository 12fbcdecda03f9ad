// Shows the last messages of a chat beside its row in the chat list, while the mouse rests on the row.
import { useMemo } from 'react';
import { plainTextDirection } from '~/foundation/shell/textDirection';
import { AnswerText } from '~/messages/answer/AnswerText';
import type { ChatMessage } from '~/messages/types';
import { useChatModelNames } from '~/models/modelNames';
import { useChat } from '../../chatStore';
import styles from './ChatPreview.module.css';
import type { PreviewPlace } from './useChatPreview';

const SHOWN_MESSAGES = 4;
const SHOWN_LENGTH = 280;

export default function ChatPreview({ chatKey, top, left }: PreviewPlace) {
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
  if (!message.isAssistant) return <p dir={plainTextDirection(beginning.text)}>{beginning.text}</p>;
  return (
    <div className={styles.answer}>
      {/* The text may be cut anywhere, so it is rendered like an answer that is still growing. */}
      <AnswerText message={beginning} isGrowing isReadOnly />
    </div>
  );
}

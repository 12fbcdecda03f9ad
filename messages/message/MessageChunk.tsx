import { memo, startTransition, useEffect, useRef, useState } from 'react';
import { estimateHeight } from '../messageChunks';
import { findQuestionTextBefore } from '../messageKinds';
import { runWhenNearViewport } from '../runWhenNearViewport';
import type { ChatMessage } from '../types';
import type { CommonMessageProps } from './commonMessageProps';
import { MessageItem } from './MessageItem';

interface MessageChunkProps {
  messages: ChatMessage[];
  commonProps: CommonMessageProps;
  /**
   * True if this chunk must be drawn now. The list draws the chunks at the chat's end first, and earlier ones while the
   * browser is idle. If the user scrolls near a chunk, the chunk is drawn even if this is false.
   */
  isDue: boolean;
  growingId?: string;
  isDeleting: boolean;
  isEditRunning: boolean;
  /** The user's last question before this chunk. Given only if the chunk contains a failed answer. */
  earlierQuestion?: string;
}

/** Draws some neighbouring messages of a chat, or reserves their space until it is time to draw them. */
export const MessageChunk = memo(function MessageChunk({ isDue, ...run }: MessageChunkProps) {
  const [isDrawn, setIsDrawn] = useState(isDue);
  if (isDue && !isDrawn) setIsDrawn(true);
  if (isDue || isDrawn) return <Messages {...run} />;
  return <Undrawn messages={run.messages} onNear={() => startTransition(() => setIsDrawn(true))} />;
});

function Messages({
  messages,
  commonProps,
  growingId,
  isDeleting,
  isEditRunning,
  earlierQuestion,
}: Omit<MessageChunkProps, 'isDue'>) {
  return messages.map((message, place) => (
    <MessageItem
      key={message.id}
      message={message}
      commonProps={commonProps}
      isGrowing={message.id === growingId}
      isDeleting={isDeleting && Boolean(message.isMarkedToDelete)}
      isEditRunning={isEditRunning && Boolean(message.isMarkedToDelete)}
      question={message.error && (findQuestionTextBefore(messages, place) ?? earlierQuestion)}
    />
  ));
}

function Undrawn({ messages, onNear }: { messages: ChatMessage[]; onNear: () => void }) {
  const place = useRef<HTMLDivElement>(null);
  const tell = useRef(onNear);

  useEffect(() => (place.current ? runWhenNearViewport(place.current, () => tell.current()) : undefined), []);

  return <div ref={place} style={{ height: messages.reduce((sum, message) => sum + estimateHeight(message), 0) }} />;
}

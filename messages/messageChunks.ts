// A chat is drawn in runs of messages, so that a change in one leaves the others alone.
import type { ChatMessage } from './types';

export const CHUNK_SIZE = 10;

/** Cuts the list into runs. A run whose messages didn't change keeps its identity. */
export function cutIntoChunks(messages: ChatMessage[], previous: ChatMessage[][] = []): ChatMessage[][] {
  const chunks: ChatMessage[][] = [];
  for (let start = 0; start < messages.length; start += CHUNK_SIZE) {
    const before = previous[chunks.length];
    const chunk = messages.slice(start, start + CHUNK_SIZE);
    const isSame = before?.length === chunk.length && chunk.every((message, index) => message === before[index]);
    chunks.push(isSame ? before : chunk);
  }
  return chunks;
}

const LINE_HEIGHT = 26;
const LINE_LENGTH = 80;
const FRAME_HEIGHT = 104;

/** A message's likely height, for the scroll bar, until it has been drawn once. */
export function estimateHeight({ text }: ChatMessage): number {
  const lines = text.split('\n').reduce((count, line) => count + Math.ceil(line.length / LINE_LENGTH), 0);
  return FRAME_HEIGHT + lines * LINE_HEIGHT;
}

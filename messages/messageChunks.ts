// A chat is drawn in runs of messages, so that a change in one leaves the others alone.
import type { ChatMessage } from './types';

export interface MessageChunk {
  key: number;
  messages: ChatMessage[];
}

/** In characters. Ten messages of the usual length, or one long answer. */
export const CHUNK_LENGTH = 10_000;
/** Drawing the frame of a short message takes as long as drawing the words of a longer one. */
const SHORTEST_MESSAGE = 1000;

const lengthOf = (messages: ChatMessage[]): number =>
  messages.reduce((sum, { text }) => sum + Math.max(text.length, SHORTEST_MESSAGE), 0);

/**
 * Cuts the list into runs. A message stays in its run, whatever comes, goes or grows around it: in another one it would
 * be drawn anew. A run whose messages didn't change keeps its identity.
 */
export function cutIntoChunks(messages: ChatMessage[], previous: MessageChunk[] = []): MessageChunk[] {
  const keys = new Map(previous.flatMap(({ key, messages }) => messages.map(({ id }) => [id, key])));
  const ends = new Map(messages.map(({ id }, place) => [keys.get(id), place]));
  let newKey = Math.max(0, ...previous.map(({ key }) => key));
  const chunks: MessageChunk[] = [];
  messages.forEach((message, place) => {
    const chunk = chunks.at(-1);
    const key = keys.get(message.id);
    const isWithin = chunk && Number(ends.get(chunk.key)) > place;
    if (isWithin || (chunk && (key === undefined ? lengthOf(chunk.messages) < CHUNK_LENGTH : key === chunk.key))) {
      chunk.messages.push(message);
    } else {
      newKey += 1;
      chunks.push({ key: key ?? newKey, messages: [message] });
    }
  });
  const before = new Map(previous.map((chunk) => [chunk.key, chunk]));
  return chunks.map((chunk) => {
    const old = before.get(chunk.key);
    const isSame =
      old?.messages.length === chunk.messages.length &&
      chunk.messages.every((message, index) => message === old.messages[index]);
    return isSame ? old : chunk;
  });
}

/** How many runs, counted from the end, hold so many characters. */
export function countChunksFromEnd(chunks: MessageChunk[], length: number): number {
  let count = 0;
  for (let held = 0; held < length && count < chunks.length; count += 1) {
    held += lengthOf(chunks[chunks.length - 1 - count]?.messages ?? []);
  }
  return count;
}

const LINE_HEIGHT = 26;
const LINE_LENGTH = 80;
const FRAME_HEIGHT = 104;

/** A message's likely height, for the scroll bar, until it has been drawn once. */
export function estimateHeight({ text }: ChatMessage): number {
  const lines = text.split('\n').reduce((count, line) => count + Math.ceil(line.length / LINE_LENGTH), 0);
  return FRAME_HEIGHT + lines * LINE_HEIGHT;
}

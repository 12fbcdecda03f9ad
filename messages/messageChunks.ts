// Splits a chat into chunks of messages, so that a change in one chunk doesn't draw the others again.
import type { ChatMessage } from './types';

/** Neighbouring messages of a chat, which are drawn together. */
export interface MessageChunk {
  key: number;
  messages: ChatMessage[];
}

/** The length of a chunk in characters: about ten messages of the usual length, or one long answer. */
export const CHUNK_LENGTH = 10_000;
/**
 * In the length of a chunk, each message counts as at least this many characters, because the frame of a message takes
 * as long to draw as a text of this length.
 */
const MIN_COUNTED_LENGTH = 1000;

const lengthOf = (messages: ChatMessage[]): number =>
  messages.reduce((sum, { text }) => sum + Math.max(text.length, MIN_COUNTED_LENGTH), 0);

/**
 * Splits the list into chunks. A message stays in its chunk when other messages appear, disappear or grow, because in
 * another chunk it would be drawn from scratch. A chunk whose messages didn't change stays the same object.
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

/**
 * Returns how many chunks from the chat's end together contain at least `length` characters. Each message counts as at
 * least `MIN_COUNTED_LENGTH`.
 */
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

/** Estimates a message's height, which the scroll bar needs until the message has been drawn once. */
export function estimateHeight({ text }: ChatMessage): number {
  const lines = text.split('\n').reduce((count, line) => count + Math.ceil(line.length / LINE_LENGTH), 0);
  return FRAME_HEIGHT + lines * LINE_HEIGHT;
}

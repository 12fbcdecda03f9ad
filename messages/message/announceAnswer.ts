import { announce } from '~/foundation/ui/announcements';
import { spokenText } from '../answer/spokenText';
import type { ChatMessage } from '../types';
import { clipboardTextOf } from './clipboardText';

/**
 * How many characters of an answer are announced: about half a minute of speech. Users can read the rest in the chat.
 */
const MAX_ANNOUNCED_LENGTH = 500;
/**
 * How many characters of an answer are converted to plain text. The conversion removes markup and addresses, but enough
 * text for the announcement remains.
 */
const MAX_PREPARED_LENGTH = 10 * MAX_ANNOUNCED_LENGTH;

/**
 * Lets screen readers read out the first part of an AI model's message. If several chats are on screen, `author` is the
 * model's name, which is read first.
 */
export function announceAnswer(answer: ChatMessage, author?: string): void {
  const words = spokenText(clipboardTextOf(answer).slice(0, MAX_PREPARED_LENGTH));
  const beginning =
    words.length > MAX_ANNOUNCED_LENGTH ? `${words.slice(0, MAX_ANNOUNCED_LENGTH).replace(/\s+\S*$/, '')}…` : words;
  if (beginning) announce(author ? `${author}: ${beginning}` : beginning);
}

import { announce } from '~/foundation/ui/announcements';
import { spokenText } from '../answer/spokenText';
import type { ChatMessage } from '../types';
import { clipboardTextOf } from './clipboardText';

/** In characters: about half a minute. Users who want more of a long answer can read it in the chat. */
const LONGEST_TEXT = 500;
/** How much of the answer is prepared. Its markup is left out, but enough text remains to be announced. */
const READ_TEXT = 10 * LONGEST_TEXT;

/** Announces a complete answer on screen. When several chats are on screen, `author` says which model has answered. */
export function announceAnswer(answer: ChatMessage, author?: string): void {
  const words = spokenText(clipboardTextOf(answer).slice(0, READ_TEXT));
  const beginning = words.length > LONGEST_TEXT ? `${words.slice(0, LONGEST_TEXT).replace(/\s+\S*$/, '')}…` : words;
  if (beginning) announce(author ? `${author}: ${beginning}` : beginning);
}

import { announce } from '~/foundation/ui/announcements';
import { spokenText } from '../answer/spokenText';
import type { ChatMessage } from '../types';
import { clipboardTextOf } from './clipboardText';

/** About half a minute. Whoever wants more of a long answer reads it in its place. */
const LONGEST_TEXT = 500;
/** Signs and addresses take room, too, but never so much that less than that is left. */
const READ_TEXT = 10 * LONGEST_TEXT;

/** For an answer that is complete and in sight. Beside others' answers it needs its author's name. */
export function announceAnswer(answer: ChatMessage, author?: string): void {
  const words = spokenText(clipboardTextOf(answer).slice(0, READ_TEXT));
  const beginning = words.length > LONGEST_TEXT ? `${words.slice(0, LONGEST_TEXT).replace(/\s+\S*$/, '')}…` : words;
  if (beginning) announce(author ? `${author}: ${beginning}` : beginning);
}

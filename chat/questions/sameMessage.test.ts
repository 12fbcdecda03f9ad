import { expect, test } from 'vitest';
import type { ChatMessage } from '~/messages/types';
import { matchStoredMessages } from './sameMessage';

/**
 * Creates a message:
 * - "U hi" is a question, "P hi" a question about a photo, and "D hi" a question with a document.
 * - "A hello" is an answer, and "A hello 7" an answer whose service id is known.
 * - "U hi >2" was asked when the last known id was 2. "U hi refused" was refused.
 */
function message(line: string, index: number): ChatMessage {
  const [author = '', text = '', mark = ''] = line.split(' ');
  return {
    id: String(index),
    text: author === 'D' ? `${text},file` : text,
    ownText: author === 'D' ? text : undefined,
    isAssistant: author === 'A',
    label: '',
    messageId: Number(mark) || undefined,
    images: author === 'P' ? ['blob:photo.jpg'] : undefined,
    after: mark === 'refused' ? undefined : Number(mark.split('>')[1] ?? 0),
  };
}

/** The stored messages have the ids 1, 2, 3 … */
const stored = (line: string, index: number): ChatMessage => ({
  ...message(line, index),
  messageId: index + 1,
  after: undefined,
});

test.each<[string, string[], string[], (number | undefined)[]]>([
  ['everything is stored', ['U hi', 'A hello'], ['U hi', 'A hello'], [1, 2]],
  ['a failed question has no id', ['U hi', 'A hello', 'U again'], ['U hi', 'A hello'], [1, 2, undefined]],
  ['nor when it repeats a stored one', ['U hi', 'A hello', 'U hi >2'], ['U hi', 'A hello'], [1, 2, undefined]],
  ['also before that is known', ['U hi', 'A hello', 'U hi'], ['U hi', 'A hello'], [1, 2, undefined]],
  ['a refused one has none', ['U hi refused'], ['U hi'], [undefined]],
  [
    'of a repeated question the answered one is stored',
    ['U hi', 'U hi', 'A hello'],
    ['U hi', 'A hello'],
    [undefined, 1, 2],
  ],
  ['and right above its answer', ['U hi', 'A bye'], ['U hi', 'A hello', 'U hi', 'A bye'], [3, 4]],
  ['or else the first one', ['U hi', 'U hi'], ['U hi'], [1, undefined]],
  ['or the one about a photo', ['P hi', 'U hi'], ['P hi'], [1, undefined]],
  ['the first ones are not on the page', ['U b', 'A c'], ['U a', 'A a', 'U b', 'A c'], [3, 4]],
  ['an answer is not all there', ['U hi', 'A hel'], ['U hi', 'A hello'], [1, 2]],
  ['an answer was stored in other words', ['U hi', 'A bye'], ['U hi', 'A hello'], [1, 2]],
  ['an answer is not stored yet', ['U hi', 'A hello'], ['U hi'], [1, undefined]],
  ['a question was stored in other words', ['U hi', 'A hello'], ['U hey', 'A hello'], [1, 2]],
  ['a document was stored without its words', ['D hi'], ['U hi'], [1]],
  ['and its question repeated alone', ['D hi', 'A hello', 'U hi'], ['U hi', 'U hi', 'A hello'], [1, 3, 2]],
  [
    'where the history was unknown, one that arrived twice has the answer that came',
    ['U hi >-1', 'A bye >-1'],
    ['U a', 'A a', 'U hi', 'U hi', 'A hello', 'A bye'],
    [3, 6],
  ],
  ['known ids part the rest', ['U a 1', 'A x', 'U b', 'A y 4'], ['U a', 'A x', 'U b', 'A y'], [1, 2, 3, 4]],
])('%s', (_, messages, storedMessages, expected) => {
  const written = messages.map(message);
  const ids = new Set(written.map(({ messageId }) => messageId));
  const others = storedMessages.map(stored).filter(({ messageId }) => !ids.has(messageId));
  const learnt = matchStoredMessages([...others, ...written]).slice(-written.length);
  expect(learnt.map(({ messageId }) => messageId)).toEqual(expected);
});

test('a lost question is not matched with a question that was already stored before the reload', () => {
  const history = ['U go', 'A x', 'U other'].map(stored);
  const learnt = matchStoredMessages([...history, message('U go >-1', 3)], [], [{ after: 2 }]);
  expect(learnt.map(({ messageId }) => messageId)).toEqual([1, 2, 3, undefined]);
});

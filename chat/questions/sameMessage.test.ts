/*
 * Checks which service id, if any, `matchStoredMessages` gives to each message of a page.
 * Conversations are written as short lines, which `message` turns into the page's messages and
 * `stored` into the service's copies. The table's cases share one body, which joins both lists and
 * compares ids. The last test stands apart because it also passes a question from before a reload.
 */
import { expect, test } from 'vitest';
import type { ChatMessage } from '~/messages/types';
import { matchStoredMessages } from './sameMessage';

/**
 * Creates a message:
 * - "U hi" is a question, "P hi" a question about a photo, and "D hi" a question with a document.
 * - "A hello" is an answer, and "A hello 7" an answer whose service id is known.
 * - "U hi >2" was asked when the last known id was 2. "U hi refused" was refused by the service.
 */
function message(line: string, index: number): ChatMessage {
  // The mark fills two fields: "7" gives `messageId` 7 and `after` 0, while ">2" gives `after` 2
  // and no `messageId`, because `Number` returns NaN. With ">-1", `after` equals `UNKNOWN_AFTER`.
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

// A row holds its name, the page's messages, the stored ones and the expected ids. Where "U hi" is
// stored twice, the twin raises the exchange count to 2, so the question is searched above id 2,
// the fifth from the end. It takes id 3, and its answer then finds "bye" at id 6.
test.each<[string, string[], string[], (number | undefined)[]]>([
  ['each message gets the id of its stored copy', ['U hi', 'A hello'], ['U hi', 'A hello'], [1, 2]],
  ['a question that is not stored gets no id', ['U hi', 'A hello', 'U again'], ['U hi', 'A hello'], [1, 2, undefined]],
  [
    'a question that was asked after the stored one with the same text gets no id',
    ['U hi', 'A hello', 'U hi >2'],
    ['U hi', 'A hello'],
    [1, 2, undefined],
  ],
  [
    'a question that repeats an answered one gets no id, even if no id was known when it was asked',
    ['U hi', 'A hello', 'U hi'],
    ['U hi', 'A hello'],
    [1, 2, undefined],
  ],
  ['a refused question gets no id', ['U hi refused'], ['U hi'], [undefined]],
  [
    'of two equal questions, the answered one gets the id',
    ['U hi', 'U hi', 'A hello'],
    ['U hi', 'A hello'],
    [undefined, 1, 2],
  ],
  [
    'of two equal stored questions, the one above the same answer is chosen',
    ['U hi', 'A bye'],
    ['U hi', 'A hello', 'U hi', 'A bye'],
    [3, 4],
  ],
  ['of two equal questions without an answer, the first one gets the id', ['U hi', 'U hi'], ['U hi'], [1, undefined]],
  ['a stored question about a photo belongs to the question about a photo', ['P hi', 'U hi'], ['P hi'], [1, undefined]],
  ['the first stored messages may be missing on the page', ['U b', 'A c'], ['U a', 'A a', 'U b', 'A c'], [3, 4]],
  ['an incomplete answer gets the id of the complete one', ['U hi', 'A hel'], ['U hi', 'A hello'], [1, 2]],
  ['an answer gets its id, although it was stored with another text', ['U hi', 'A bye'], ['U hi', 'A hello'], [1, 2]],
  ['an answer that is not stored yet gets no id', ['U hi', 'A hello'], ['U hi'], [1, undefined]],
  [
    'a question gets its id, although it was stored with another text',
    ['U hi', 'A hello'],
    ['U hey', 'A hello'],
    [1, 2],
  ],
  [
    'a question about a document gets its id, although the text of the document was not stored',
    ['D hi'],
    ['U hi'],
    [1],
  ],
  [
    'a question about a document and the same question without it get their own ids',
    ['D hi', 'A hello', 'U hi'],
    ['U hi', 'U hi', 'A hello'],
    [1, 3, 2],
  ],
  [
    'if the history was unknown, a question that was stored twice still gets its own answer',
    ['U hi >-1', 'A bye >-1'],
    ['U a', 'A a', 'U hi', 'U hi', 'A hello', 'A bye'],
    [3, 6],
  ],
  [
    'messages are only matched between the neighbours whose ids are known',
    ['U a 1', 'A x', 'U b', 'A y 4'],
    ['U a', 'A x', 'U b', 'A y'],
    [1, 2, 3, 4],
  ],
])('%s', (_, messages, storedMessages, expected) => {
  const written = messages.map(message);
  const ids = new Set(written.map(({ messageId }) => messageId));
  // Ids are given before the filter, so they still show the position. In the last row the page
  // already knows 1 and 4, so only the copies 2 and 3 are added.
  const others = storedMessages.map(stored).filter(({ messageId }) => !ids.has(messageId));
  // Matching removes only stored copies, so the page's messages are still the last ones, in their
  // order.
  const learnt = matchStoredMessages([...others, ...written]).slice(-written.length);
  expect(learnt.map(({ messageId }) => messageId)).toEqual(expected);
});

// The `after` of 2 becomes the lower limit for the lost question, so the stored "U go" with id 1
// is passed over. With -1 as the limit, it would match.
test('a lost question is not matched with a question that was already stored before the reload', () => {
  const history = ['U go', 'A x', 'U other'].map(stored);
  const learnt = matchStoredMessages([...history, message('U go >-1', 3)], [], [{ after: 2 }]);
  expect(learnt.map(({ messageId }) => messageId)).toEqual([1, 2, 3, undefined]);
});

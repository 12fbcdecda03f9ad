/*
 * Checks how messages on the page get the ids of what the service has stored, with each
 * conversation written as short lines. A row's lines become chat messages and stored messages,
 * questions marked open go into the store of questions under way, and learnIds then pairs the two
 * lists. The store has to be filled before that call, because learnIds looks up open questions
 * there by message id.
 */
import { expect, test } from 'vitest';
import type { ChatMessage } from '~/messages/types';
import { underWayStore } from '../drafts/questionsUnderWay';
import type { ServerMessage } from '../types';
import { learnIds } from './messageIds';

/**
 * "U hi" is a question, "U hi open" one that is still open, "P hi" one about a photo, "A hello" an answer, "A hello 7" one
 * whose service id is known.
 */
function message(line: string, index: number): ChatMessage {
  const [author = '', text = '', id] = line.split(' ');
  // Number would turn "open" into NaN, which isn't undefined, so the message would pass for one
  // whose id is known.
  const messageId = id === undefined || id === 'open' ? undefined : Number(id);
  return {
    id: String(index),
    text,
    isAssistant: author === 'A',
    label: '',
    messageId,
    isLocal: author === 'L' || undefined,
    images: author === 'P' ? ['photo.jpg'] : undefined,
  };
}

/** The stored messages have the ids 1, 2, 3 … */
function stored(line: string, index: number): ServerMessage {
  const [author, text = ''] = line.split(' ');
  // learnIds compares whether both sides have pictures, so a stored "P" line needs a file as the
  // counterpart of images.
  const files = author === 'P' ? [{ type: 'IMAGE', name: 'photo.jpg', uploadUrl: '/photo.jpg' }] : undefined;
  return { id: index + 1, text, type: author === 'A' ? 'assistant' : 'user', files };
}

test.each<[string, string[], string[], (number | undefined)[]]>([
  ['everything is stored', ['U hi', 'A hello'], ['U hi', 'A hello'], [1, 2]],
  ['a failed question has no id', ['U hi', 'A hello', 'U again'], ['U hi', 'A hello'], [1, 2, undefined]],
  ['nor when it repeats a stored one', ['U hi', 'A hello', 'U hi'], ['U hi', 'A hello'], [1, 2, undefined]],
  [
    'of a repeated question the answered one is stored',
    ['U hi', 'U hi', 'A hello'],
    ['U hi', 'A hello'],
    [undefined, 1, 2],
  ],
  ['and so is the one that is still open', ['U hi', 'U hi open'], ['U hi'], [undefined, 1]],
  ['but first one that was answered', ['U hi open', 'U hi', 'A hello'], ['U hi', 'A hello'], [undefined, 1, 2]],
  ['or the one about a photo', ['U hi open', 'P hi open'], ['P hi'], [undefined, 1]],
  ['the first ones are not on the page', ['U b', 'A c'], ['U a', 'A a', 'U b', 'A c'], [3, 4]],
  ['an answer is not all there', ['U hi', 'A hel'], ['U hi', 'A hello'], [1, 2]],
  ['an answer was stored in other words', ['U hi', 'A bye'], ['U hi', 'A hello'], [1, 2]],
  ['an answer is not stored yet', ['U hi', 'A hello'], ['U hi'], [1, undefined]],
  ['a question was stored in other words', ['U hi', 'A hello'], ['U hey', 'A hello'], [1, 2]],
  ['a document was stored without its words', ['U hi,file open'], ['U hi'], [1]],
  ['known ids part the rest', ['U a 1', 'A x', 'U b', 'A y 4'], ['U a', 'A x', 'U b', 'A y'], [1, 2, 3, 4]],
  ['what the page added itself', ['U hi', 'L sure?', 'A hello'], ['U hi', 'A hello'], [1, undefined, 2]],
])('%s', (_, messages, storedMessages, expected) => {
  // The index is also the id that message() gives, so findOpen can match the two. The text stays
  // "hi" for "U hi,file open" too: the stored "hi" is found by the question's own words.
  const open = messages.flatMap((line, index) =>
    line.endsWith(' open') ? { id: String(index), state: 'sent' as const, text: 'hi', after: 0 } : [],
  );
  // Set for each row, even to an empty list, so that no open question of the row before counts.
  underWayStore.setState({ chat: open });
  const learnt = learnIds('chat', messages.map(message), storedMessages.map(stored));
  expect(learnt.map(({ messageId }) => messageId)).toEqual(expected);
});

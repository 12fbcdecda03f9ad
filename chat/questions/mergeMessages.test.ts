import { expect, test } from 'vitest';
import type { ChatMessage } from '~/messages/types';
import { mergeMessages, placeStoredMessages } from './mergeMessages';
import type { QuestionUnderWay } from './questionsUnderWay';

/**
 * Creates a message. `place` is its position in the order in which the service has stored the messages. The name
 * tells what the message is:
 * - "Q1" is a question, "P1" a question about a photo, and "A1" an answer. The page has loaded them from the service.
 * - "Q1~" and "A1~" weren't loaded: the user has sent the question on this page, and the answer has arrived here.
 * - "Q1?" was sent on this page, too, and still waits for its answer.
 * - "Q1!" is like "Q1?", but a job of the service is working on the answer.
 * - "Q1+" is like "Q1?", but the beginning of the answer has arrived.
 * - "Q1-" is like "Q1?", but the page knows that none of the stored answers belongs to this question.
 */
const message = (name: string, place: number): ChatMessage => ({
  id: name,
  messageId: place + 1,
  text: name,
  isAssistant: name.startsWith('A'),
  label: '',
  images: name.startsWith('P') ? ['photo.jpg'] : undefined,
  after: /[?!+~-]$/.test(name) ? 0 : undefined,
});

const question = ({ id, text }: ChatMessage): QuestionUnderWay => ({
  id,
  state: 'sent',
  text,
  after: 0,
  jobId: id.endsWith('!') ? 'job' : undefined,
  others: id.endsWith('-') ? [1, 2, 3, 4, 5] : undefined,
  begun: id.endsWith('+') ? id.replace('Q', 'A').slice(0, -1) : undefined,
});

const openOf = (messages: readonly ChatMessage[]) => messages.filter(({ id }) => /[?!+-]$/.test(id)).map(question);

test.each([
  ['Q1? Q2 A2 A1', 'Q1? A1 Q2 A2'],
  ['Q1? Q2~ A2~ A1', 'Q1? A1 Q2~ A2~'],
  ['Q1? Q2? A1', 'Q1? A1 Q2?'],
  ['Q1? P2? A2', 'Q1? P2? A2'],
  ['Q1? Q2? A1 A2', 'Q1? A1 Q2? A2'],
  ['Q1? Q2 A2', 'Q1? Q2 A2'],
  ['Q1 Q2 A2 A1', 'Q1 Q2 A2 A1'],
  ['Q1? Q2? A2~', 'Q1? Q2? A2~'],
  ['Q1? Q2+ A2', 'Q1? Q2+ A2'],
  ['Q1? Q2+ A1', 'Q1? A1 Q2+'],
  ['Q1+ Q2? A2', 'Q1+ Q2? A2'],
  ['Q1+ Q2+ A2', 'Q1+ Q2+ A2'],
  ['Q1? Q2! A1', 'Q1? Q2!'],
  ['Q1 Q2! A1', 'Q1 Q2! A1'],
  ['Q1~ A1~ Q2', 'Q1~ A1~ Q2'],
  ['Q1 Q2- A1', 'Q1 A1 Q2-'],
  ['Q1 Q2- Q3- A1 A2', 'Q1 A1 A2 Q2- Q3-'],
])('%s becomes %s', (before, after) => {
  const messages = before.split(' ').map(message);
  expect(
    placeStoredMessages(messages, openOf(messages))
      .map(({ id }) => id)
      .join(' '),
  ).toBe(after);
});

/**
 * In these cases, the number in a name is the id that the service gives the message. If the name ends with "?" or "~",
 * the page doesn't know this id yet.
 */
test.each<[string, { before: string; shown?: string; stored: string; expected: string }]>([
  ['a question from another device comes last', { before: 'Q1 A2', stored: 'Q1 A2 Q3 A4', expected: 'Q1 A2 Q3 A4' }],
  [
    'messages that the service does not return stay',
    { before: 'Q1 A2 Q3 A4', stored: 'Q3 A4', expected: 'Q1 A2 Q3 A4' },
  ],
  [
    'messages of this page are shown once after they are stored',
    { before: 'Q1? A2~', stored: 'Q1 A2', expected: 'Q1 A2' },
  ],
  [
    'a late answer is placed below its question',
    { before: 'Q1? Q2? A3~', stored: 'Q1 Q2 A3 A4', expected: 'Q1 A4 Q2 A3' },
  ],
  ['a question that is not stored yet stays', { before: 'Q1 A2 Q3?', stored: 'Q1 A2', expected: 'Q1 A2 Q3' }],
  [
    'a question that is asked during the request stays',
    { before: 'Q1 A2', shown: 'Q1 A2 Q3?', stored: 'Q1 A2', expected: 'Q1 A2 Q3' },
  ],
  [
    'messages that are deleted during the request do not return',
    { before: 'Q1 A2', shown: '', stored: 'Q1 A2 Q3', expected: 'Q3' },
  ],
  [
    'messages that are deleted before they have ids do not return',
    { before: 'Q1 A2 Q3? A4~', shown: 'Q1 A2', stored: 'Q1 A2 Q3 A4', expected: 'Q1 A2' },
  ],
])('%s', (_, { before, shown = before, stored, expected }) => {
  const read = (line: string) =>
    (line.match(/\S+/g) ?? []).map((name, place) => {
      const text = name.slice(0, 2);
      return { ...message(name, place), text, messageId: name === text ? Number(text[1]) : undefined };
    });
  const joined = mergeMessages({
    before: read(before),
    shown: read(shown),
    stored: read(stored).map(({ text, isAssistant, messageId: id = 0 }) => {
      return { id, text, type: isAssistant ? 'assistant' : 'user' };
    }),
    questions: openOf(read(shown)),
  });
  expect(joined.map(({ text }) => text).join(' ')).toBe(expected);
});

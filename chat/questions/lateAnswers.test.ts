import { expect, test } from 'vitest';
import type { ChatMessage } from '~/messages/types';
import { placeStored } from './lateAnswers';
import { type QuestionUnderWay, underWayStore } from './questionsUnderWay';

/**
 * In the order in which they were stored. "Q1" is a question, "P1" one about a photo, "Q1?" one that is still open, "Q1!"
 * one with a job at work on it, "Q1+" an open one whose answer had begun to come, "Q1-" an open one of which an earlier page
 * knew that these answers aren't its own, "Q1~" and "A1~" what was written on this page.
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
  underWayStore.setState({ chat: messages.filter(({ id }) => /[?!+-]$/.test(id)).map(question) });
  const placed = placeStored('chat', messages);
  expect(placed.map(({ id }) => id).join(' ')).toBe(after);
});

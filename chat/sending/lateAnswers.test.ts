import { expect, test } from 'vitest';
import type { ChatMessage } from '~/messages/types';
import { placeLateAnswers } from './lateAnswers';

/**
 * "Q1" is a question, "P1" one about a photo, "Q1?" one that is still open, "A1" its answer, and "A1*" what this page has
 * only now learnt of.
 */
const message = (name: string): ChatMessage => ({
  id: name,
  text: name,
  isAssistant: name.startsWith('A'),
  label: '',
  images: name.startsWith('P') ? ['photo.jpg'] : undefined,
});

test.each([
  ['Q1? Q2 A2 A1*', 'Q1? A1* Q2 A2'],
  ['Q1? Q2 A1* A2', 'Q1? A1* Q2 A2'],
  ['Q1? Q2? A1*', 'Q1? A1* Q2?'],
  ['Q1? P2? A2*', 'Q1? P2? A2*'],
  ['Q1? Q2? A1* A2*', 'Q1? A1* Q2? A2*'],
  ['Q1? Q2 A2*', 'Q1? Q2 A2*'],
  ['Q1 Q2 A2 A1*', 'Q1 Q2 A2 A1*'],
])('%s becomes %s', (before, after) => {
  const messages = before.split(' ').map(message);
  const openIds = messages.map(({ id }) => id).filter((id) => id.endsWith('?'));
  const placed = placeLateAnswers(messages, openIds, ({ id }) => id.endsWith('*'));
  expect(placed.map(({ id }) => id).join(' ')).toBe(after);
});

import { expect, test } from 'vitest';
import type { ChatMessage } from '~/messages/types';
import { placeLateAnswers } from './lateAnswers';

const message = (id: string, images?: string[]): ChatMessage => ({
  id,
  text: id,
  isAssistant: id.startsWith('A'),
  label: '',
  images,
});

test.each([
  ['goes to the question that was asked first', undefined, ['Q1', 'A', 'Q2']],
  ['stays with the photo that it is about', ['photo.jpg'], ['Q1', 'Q2', 'A']],
])('an answer below the later of two open questions %s', (_, images, expected) => {
  const messages = [message('Q1'), message('Q2', images), message('A')];
  expect(placeLateAnswers(messages, ['Q1', 'Q2'], () => true).map(({ id }) => id)).toEqual(expected);
});

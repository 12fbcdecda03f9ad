import { expect, test } from 'vitest';
import { type Finding, outlookOf } from './openQuestions';

const MINUTE = 60_000;
const PHOTO = { pictures: ['1'], document: null };

test.each<[string, number, Finding, object, string]>([
  ['just asked', 0, 'missing', {}, 'unclear'],
  ['not there by now', 15_000, 'missing', {}, 'over'],
  ['not there by now, though its line holds', 15_000, 'missing', { hasLine: true }, 'unclear'],
  ['about a photo, which comes together with its answer', 4 * MINUTE, 'missing', { attached: PHOTO }, 'unclear'],
  ['there, and not answered yet', 4 * MINUTE, 'unanswered', {}, 'unclear'],
  ['never answered', 6 * MINUTE, 'unanswered', {}, 'over'],
  ['asked of a slow model', 6 * MINUTE, 'unanswered', { kind: 'slow' }, 'unclear'],
  ['there, while its line holds', 6 * MINUTE, 'unanswered', { hasLine: true }, 'good'],
  ['at work as a job', 6 * MINUTE, 'at work', { kind: 'slow' }, 'good'],
  ['late, but nobody could look', 25 * MINUTE, 'unseen', {}, 'unclear'],
])(
  'the outlook for a question that is %s',
  (_, ageMs, finding, { hasLine = false, ...known }: { hasLine?: boolean }, expected) => {
    const question = {
      id: '1',
      state: 'sent' as const,
      text: 'Hi',
      kind: 'quick' as const,
      sentAt: Date.now() - ageMs,
    };
    expect(outlookOf({ ...question, ...known }, finding, hasLine)).toBe(expected);
  },
);

import { expect, test } from 'vitest';
import { isReasonGiven, previousCancellationStep, stepAfterLosses } from './cancellationSteps';

test('whoever has no lower plan is never shown the list of them', () => {
  expect(stepAfterLosses(true)).toBe('lowerPlans');
  expect(previousCancellationStep('reasons', true)).toBe('lowerPlans');
  expect(stepAfterLosses(false)).toBe('reasons');
  expect(previousCancellationStep('reasons', false)).toBe('losses');
});

test.each([
  [undefined, '', false],
  ['expensive', '', true],
  ['other', 'four', false],
  ['other', 'words', true],
] as const)('reason %s with the words %j is enough: %s', (reason, comment, isEnough) => {
  expect(isReasonGiven(reason, comment)).toBe(isEnough);
});

/*
 * Checks the rules for the order of steps and for a sufficient reason as plain functions, without
 * rendering the dialog.
 */
import { expect, test } from 'vitest';
import { isReasonGiven, previousCancellationStep, stepAfterLosses } from './cancellationSteps';

test('the step with the lower plans is skipped if there are none', () => {
  expect(stepAfterLosses(true)).toBe('lowerPlans');
  expect(previousCancellationStep('reasons', true)).toBe('lowerPlans');
  expect(stepAfterLosses(false)).toBe('reasons');
  expect(previousCancellationStep('reasons', false)).toBe('losses');
});

// The two comments sit on the limit of 5: "four" has 4 characters and fails, "words" has 5 and
// passes.
test.each([
  [undefined, '', false],
  ['expensive', '', true],
  ['other', 'four', false],
  ['other', 'words', true],
] as const)('the reason %s with the comment %j is enough: %s', (reason, comment, isEnough) => {
  expect(isReasonGiven(reason, comment)).toBe(isEnough);
});

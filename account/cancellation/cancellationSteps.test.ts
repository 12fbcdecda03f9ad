import { expect, test } from 'vitest';
import { isReasonGiven, stepAfterLosses, stepBefore } from './cancellationSteps';

test('whoever has no lower plan is never shown the list of them', () => {
  expect(stepAfterLosses(true)).toBe('lowerPlans');
  expect(stepBefore('reasons', true)).toBe('lowerPlans');
  expect(stepAfterLosses(false)).toBe('reasons');
  expect(stepBefore('reasons', false)).toBe('losses');
});

test.each([
  [undefined, '', false],
  ['expensive', '', true],
  ['other', 'four', false],
  ['other', 'words', true],
] as const)('reason %s with the words %j is enough: %s', (reason, comment, isEnough) => {
  expect(isReasonGiven(reason, comment)).toBe(isEnough);
});

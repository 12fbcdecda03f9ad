// The steps in which a user cancels a plan: lost features, lower plans, the reason, and one of two results.
export type CancellationStep = 'losses' | 'lowerPlans' | 'reasons' | 'lowered' | 'cancelled';

/** Returns the step after the lost features. The lower plans are skipped if there are none. */
export const stepAfterLosses = (hasLowerPlans: boolean): CancellationStep => (hasLowerPlans ? 'lowerPlans' : 'reasons');

/** Returns the step that the "Back" button opens. */
export const previousCancellationStep = (step: CancellationStep, hasLowerPlans: boolean): CancellationStep =>
  step === 'reasons' && hasLowerPlans ? 'lowerPlans' : 'losses';

/** The reasons for a cancellation that the user can choose, except "other". */
export const CANCELLATION_REASONS = [
  'expensive',
  'competitor_has_better',
  'temporarily_suspend',
  'works_worse_than_i_expected',
] as const;
export type CancellationReason = (typeof CANCELLATION_REASONS)[number] | 'other';

/** Limits the comment that explains the reason "other". */
export const MIN_COMMENT_LENGTH = 5;
export const MAX_COMMENT_LENGTH = 2000;

/** Tells whether the user has given a reason. "Other" needs a comment. */
export const isReasonGiven = (reason: CancellationReason | undefined, comment: string): boolean =>
  reason === 'other' ? comment.length >= MIN_COMMENT_LENGTH : reason !== undefined;

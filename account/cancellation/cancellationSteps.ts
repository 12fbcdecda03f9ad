// The road to the end of a plan: what is lost, what could take its place, why, and what came of it.
export type CancellationStep = 'losses' | 'lowerPlans' | 'reasons' | 'lowered' | 'cancelled';

/** Whoever has nothing to step down to isn't asked to. */
export const stepAfterLosses = (hasLowerPlans: boolean): CancellationStep => (hasLowerPlans ? 'lowerPlans' : 'reasons');

export const previousCancellationStep = (step: CancellationStep, hasLowerPlans: boolean): CancellationStep =>
  step === 'reasons' && hasLowerPlans ? 'lowerPlans' : 'losses';

export const CANCELLATION_REASONS = [
  'expensive',
  'competitor_has_better',
  'temporarily_suspend',
  'works_worse_than_i_expected',
] as const;
export type CancellationReason = (typeof CANCELLATION_REASONS)[number] | 'other';

export const MIN_COMMENT_LENGTH = 5;
export const MAX_COMMENT_LENGTH = 2000;

/** A reason of the user's own needs words. */
export const isReasonGiven = (reason: CancellationReason | undefined, comment: string): boolean =>
  reason === 'other' ? comment.length >= MIN_COMMENT_LENGTH : reason !== undefined;

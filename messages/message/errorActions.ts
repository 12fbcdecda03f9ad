// What a user can do about a failed request.
import { errorTypeOf, type HttpError, isRefusal } from '~/foundation/http/httpError';

export type ErrorAction = 'plan' | 'register' | 'tokens' | 'login' | 'repeat';

const PLAN_LIMITS = new Set([
  'MaximumLengthMessageError',
  'NoAccessError',
  'SubscriptionNotLeftAnswerCountError',
  'CanNotChangeGPTModel',
  'ImageGenerateNotAccessError',
  'LimitFluxSchnellGenerationError',
  'NotSubscriptionNotLeftAnswerCountError',
  'ImageFreeRecognizeAccessError',
  'FreeLimitByModelError',
  'NotAccessVideoGenerateError',
  'LimitGptImageGenerationError',
  'LowerSubscriptionToGenerateVideoError',
  'NotAccessUltraVideoGenerateError',
  'CanNotUseGptImageGenerate',
  'UserNotCanPayForVideoError',
  'LimitFreeImageGenerationError',
  'NotEnoughLimitAnswerCountError',
  'ExceedFreeAnswerCountError',
]);
/** A limit of the plan only for users who have no requests left. */
const ALL_IMAGES_USED = 'AllImagesGenerateError';
const VISITOR_LIMITS = new Set(['PromoChatLimitReachedError', 'MaximumLengthMessageError']);
const NO_TOKENS_LEFT = 'AssistantNotLeftTokenError';

export function isSubscriptionOfferError(error: HttpError, hasRequestsLeft = false): boolean {
  const type = errorTypeOf(error);
  if (error.statusCode !== 403 || !type) return false;
  return PLAN_LIMITS.has(type) || (type === ALL_IMAGES_USED && !hasRequestsLeft);
}

export interface ErrorActionConditions {
  isSignedIn: boolean;
  hasRequestsLeft: boolean;
  /** Of what the chat is paid with there is something, by now: whoever had run out may have bought more. */
  canPay?: boolean;
}

/** Of what the chat is paid with. */
export const hasPurchaseAction = (actions: readonly ErrorAction[]): boolean =>
  actions.includes('plan') || actions.includes('tokens');

export function actionsOf(
  error: HttpError,
  { isSignedIn, hasRequestsLeft, canPay = false }: ErrorActionConditions,
): ErrorAction[] {
  const type = errorTypeOf(error) ?? '';
  const actions: ErrorAction[] = [];
  if (isSignedIn && isSubscriptionOfferError(error, hasRequestsLeft)) actions.push('plan');
  if (!isSignedIn && VISITOR_LIMITS.has(type)) actions.push('register');
  if (type === NO_TOKENS_LEFT) actions.push('tokens');
  // Whoever signs in again does so in another window, and comes back to his question.
  const isSessionOver = error.statusCode === 401;
  if (isSessionOver) actions.push('login');
  const canWorkNow = (isSessionOver && isSignedIn) || (hasPurchaseAction(actions) && canPay);
  if (error.statusCode >= 500 || !isRefusal(error) || canWorkNow) actions.push('repeat');
  return actions;
}

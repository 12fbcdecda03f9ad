// Decides what the user can do about a failed request.
import { errorTypeOf, type HttpError, isRefusal } from '~/foundation/http/httpError';

/** What the user can do after an error: choose a plan, sign up, buy tokens, sign in, or repeat the request. */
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
/** After this error, the user is offered a plan only if they have no requests left. */
const ALL_IMAGES_USED = 'AllImagesGenerateError';
const VISITOR_LIMITS = new Set(['PromoChatLimitReachedError', 'MaximumLengthMessageError']);
const NO_TOKENS_LEFT = 'AssistantNotLeftTokenError';

/** Returns whether the request has reached a limit of the user's plan, so that the user is offered another plan. */
export function isSubscriptionOfferError(error: HttpError, hasRequestsLeft = false): boolean {
  const type = errorTypeOf(error);
  if (error.statusCode !== 403 || !type) return false;
  return PLAN_LIMITS.has(type) || (type === ALL_IMAGES_USED && !hasRequestsLeft);
}

/** What decides about the offered actions, besides the error itself. */
export interface ErrorActionConditions {
  isSignedIn: boolean;
  hasRequestsLeft: boolean;
  /** The user can pay for another try: they may have bought requests or tokens since the failure. */
  canPay?: boolean;
}

/** Returns whether the user is offered something to buy: a plan, or tokens for an assistant. */
export const hasPurchaseAction = (actions: readonly ErrorAction[]): boolean =>
  actions.includes('plan') || actions.includes('tokens');

/** Returns what the user can do after this error. */
export function actionsOf(
  error: HttpError,
  { isSignedIn, hasRequestsLeft, canPay = false }: ErrorActionConditions,
): ErrorAction[] {
  const type = errorTypeOf(error) ?? '';
  const actions: ErrorAction[] = [];
  if (isSignedIn && isSubscriptionOfferError(error, hasRequestsLeft)) actions.push('plan');
  if (!isSignedIn && VISITOR_LIMITS.has(type)) actions.push('register');
  if (type === NO_TOKENS_LEFT) actions.push('tokens');
  // If the session is over, the user signs in again in another browser tab, and then repeats the question here.
  const isSessionOver = error.statusCode === 401;
  if (isSessionOver) actions.push('login');
  const canWorkNow = (isSessionOver && isSignedIn) || (hasPurchaseAction(actions) && canPay);
  if (error.statusCode >= 500 || !isRefusal(error) || canWorkNow) actions.push('repeat');
  return actions;
}

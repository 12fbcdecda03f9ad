// Calculates how many requests an answer costs, and takes them from the account.
import { withBusinessPlan } from '../account/business';
import { promptOf, type StoredChat } from '../chat/chatBook';
import { ServiceFailure } from '../failure';
import { lowestCost, type ModelFacts, plansWithModel, TEXT_MODELS } from '../model/modelTables';
import type { Account, ServiceState } from '../state';
import type { RequestHistoryEntry } from '../types';

/**
 * An answer costs the model's price once more each time its context is this many characters longer. The context is the
 * question, with the earlier messages and the chat's saved prompt.
 */
const CONTEXT_STEP = 6000;

interface MessageCost {
  coefficient: number;
  requests: number;
}

function textModel(id: string): ModelFacts {
  const facts = TEXT_MODELS.find((model) => model.id === id);
  if (!facts) throw new ServiceFailure(400, 'unknown_model');
  return facts;
}

/** Throws if the account's plan doesn't include this text model. */
export function requireModel(state: ServiceState, account: Account, id: string): void {
  const plan = withBusinessPlan(state, account).subscription?.type ?? 'free';
  if (!plansWithModel(textModel(id))[plan]) throw new ServiceFailure(403, 'model_not_in_plan', 'CanNotChangeGPTModel');
}

/**
 * Returns `requests`, the number of requests that an answer costs, and `coefficient`, which grows with the context.
 * `requests` is the model's price times `coefficient`.
 */
export function messageCostOf(state: ServiceState, account: Account, chat: StoredChat, text: string, model: string) {
  const { maxMessageContextLengthBySubscription, settings } = withBusinessPlan(state, account);
  const ownLimit = Number(settings.maxContextLength) || Number.POSITIVE_INFINITY;
  const history = chat.messages.reduce((length, message) => length + message.text.length, 0);
  const prompt = promptOf(account.chatBook, chat)?.text.length ?? 0;
  const context = Math.min(history + prompt, ownLimit, maxMessageContextLengthBySubscription) + text.length;
  const coefficient = Math.max(1, Math.ceil(context / CONTEXT_STEP));
  return { coefficient, requests: coefficient * lowestCost(textModel(model)) } satisfies MessageCost;
}

/** Throws if the text is longer than the account's plan allows. */
export function requireAllowedMessageLength(state: ServiceState, account: Account, text: string): void {
  if (text.length > withBusinessPlan(state, account).maxMessageContextLengthBySubscription) {
    throw new ServiceFailure(403, 'long_message', 'MaximumLengthMessageError');
  }
}

function spendFromPlan(state: ServiceState, account: Account, count: number): void {
  const owner = account.businessOwnerId === undefined ? undefined : state.accounts.get(account.businessOwnerId);
  const limit = owner?.members.get(account.user.id);
  if (typeof limit === 'number') owner?.members.set(account.user.id, limit - count);
  const { subscription } = (owner ?? account).user;
  if (subscription) subscription.leftAnswersCount -= count;
  else account.freeRequestsUsed += count;
}

/**
 * Takes requests from the plan if enough are left, otherwise from the extra requests, which can only be used with a plan.
 * Throws if both have too few.
 */
export function spendRequests(
  state: ServiceState,
  account: Account,
  count: number,
  type: RequestHistoryEntry['type'] = 'text',
): void {
  const { subscription, freeRequestsLimit } = withBusinessPlan(state, account);
  const left = subscription?.leftAnswersCount ?? freeRequestsLimit - account.freeRequestsUsed;
  const isPaidByPlan = left >= count;
  if (isPaidByPlan) spendFromPlan(state, account, count);
  else if (subscription && account.user.extraRequestsCount >= count) account.user.extraRequestsCount -= count;
  else if (subscription?.isDependentUser) {
    throw new ServiceFailure(403, 'member_requests_used', 'SubscriptionNotLeftAnswerCountError');
  } else if (left > 0) throw new ServiceFailure(403, 'few_requests_left', 'NotEnoughLimitAnswerCountError');
  else if (subscription) throw new ServiceFailure(403, 'plan_requests_used', 'SubscriptionNotLeftAnswerCountError');
  else throw new ServiceFailure(403, 'free_requests_used', 'NotSubscriptionNotLeftAnswerCountError');
  account.requestHistory.unshift({
    createdAt: new Date().toISOString(),
    type,
    count,
    source: isPaidByPlan ? 'SUB_REQUESTS' : 'EXTRA_REQUESTS',
  });
}

/** Subtracts the cost of a question to an assistant from the account's tokens. Throws if no tokens are left. */
export function spendAssistantTokens({ user }: Account, count: number): void {
  if (user.assistantToken <= 0) throw new ServiceFailure(403, 'assistant_tokens_used', 'AssistantNotLeftTokenError');
  user.assistantToken = Math.max(0, user.assistantToken - count);
}

// Looks up a model in the service's lists, and finds the icon of a model or of its maker, and the plan that it needs.
import type { ModelIconUrls, ModelInfo, PlanKey, UserRecord } from '~/foundation/api/types';
import { findGroupedModel } from './modelNames';
import { type ModelsState, modelsStore } from './modelsStore';

interface Details {
  models: Map<string, ModelInfo>;
  makers: Map<string, ModelIconUrls>;
}

function collectDetails(lists: NonNullable<ModelsState['lists']>): Details {
  const all = [lists.chat, lists.image, lists.video, lists.realtime].flatMap((list) => list?.all ?? []);
  const models = new Map(all.map((info) => [info.model, info]));
  const makers = new Map<string, ModelIconUrls>();
  for (const { developerCompany, model } of all) {
    const icon = models.get(model)?.icon;
    if (icon && developerCompany && !makers.has(developerCompany)) makers.set(developerCompany, icon);
  }
  return { models, makers };
}

const collected = new WeakMap<object, Details>();

function detailsOf({ lists }: ModelsState): Details | undefined {
  if (!lists) return undefined;
  const details = collected.get(lists) ?? collectDetails(lists);
  collected.set(lists, details);
  return details;
}

/**
 * Returns the details of a model, or undefined if the service doesn't list it. The list of the assistants' models isn't
 * searched, because the text models contain them, too.
 */
export const modelInfoOf = (id: string, models: ModelsState = modelsStore.getState()): ModelInfo | undefined =>
  detailsOf(models)?.models.get(id);

/** Returns the model's own icon, or the icon of its maker. */
export function findModelIcon(models: ModelsState, id?: string, maker?: string): ModelIconUrls | undefined {
  const info = id ? modelInfoOf(id, models) : undefined;
  const own = info?.icon ?? (id ? findGroupedModel(models.textGroup, id)?.icon : undefined);
  return own ?? detailsOf(models)?.makers.get(maker ?? info?.developerCompany ?? '');
}

const PLANS_UPWARD: PlanKey[] = ['standard', 'premium', 'zezir', 'business'];

/** Returns the lowest plan that includes the model, if the user's own plan doesn't. */
export function planNeededFor(model: ModelInfo | undefined, user: UserRecord | null): PlanKey | undefined {
  const own = user?.subscription?.type ?? 'free';
  if (!user || !model?.plans || model.plans[own]) return undefined;
  return PLANS_UPWARD.find((plan) => model.plans?.[plan]);
}

// What the model picker shows, and what a press in it means.
import type { ModelInfo, ModelList, PlanKey, UserRecord } from '~/foundation/api/types';
import { lookUp } from '~/foundation/format/lookUp';

export type ModelSort =
  'relevance' | 'company_asc' | 'company_desc' | 'intelligence_desc' | 'intelligence_asc' | 'price_desc' | 'price_asc';

export interface PickerView {
  activeTab: 'actual' | 'all';
  /** Empty for all companies. */
  selectedCompany: string;
  sortType: ModelSort;
}

export const DEFAULT_PICKER_VIEW: PickerView = { activeTab: 'actual', selectedCompany: '', sortType: 'relevance' };

/** In the order of character codes. */
export const companiesOf = (models: readonly ModelInfo[]): string[] =>
  [...new Set(models.map(({ developerCompany }) => developerCompany).filter(Boolean))].sort();

const companyOf = ({ developerCompany }: ModelInfo) => developerCompany ?? '';
const priceOf = ({ price }: ModelInfo) => price?.[0]?.countNumber ?? 0;
const intelligenceOf = ({ intelligence }: ModelInfo) => intelligence ?? 0;

const COMPARISONS: Partial<Record<ModelSort, (a: ModelInfo, b: ModelInfo) => number>> = {
  company_asc: (a, b) => companyOf(a).localeCompare(companyOf(b)),
  company_desc: (a, b) => companyOf(b).localeCompare(companyOf(a)),
  intelligence_asc: (a, b) => intelligenceOf(a) - intelligenceOf(b),
  intelligence_desc: (a, b) => intelligenceOf(b) - intelligenceOf(a),
  price_asc: (a, b) => priceOf(a) - priceOf(b),
  price_desc: (a, b) => priceOf(b) - priceOf(a),
};

/** A choice of fewer models is filled up from all of them. */
const ENOUGH_MODELS = 9;

export function filterOfferedModels(list: ModelList, isOffered?: (model: ModelInfo) => boolean): ModelList {
  if (!isOffered) return list;
  const all = list.all.filter(isOffered);
  const actual = list.actual.filter(isOffered);
  const others = all.filter(({ model }) => !actual.some((known) => known.model === model));
  return { actual: [...actual, ...others.slice(0, Math.max(0, ENOUGH_MODELS - actual.length))], all };
}

function findModels({ actual, all }: ModelList, words: string): ModelInfo[] {
  const seen = new Set<string>();
  return [...actual, ...all].filter(({ title, developerCompany, model }) => {
    const isNew = !seen.has(model);
    seen.add(model);
    return isNew && [title, developerCompany, model].some((text) => text?.toLowerCase().includes(words));
  });
}

/** A search looks through everything; without one the tab, the company and the order count. */
export function modelsToShow(list: ModelList, { activeTab, selectedCompany, sortType }: PickerView, search: string) {
  const words = search.trim().toLowerCase();
  if (words) return findModels(list, words);

  const models = activeTab === 'actual' ? list.actual : list.all;
  const ofCompany = models.filter(({ developerCompany }) => selectedCompany && developerCompany === selectedCompany);
  const shown = ofCompany.length > 0 ? ofCompany : models;
  const compare = lookUp(COMPARISONS, sortType);
  return compare ? [...shown].sort(compare) : shown;
}

/** Ticks or unticks a model; a full choice takes no more. */
export function toggleModel(chosen: readonly string[], id: string, maxModels: number): readonly string[] {
  if (chosen.includes(id)) return chosen.filter((other) => other !== id);
  return chosen.length < maxModels ? [...chosen, id] : chosen;
}

const PLANS_UPWARD: PlanKey[] = ['standard', 'premium', 'zezir', 'business'];

/** The lowest plan with the model, when the user's own lacks it. */
export function planNeededFor({ plans }: ModelInfo, user: UserRecord | null): PlanKey | undefined {
  const own = user?.subscription?.type ?? 'free';
  if (!user || !plans || plans[own]) return undefined;
  return PLANS_UPWARD.find((plan) => plans[plan]);
}

/** Where an arrow key leads in a grid of cards; undefined for other keys. */
export function nextCardIndex(key: string, place: number, count: number, columns: number): number | undefined {
  const steps: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns };
  if (key === 'Home') return 0;
  if (key === 'End') return count - 1;
  const step = steps[key];
  if (step === undefined) return undefined;
  const next = place + step;
  return next >= 0 && next < count ? next : place;
}

// Decides which models the picker shows, and what clicks and keys do in it.
import type { ModelInfo, ModelList } from '~/foundation/api/types';
import { lookUp } from '~/foundation/format/lookUp';

/**
 * The orders in which the picker can sort models. The values are stored (see PickerView), so they must stay as they
 * are.
 */
export type ModelSort =
  'relevance' | 'company_asc' | 'company_desc' | 'intelligence_desc' | 'intelligence_asc' | 'price_desc' | 'price_asc';

/**
 * The chosen tab, company and order. Stored in local storage under `selected_tab_models`, so fields and values must
 * stay as they are.
 */
export interface PickerView {
  activeTab: 'actual' | 'all';
  /** An empty text means all companies. */
  selectedCompany: string;
  sortType: ModelSort;
}

/** The tab, the company and the order before the user has chosen others. */
export const DEFAULT_PICKER_VIEW: PickerView = { activeTab: 'actual', selectedCompany: '', sortType: 'relevance' };

/** Returns the companies, sorted by character code. */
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

/** If the list of current models has fewer models than this, other models are added until it has this number. */
const ENOUGH_MODELS = 9;

/**
 * Returns the list of current models and the list of all models, both without the models that aren't offered. If only a
 * few current models remain, other offered models are added to them.
 */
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

/**
 * Returns the models to show. A search covers all models. Without a search, the tab, the company and the order decide.
 * If the tab has no models of the chosen company, it shows the models of all companies.
 */
export function modelsToShow(list: ModelList, { activeTab, selectedCompany, sortType }: PickerView, search: string) {
  const words = search.trim().toLowerCase();
  if (words) return findModels(list, words);

  const models = activeTab === 'actual' ? list.actual : list.all;
  const ofCompany = models.filter(({ developerCompany }) => selectedCompany && developerCompany === selectedCompany);
  const shown = ofCompany.length > 0 ? ofCompany : models;
  const compare = lookUp(COMPARISONS, sortType);
  return compare ? [...shown].sort(compare) : shown;
}

/** Adds or removes a model. The last model stays, and if the maximum is reached, no model is added. */
export function toggleModel(selected: readonly string[], id: string, max: number): readonly string[] {
  if (!selected.includes(id)) return selected.length < max ? [...selected, id] : selected;
  return selected.length > 1 ? selected.filter((other) => other !== id) : selected;
}

/** Returns the index of the card to which an arrow key, Home or End moves the focus, or undefined for other keys. */
export function nextCardIndex(key: string, place: number, count: number, columns: number): number | undefined {
  const steps: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns };
  if (key === 'Home') return 0;
  if (key === 'End') return count - 1;
  const step = steps[key];
  if (step === undefined) return undefined;
  const next = place + step;
  return next >= 0 && next < count ? next : place;
}

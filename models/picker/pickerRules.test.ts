/*
 * Checks the picker's rules as plain functions, without rendering anything. Four small models
 * serve as the shared data, and most results are compared as a string of ids, so that one
 * comparison covers both the content and the order.
 */
import { describe, expect, test } from 'vitest';
import type { ModelInfo, UserRecord } from '~/foundation/api/types';
import { planNeededFor } from '../modelDetails';
import {
  companiesOf,
  DEFAULT_PICKER_VIEW,
  modelsToShow,
  nextCardIndex,
  type PickerView,
  toggleModel,
} from './pickerRules';

/**
 * Without `countNumber`, the model has no price list at all, which the test of the price order
 * needs.
 */
const info = (model: string, developerCompany: string, intelligence: number, countNumber?: number): ModelInfo => ({
  model,
  title: `The ${model}`,
  developerCompany,
  intelligence,
  price: countNumber === undefined ? undefined : [{ count: '', countNumber }],
});

const ada = info('ada', 'xAI', 2, 5);
const bo = info('bo', 'Zeta', 4, 1);
const cy = info('cy', 'Zeta', 2);
const old = info('old', 'Antique', 1, 9);
/**
 * The two lists have different orders, and only `all` contains `old`, so a result reveals which
 * list it came from and whether its order was kept.
 */
const list = { actual: [ada, bo, cy], all: [old, cy, ada, bo] };

const idsOf = (models: ModelInfo[]) => models.map(({ model }) => model).join(' ');
/**
 * Each case names only the settings that differ from the default view.
 */
const show = (view: Partial<PickerView>, search = '') =>
  idsOf(modelsToShow(list, { ...DEFAULT_PICKER_VIEW, ...view }, search));

describe('the shown models', () => {
  // Ties and missing values decide several rows. `ada` and `cy` both have intelligence 2, so they
  // keep their order before `bo` with 4. By falling price, `ada` has 5, `bo` has 1, and `cy`
  // without a price comes last. The search ' THE ' matches every title despite its spaces and
  // capitals, and the current models come before `old`.
  test.each<[what: string, view: Partial<PickerView>, search: string, shown: string]>([
    ['are the current ones by default', {}, '', 'ada bo cy'],
    ['are all models in the tab "all"', { activeTab: 'all' }, '', 'old cy ada bo'],
    ['are those of the chosen company', { selectedCompany: 'Zeta' }, '', 'bo cy'],
    ['are all of the tab if it has none of the chosen company', { selectedCompany: 'Antique' }, '', 'ada bo cy'],
    ['keep their order if they are equal', { sortType: 'intelligence_asc' }, '', 'ada cy bo'],
    ['count as free if they have no price', { sortType: 'price_desc' }, '', 'ada bo cy'],
    ['are sorted by company, with capital and small letters alike', { sortType: 'company_asc' }, '', 'ada bo cy'],
    [
      'are all matches of a search, whatever the tab, company and order',
      { selectedCompany: 'Zeta', sortType: 'price_asc' },
      ' THE ',
      'ada bo cy old',
    ],
    ['are found by their company', {}, 'zeta', 'bo cy'],
    ['are not filtered by a search for spaces', { activeTab: 'all' }, '  ', 'old cy ada bo'],
  ])('%s', (_, view, search, shown) => {
    expect(show(view, search)).toBe(shown);
  });

  test('a model without a company does not hide other models', () => {
    // The empty text is also the company menu's value for "all companies", so a model with an
    // empty company must not turn it into a filter.
    const nobodys = info('di', '', 3);
    expect(idsOf(modelsToShow({ actual: [nobodys, ada], all: [] }, DEFAULT_PICKER_VIEW, ''))).toBe('di ada');
  });

  test('each company is listed once, and capital letters come first', () => {
    // Unlike the sort order of the models, this order depends on case: 'Zeta' comes before 'xAI'.
    expect(companiesOf(list.all)).toEqual(['Antique', 'Zeta', 'xAI']);
  });
});

test('at the maximum, no model can be added, and the last one can not be removed', () => {
  expect(toggleModel(['a'], 'b', 2)).toEqual(['a', 'b']);
  expect(toggleModel(['a', 'b'], 'c', 2)).toEqual(['a', 'b']);
  expect(toggleModel(['a', 'b'], 'a', 2)).toEqual(['b']);
  expect(toggleModel(['b'], 'b', 2)).toEqual(['b']);
});

test('the lowest plan with the model is only shown to users whose plan does not include it', () => {
  const plans = { free: false, standard: false, premium: true, zezir: true, business: true };
  // Without a type, the user has no subscription.
  const userWith = (type?: string) => ({ subscription: type && { type } }) as UserRecord;
  // `free` and `standard` are false, so `premium` is the first plan that includes the model.
  expect(planNeededFor({ ...ada, plans }, userWith())).toBe('premium');
  expect(planNeededFor({ ...ada, plans }, userWith('zezir'))).toBeUndefined();
  expect(planNeededFor(ada, userWith())).toBeUndefined();
});

// The cards stand in rows 0–2, 3–5 and 6. Down from 1 leads to 4, but down from 5 would lead to 8,
// past the last card, so the focus stays. Up from 1 stays as well. For a key that doesn't move the
// focus, the result is undefined, and `ModelGrid` leaves the event to the browser.
test.each([
  ['ArrowDown', 1, 4],
  ['ArrowDown', 5, 5],
  ['ArrowUp', 1, 1],
  ['ArrowLeft', 3, 2],
  ['End', 0, 6],
  ['Enter', 0, undefined],
])('pressing %s on card %i of seven, with three cards in a row', (key, place, next) => {
  expect(nextCardIndex(key, place, 7, 3)).toBe(next);
});

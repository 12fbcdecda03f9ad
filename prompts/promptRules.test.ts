/*
 * Checks the order, the filter and the choice of language with a few fixed prompts and no service.
 */
import { expect, test } from 'vitest';
import { buttonTextOf, cardTextOf, categoriesOf, filterAndSortPrompts } from './promptRules';
import type { Prompt } from './types';

/**
 * The user's own prompt is last here, so the expected order 4, 1, 2, 3 proves that sorting moved
 * it.
 */
const prompts: Prompt[] = [
  { id: 1, text: 'Пиши код', textEn: 'Write code', category: 'coding', isCommon: true },
  { id: 2, text: 'Рисуй', textEn: 'Paint', category: 'art', isCommon: true },
  { id: 3, text: 'Проверь код', textEn: 'Review code', category: 'coding', isCommon: true },
  { id: 4, text: 'My own', textEn: '', category: 'custom' },
];

// Each `choice` overrides the defaults in the test, which are an empty search and no current
// prompt. "CODE" finds 1 and 3 through their English texts, whatever the case of the letters.
test.each([
  ['the user’s own prompts come first', {}, [4, 1, 2, 3]],
  ['the current prompt comes before all others', { currentId: 3 }, [3, 4, 1, 2]],
  ['only prompts of the chosen category are shown', { category: 'coding', currentId: 2 }, [1, 3]],
  ['two letters don’t start a search', { search: 'co' }, [4, 1, 2, 3]],
  ['three letters start a search in both languages', { search: 'CODE' }, [1, 3]],
  ['a search finds only prompts of the chosen category', { search: 'код', category: 'art' }, []],
])('%s', (_, choice, ids) => {
  const chosen = filterAndSortPrompts(prompts, { search: '', currentId: null, ...choice });
  expect(chosen.map(({ id }) => id)).toEqual(ids);
});

// Two prompts have the category "coding", but it is expected once.
test('each category is listed once, in the order of the prompts', () => {
  expect(categoriesOf(prompts)).toEqual(['coding', 'art', 'custom']);
});

const own = { id: 5, text: 'Coach', textEn: '', category: 'custom' };

// German tells the two functions apart: the button shows the original, the card the translation.
test.each([
  ['en', prompts[0], 'Write code', 'Write code'],
  ['de', prompts[0], 'Пиши код', 'Write code'],
  ['ru', prompts[0], 'Пиши код', 'Пиши код'],
  ['en', own, 'Coach', 'Coach'],
])('in language "%s", the texts on the button and the card of %o', (language, prompt, button, card) => {
  expect([buttonTextOf(prompt as Prompt, language), cardTextOf(prompt as Prompt, language)]).toEqual([button, card]);
});

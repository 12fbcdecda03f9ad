// Decides which prompts are shown, in what order and in which language.
import type { Prompt } from './types';

/** The category of prompts that users have written themselves. */
export const CUSTOM_CATEGORY = 'custom';

/** Shorter searches are ignored, because they would only make the list flicker. */
const SHORTEST_SEARCH = 3;

interface PromptFilter {
  /** Without a category, the prompts of all categories are shown. */
  category?: string;
  search: string;
  currentId: number | null;
}

/**
 * Returns the prompts that match the category and the search. The prompt of the chat or folder comes first, then the
 * user's own prompts, then the others in the order of the service.
 */
export function filterAndSortPrompts(
  prompts: readonly Prompt[],
  { category, search, currentId }: PromptFilter,
): Prompt[] {
  const wanted = search.toLowerCase();
  const matches = ({ text, textEn }: Prompt) =>
    wanted.length < SHORTEST_SEARCH || [text, textEn].some((version) => version?.toLowerCase().includes(wanted));
  const rank = (prompt: Prompt) => (prompt.id === currentId ? 0 : prompt.category === CUSTOM_CATEGORY ? 1 : 2);

  return prompts
    .filter((prompt) => (!category || prompt.category === category) && matches(prompt))
    .sort((one, other) => rank(one) - rank(other));
}

/** Returns each category of the prompts once. */
export const categoriesOf = (prompts: readonly Prompt[]): string[] => [
  ...new Set(prompts.flatMap(({ category }) => category || [])),
];

/**
 * Returns the text of a prompt's card: the original for Russian readers, otherwise the English translation. A user's
 * own prompt has no translation, so everybody sees its original.
 */
export const cardTextOf = ({ text, textEn }: Prompt, language: string): string =>
  (language === 'ru' ? text || textEn : textEn || text) ?? '';

/**
 * Returns the label of the button on which the prompt of a chat or folder is written. English readers see the
 * translation, if there is one. All others see the original.
 */
export const buttonTextOf = ({ text, textEn, category }: Prompt, language: string): string =>
  (language === 'en' && category !== CUSTOM_CATEGORY && textEn) || text;

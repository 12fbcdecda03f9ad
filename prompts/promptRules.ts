// Which prompts are shown, in what order and in which language.
import type { Prompt } from './types';

/** What users write themselves. */
export const CUSTOM_CATEGORY = 'custom';

/** Shorter searches would only make the list flicker. */
const SHORTEST_SEARCH = 3;

interface PromptFilter {
  /** Without one prompts of every category are shown. */
  category?: string;
  search: string;
  currentId: number | null;
}

/** The prompt in force first, then the user's own ones, then the others as the service orders them. */
export function filterAndSortPrompts(
  prompts: readonly Prompt[],
  { category, search, currentId }: PromptFilter,
): Prompt[] {
  const wanted = search.toLowerCase();
  const matches = ({ text, textEn = '' }: Prompt) =>
    wanted.length < SHORTEST_SEARCH || [text, textEn].some((version) => version.toLowerCase().includes(wanted));
  const rank = (prompt: Prompt) => (prompt.id === currentId ? 0 : prompt.category === CUSTOM_CATEGORY ? 1 : 2);

  return prompts
    .filter((prompt) => (!category || prompt.category === category) && matches(prompt))
    .sort((one, other) => rank(one) - rank(other));
}

export const categoriesOf = (prompts: readonly Prompt[]): string[] => [
  ...new Set(prompts.flatMap(({ category }) => category || [])),
];

/** What a card shows: a user's own prompt exists in one language only. */
export const cardTextOf = ({ text, textEn = '' }: Prompt, language: string): string =>
  language === 'ru' ? text || textEn : textEn || text;

/** What the button shows: everyone but English readers sees the original. */
export const buttonTextOf = ({ text, textEn, category }: Prompt, language: string): string =>
  (language === 'en' && category !== CUSTOM_CATEGORY && textEn) || text;

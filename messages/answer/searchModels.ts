/** Models that search the web. In their answers the user can click links, and numbers such as "[1]" lead to sources. */
const SEARCH_MODELS: ReadonlySet<string | undefined> = new Set([
  'perplexity',
  'perplexity-pro',
  'gpt-4o-search-preview',
  'o4-mini-deep-research',
  'gemini-2-flash-search',
  'gemini-3-pro-search',
  'gemini-3-flash-search',
]);

/** Returns whether a text model searches the web for its answers. */
export const isSearchModel = (model: string | undefined): boolean => SEARCH_MODELS.has(model);

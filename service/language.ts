// Finds the language of a request, and the product's texts in that language.
import { readFileSync } from 'node:fs';
import type { Context } from 'hono';
import { getCookie } from 'hono/cookie';

const LOCALES = new URL('../packages/shared/locales/', import.meta.url);

type Catalogue = Record<string, string>;

const catalogues = new Map<string, Catalogue>();

/**
 * Returns the language that the user has chosen, or else the browser's first one, such as "de" for "de-AT,en;q=0.5".
 */
export function languageOf(c: Context): string {
  const wanted = getCookie(c, 'lang') ?? c.req.header('accept-language')?.trim() ?? '';
  const [code] = /^[a-z]{2}(?![a-z])/i.exec(wanted) ?? ['en'];
  return code.toLowerCase();
}

function catalogueOf(language: string, namespace: string): Catalogue {
  const path = `${language}/${namespace}.json`;
  const known = catalogues.get(path);
  if (known) return known;
  let catalogue: Catalogue = {};
  try {
    catalogue = JSON.parse(readFileSync(new URL(path, LOCALES), 'utf8'));
  } catch {
    // If a language has no catalogue, `productText` uses the English text.
  }
  catalogues.set(path, catalogue);
  return catalogue;
}

/** Returns a text from the client's catalogues, in English if this language doesn't have it. */
export function productText(language: string, namespace: string, key: string): string {
  return catalogueOf(language, namespace)[key] ?? catalogueOf('en', namespace)[key] ?? key;
}

/** Returns "1 request" or "3 запроса". The catalogues have one text for each plural form. */
export function requestsText(language: string, count: number): string {
  const form = new Intl.PluralRules(language).select(count);
  const key = { one: 'gpt_4_1_nano', few: 'gpt_4_1' }[form as string] ?? 'grok';
  return productText(language, 'price_models', key).replace('{{count}}', String(count));
}

/** Returns "5 seconds" in this language. */
export function secondsText(language: string, seconds: number): string {
  return new Intl.NumberFormat(language, { style: 'unit', unit: 'second', unitDisplay: 'long' }).format(seconds);
}

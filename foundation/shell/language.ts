// The interface texts: one language a page load, looked up by "namespace:key".
import { appConfig } from '~/foundation/config/appConfig';
import { getCookie, LANG_COOKIE, setPreferenceCookie } from '~/foundation/config/cookieStore';
import { lookUp } from '~/foundation/format/lookUp';
import { sleep } from '~/foundation/format/sleep';
import type { Translate } from '~/foundation/format/translate';
import { textsAddress } from '~/foundation/http/earlyRequests';
import { fetchText } from '~/foundation/http/fetchText';
import { toHttpError } from '~/foundation/http/httpError';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { localStore } from '~/foundation/native/storage';

export type { Translate };
export type TextCatalogue = Record<string, string>;
export type TextValues = Record<string, string | number>;

const LANG_STORAGE_KEY = 'lang';
const DEFAULT_NAMESPACE = 'common';
/** With a namespace. */
const KEY = /^([a-z_]+):(\S+)$/;

let language: string = appConfig.DEFAULT_LANGUAGE;
let texts: Partial<Record<string, TextCatalogue>> = {};

export const currentLanguage = (): string => language;

/** Puts a language and its catalogues in force. */
export function activateTexts(code: string, catalogues: Partial<Record<string, TextCatalogue>>): void {
  language = code;
  texts = catalogues;
}

/**
 * The text as its catalogue holds it, placeholders and all. A text that is missing shows as its bare key, and what is no
 * key stays as it is.
 */
export function lookUpText(key: string): string {
  const [, namespace = DEFAULT_NAMESPACE, name = key] = KEY.exec(key) ?? [];
  return lookUp(lookUp(texts, namespace) ?? {}, name) ?? name;
}

export const fillPlaceholders = (text: string, values: TextValues): string =>
  text.replace(/\{\{\s*(\w+)\s*\}\}/g, (placeholder, name) => String(values[name] ?? placeholder));

export const translate: Translate = (key, values = {}) => fillPlaceholders(lookUpText(key), values);

/** All catalogues of a language, by namespace. They come in one file: half a language is worse than another one. */
export const loadLocaleBundles = async (code: string): Promise<Record<string, TextCatalogue>> =>
  JSON.parse(await fetchText(textsAddress(code)));

const chooseLanguage = (): string =>
  getCookie(LANG_COOKIE) || navigator.language?.split('-')[0] || appConfig.DEFAULT_LANGUAGE;

async function activateLanguage(code: string): Promise<void> {
  activateTexts(code, await loadLocaleBundles(code));
  rememberLanguage(code);
  document.documentElement.lang = code;
}

// The service calls and the phone shell read the language here.
const rememberLanguage = (code: string) => localStore.setItem(LANG_STORAGE_KEY, code);

/**
 * Browsers say so of what gets lost on its way. Anything else is an answer. The phone application brings its texts along,
 * and there an iPhone says the same of a language that isn't among them.
 */
const asLost = (failure: unknown) =>
  Promise.reject(failure instanceof TypeError && !import.meta.env.VITE_SITE_URL ? toHttpError(failure) : failure);

const NEXT_TRY_MS = 3000;

/**
 * Loads the language of this page load. A line that is gone is waited for: without it there is no other language either.
 * One that the service doesn't have gives way to the default at once. Where that is missing, too, a new release is being
 * put in place, and both will be there.
 */
export async function loadLanguage(code = chooseLanguage()): Promise<void> {
  try {
    await retryWithBackoff(() => activateLanguage(code).catch(asLost), undefined, Number.POSITIVE_INFINITY);
  } catch (failure) {
    console.error('Failed to load locale', failure);
    if (code !== appConfig.DEFAULT_LANGUAGE) await loadLanguage(appConfig.DEFAULT_LANGUAGE);
    else await sleep(NEXT_TRY_MS).then(() => loadLanguage());
  }
}

/** A language is settled for the life of a page: choosing another one starts the page anew. */
export function updateLanguage(code: string): void {
  setPreferenceCookie(LANG_COOKIE, code);
  rememberLanguage(code);
  window.location.reload();
}

export interface LanguageContextValue {
  t: Translate;
  updateLanguage: (code: string) => void;
  currentLang: string;
  /** For date and number formats: "ru-RU", "kk-KK". */
  locale: string;
}

export const useLanguage = (): LanguageContextValue => ({
  t: translate,
  updateLanguage,
  currentLang: language,
  locale: `${language}-${language.toUpperCase()}`,
});

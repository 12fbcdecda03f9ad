// The interface texts, each with a key such as "common:yes". Their language changes only when the page is reloaded.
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
/** The interface texts of one namespace, by key. */
export type TextCatalogue = Record<string, string>;
/** The values for the placeholders of an interface text. */
export type TextValues = Record<string, string | number>;

const LANG_STORAGE_KEY = 'lang';
const DEFAULT_NAMESPACE = 'common';
/** Matches a key with a namespace. */
const KEY = /^([a-z_]+):(\S+)$/;

let language: string = appConfig.DEFAULT_LANGUAGE;
let texts: Partial<Record<string, TextCatalogue>> = {};

/** Returns the code of the interface's language, such as "ru". */
export const currentLanguage = (): string => language;

/** Sets the language and its texts. */
export function activateTexts(code: string, catalogues: Partial<Record<string, TextCatalogue>>): void {
  language = code;
  texts = catalogues;
}

/**
 * Returns the text for a key, with its placeholders not yet filled. A key without a namespace belongs to "common". If
 * there is no text for the key, returns the key without its namespace. A string that isn't a key, such as an error
 * message from the service, is returned unchanged.
 */
export function lookUpText(key: string): string {
  const [, namespace = DEFAULT_NAMESPACE, name = key] = KEY.exec(key) ?? [];
  return lookUp(lookUp(texts, namespace) ?? {}, name) ?? name;
}

/** Replaces placeholders such as "{{count}}" with their values. */
export const fillPlaceholders = (text: string, values: TextValues): string =>
  text.replace(/\{\{\s*(\w+)\s*\}\}/g, (placeholder, name) => String(values[name] ?? placeholder));

/** Returns the interface text for a key, with its placeholders filled. */
export const translate: Translate = (key, values = {}) => fillPlaceholders(lookUpText(key), values);

/**
 * Loads all catalogues of a language, by namespace. They are in one file, so that either all of them load or none. A
 * page in another language is better than a page without some of its texts.
 */
export const loadLocaleBundles = async (code: string): Promise<Record<string, TextCatalogue>> =>
  JSON.parse(await fetchText(textsAddress(code)));

const chooseLanguage = (): string =>
  getCookie(LANG_COOKIE) || navigator.language?.split('-')[0] || appConfig.DEFAULT_LANGUAGE;

async function activateLanguage(code: string): Promise<void> {
  activateTexts(code, await loadLocaleBundles(code));
  rememberLanguage(code);
}

// `httpClient` and the phone app read the language from this entry.
const rememberLanguage = (code: string) => localStore.setItem(LANG_STORAGE_KEY, code);

/**
 * Browsers throw a `TypeError` if no response arrives. Turns this error into an `HttpError`, so that the download is
 * retried. The phone app contains its texts, and an iPhone throws the same error if the app doesn't contain a language.
 * A retry can't help then, so the phone app doesn't change the error.
 */
const asLost = (failure: unknown) =>
  Promise.reject(failure instanceof TypeError && !import.meta.env.VITE_SITE_URL ? toHttpError(failure) : failure);

const NEXT_TRY_MS = 3000;

/**
 * Loads the interface texts in the user's language. Retries while no response arrives, for example while the device is
 * offline, because no other language could be loaded then either. After any other failure, for example if the service
 * doesn't have the language, loads the default one. If that fails, too, a new release is probably being deployed, so
 * the function starts again after a pause.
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

/** Stores the language that the user has chosen, and reloads the page, which then loads the texts in this language. */
export function updateLanguage(code: string): void {
  setPreferenceCookie(LANG_COOKIE, code);
  rememberLanguage(code);
  window.location.reload();
}

/** What `useLanguage` returns. */
export interface LanguageContextValue {
  t: Translate;
  updateLanguage: (code: string) => void;
  currentLang: string;
  /** For date and number formats: "ru-RU", "kk-KK". */
  locale: string;
}

/** Returns the function `t`, which translates, the interface's language, and a function that changes the language. */
export const useLanguage = (): LanguageContextValue => ({
  t: translate,
  updateLanguage,
  currentLang: language,
  locale: `${language}-${language.toUpperCase()}`,
});

// Finds out what the browser knows about the user's language. Chromium doesn't know some of our languages at all, and
// lacks the words for dates in others.

const known = new Map<string, boolean>();

/** Tells whether the browser writes dates in this language, not in English or with codes such as "-4 d". */
export function hasDateWords(locale: string): boolean {
  let isKnown = known.get(locale);
  if (isKnown === undefined) {
    isKnown =
      Intl.RelativeTimeFormat.supportedLocalesOf(locale).length > 0 &&
      (locale.startsWith('en') ||
        new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(-1, 'month') !== 'last month');
    known.set(locale, isKnown);
  }
  return isKnown;
}

/**
 * Returns the locale for formatting numbers with the digits 0–9. If the browser doesn't fully support the language,
 * numbers are formatted as in Russian.
 */
export const numberLocale = (locale: string): string => (hasDateWords(locale) ? `${locale}-u-nu-latn` : 'ru-RU');

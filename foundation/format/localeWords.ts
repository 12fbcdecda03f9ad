// What a browser knows of the user's language. Chromium lacks some of ours wholly, and the words for dates in others.

const known = new Map<string, boolean>();

/** Whether the browser writes dates as the language does, rather than in English or in codes such as "-4 d". */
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

/** Numbers have the same digits in every language; where the browser can't help, they are written as in Russian. */
export const numberLocale = (locale: string): string => (hasDateWords(locale) ? `${locale}-u-nu-latn` : 'ru-RU');

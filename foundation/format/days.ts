// The functions for dates that every page needs. `dates.ts` formats dates.

/** The service sends dates as text. An unreadable date must be shown as an empty text, never as "Invalid Date". */
export type DateInput = Date | string | number;

/** Returns a new `Date`, or null if the date is unreadable. */
export function parseDate(date: DateInput): Date | null {
  const copy = new Date(date);
  return Number.isNaN(copy.getTime()) ? null : copy;
}

/**
 * Returns the date that is `days` days later, as ISO text. Returns null if the date is missing or unreadable, or if
 * `days` is missing or 0.
 */
export function addDaysIso(date: DateInput | null | undefined, days: number | null | undefined): string | null {
  const result = date ? parseDate(date) : null;
  if (!result || !days) return null;
  result.setDate(result.getDate() + days);
  return Number.isNaN(result.getTime()) ? null : result.toISOString();
}

// The functions for dates that every page needs. `dates.ts` formats dates.

/** The service sends dates as text. An unreadable date must be shown as an empty text, never as "Invalid Date". */
export type DateInput = Date | string | number;

export function parseDate(date: DateInput): Date | null {
  const copy = new Date(date);
  return Number.isNaN(copy.getTime()) ? null : copy;
}

export function addDaysIso(date: DateInput | null | undefined, days: number | null | undefined): string | null {
  const result = date ? parseDate(date) : null;
  if (!result || !days) return null;
  result.setDate(result.getDate() + days);
  return Number.isNaN(result.getTime()) ? null : result.toISOString();
}

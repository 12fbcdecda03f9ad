// What every page needs of dates. How they are written is in `dates.ts`.

/** The service sends dates as text. One that can't be read is shown as nothing, never as "Invalid Date". */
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

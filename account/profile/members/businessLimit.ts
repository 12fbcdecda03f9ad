// Reads the number of requests that the owner of a business plan allows a member.
import { toAsciiDigits } from '~/foundation/format/asciiDigits';

/** The number of requests that a member can use. Null means that there is no limit. */
export type RequestLimit = number | null;

/**
 * Returns the limit that the owner has typed, or undefined for a text that is no limit. A limit can't be higher than
 * the number of requests that the owner's plan has left. If the service doesn't tell that number, any limit is
 * accepted.
 */
export function parseRequestLimit(typed: string, maxLimit: number | null | undefined): RequestLimit | undefined {
  const text = toAsciiDigits(typed);
  if (!/^\d*$/.test(text)) return undefined;
  if (!text) return null;
  const limit = Number(text);
  return typeof maxLimit === 'number' ? Math.min(limit, Math.max(maxLimit, 0)) : limit;
}

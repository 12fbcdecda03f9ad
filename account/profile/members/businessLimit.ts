// Reads the number of requests that the owner of a business plan allows a member.
import { toAsciiDigits } from '~/foundation/format/asciiDigits';

/** The number of requests that a member can use. Null means that there is no limit. */
export type RequestLimit = number | null;

/**
 * Returns the number that the owner has typed, null for an empty text, or undefined for a text that isn't a number.
 * `maxLimit` is the number of requests that the owner's plan has left. A higher number is lowered to `maxLimit`. If
 * nothing is left, or the service hasn't told `maxLimit`, any number is accepted, because the limit also holds for the
 * requests that come later.
 */
export function parseRequestLimit(typed: string, maxLimit: number | null | undefined): RequestLimit | undefined {
  const text = toAsciiDigits(typed);
  if (!/^\d*$/.test(text)) return undefined;
  if (!text) return null;
  const limit = Number(text);
  return maxLimit && maxLimit > 0 ? Math.min(limit, maxLimit) : limit;
}

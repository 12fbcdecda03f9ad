// What the owner of a business plan may type as a member's limit.
import { toAsciiDigits } from '~/foundation/format/asciiDigits';

/** Null: no limit. */
export type RequestLimit = number | null;

/**
 * Undefined for a text that is no limit. An owner gives out what is left of the plan; where the service doesn't say how
 * much that is, any number will do.
 */
export function parseRequestLimit(typed: string, maxLimit: number | null | undefined): RequestLimit | undefined {
  const text = toAsciiDigits(typed);
  if (!/^\d*$/.test(text)) return undefined;
  if (!text) return null;
  const limit = Number(text);
  return typeof maxLimit === 'number' ? Math.min(limit, Math.max(maxLimit, 0)) : limit;
}

// What the owner of a business plan may type as a member's limit.
import { plainDigits } from '~/foundation/format/plainDigits';

/** Null: no limit. */
export type RequestLimit = number | null;

/**
 * Undefined for a text that is no limit. An owner gives out what is left of the plan; where the service doesn't say how
 * much that is, any number will do.
 */
export function readLimit(typed: string, maxLimit: number | null | undefined): RequestLimit | undefined {
  const text = plainDigits(typed);
  if (!/^\d*$/.test(text)) return undefined;
  if (!text) return null;
  const limit = Number(text);
  return typeof maxLimit === 'number' ? Math.min(limit, Math.max(maxLimit, 0)) : limit;
}

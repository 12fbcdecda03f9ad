/** Matches commands with their arguments, comments, and words in a row. */
const PIECES = new RegExp(
  [
    String.raw`\\(?:text(?!color)[a-z]*|mbox|[hf]box|tag|operatorname|begin|end)\*?\s*\{[^{}]*\}(?:\{[^{}]*\})?`,
    // Single characters after a command are its arguments, as in "\frac 1 2".
    String.raw`\\[a-z]+(?:\s+[\p{L}\p{N}](?![\p{L}\p{N}]))*`,
    String.raw`\\.`,
    '%.*',
    String.raw`[\p{L}\p{N}]+(?:\s+[\p{L}\p{N}]+)*`,
  ].join('|'),
  'giu',
);

/**
 * Keeps the spaces between words, because TeX draws "Gross margin" as one word. Single letters, as in "dx dy", stay
 * close together.
 */
export const keepSpacesBetweenWords = (tex: string): string =>
  tex.replace(PIECES, (piece) => (/^[^\\%]*\p{L}{3}/u.test(piece) ? piece.replace(/\s+/g, '\u00a0') : piece));

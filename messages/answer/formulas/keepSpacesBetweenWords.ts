/** Commands with what belongs to them alone, comments, and runs of words. */
const PIECES = new RegExp(
  [
    String.raw`\\(?:text(?!color)[a-z]*|mbox|[hf]box|tag|operatorname|begin|end)\*?\s*\{[^{}]*\}(?:\{[^{}]*\})?`,
    // Single signs behind a command are what it is about, as in "\frac 1 2".
    String.raw`\\[a-z]+(?:\s+[\p{L}\p{N}](?![\p{L}\p{N}]))*`,
    String.raw`\\.`,
    '%.*',
    String.raw`[\p{L}\p{N}]+(?:\s+[\p{L}\p{N}]+)*`,
  ].join('|'),
  'giu',
);

/** TeX draws "Gross margin" as one word. Letters that stand for themselves, as in "dx dy", come close together. */
export const keepSpacesBetweenWords = (tex: string): string =>
  tex.replace(PIECES, (piece) => (/^[^\\%]*\p{L}{3}/u.test(piece) ? piece.replace(/\s+/g, '\u00a0') : piece));

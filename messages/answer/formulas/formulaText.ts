// A "$" may begin a formula, a price or a variable of a program: what stands around it and its next one tells.
const GREEK = 'α-ωΑ-Ω';
const SIGN_OF_MATH = new RegExp(
  `\\\\[a-z]|[=+\\-*/^_{}()[\\]∑∫√∞${GREEK}]|\\d\\.\\d|x\\^?\\d|\\b(?:sin|cos|tan|log|ln|exp|sqrt)\\b`,
  'i',
);

/** Whether what stands between two "$" in a table is a formula, rather than money or words. */
export function isPlausibleMath(content: string): boolean {
  // "|x|" is as much of a formula as "x".
  const text = content.replace(/\\?\|/g, '').trim();
  if (text.length < 2) return new RegExp(`^[a-z${GREEK}]$`, 'i').test(text);
  return SIGN_OF_MATH.test(text);
}

/** No price and no sentence has them. */
const CLEAR_SIGN = /\\[a-z]|[=^_]/i;
/** "a + b" and "f(x)", but not "a, ". */
const LONE_LETTERS = /^\s*[\p{L}(](?:[^\p{L}]+\p{L})*(?:[^\p{L}]*[\d)\]}|'])?\s*$/u;
/** Two words that follow one another, or one with a colon, before anything that only TeX has. */
const PROSE =
  /^[^\\{^_]*?\p{L}['’]?\p{L}(?:['’"”»*]{0,4}\s{1,4}['"“«(*]{0,4}\p{L}\p{L}|[,;.]\s\p{Ll}\p{Ll}|\*{0,2}:\*{0,2}\s)/u;
/** Ends a bracket or a part of a sentence that began before it, or a table's cell; but "- x = 5" and "| \psi" don't. */
const GOES_ON =
  /^(?:[ \t]*(?:[,;)，；：。、）،؛]|[–—.:][ \t])|[ \t]+[-|][ \t](?!\d{0,4}(?:\\[a-z]|[a-z] ?[-+=^_<>*/])))/i;
const OTHER_CURRENCY = /[€£¥₽₴₹₸₺₩]/;

/** Whether words follow a "$" rather than a formula. Lines that are added to them later don't change it. */
export const isSentence = (text: string): boolean => GOES_ON.test(text) || PROSE.test(text);

export const BLANK_LINE = /\n[ \t]*\r?\n/;

/** Among words. An address has a "=" as well. */
const hasMath = (text: string): boolean => /=|\\[a-z]/i.test(text) && !text.includes('://');

/**
 * Whether the words below a "$$" that stands alone on its line are a formula, as in "Gross margin = …", rather than what a
 * restaurant with this price level offers. Such a formula has no blank line in it.
 */
export const isFormulaInWords = (text: string): boolean =>
  /^[ \t]*\r?\n/.test(text) && !BLANK_LINE.test(text) && hasMath(text);

/** Once its end is known, "Margin \times 100" is one, and so is "dx dy". */
const isWholeFormula = (content: string): boolean =>
  !GOES_ON.test(content) && (!PROSE.test(content) || hasMath(content) || !/\p{L}{3}/u.test(content));

/** Whether two "$$" hold a formula, rather than being the price levels of two restaurants: no word touches both of these. */
export const isDisplayedFormula = (content: string, after: string): boolean =>
  /[\p{L}\p{N}]|\\\S/u.test(content) &&
  (/^\p{L}.*\p{L}$/su.test(content) || isWholeFormula(content)) &&
  !endsWithinDollars(content, after);

/** "$–$$" and "$$ to $$$", but not $a$$b$. */
const endsWithinDollars = (content: string, after: string): boolean =>
  after === '$' && (!/^[\p{L}\p{N}\\]/u.test(content) || /\s$/.test(content));

/** Whether two "$" hold a formula. */
export function isFormula(content: string, before: string, after: string): boolean {
  // "$5 or $6", "$A$1", "${a}${b}"
  if (/[\d{]/.test(after) || readsAsPrice(content)) return false;
  if (!isWholeFormula(content) || endsWithinDollars(content, after)) return false;
  const startsApart = /^\s/.test(content);
  const endsApart = /\s$/.test(content);
  // "100 $ or 200 $", "US$ and A$"
  if (startsApart && /[a-z\d]$|\d\s$/i.test(before)) return false;
  // "10$-20$", but 2$x$ and 10$^3$
  if (/\d$/.test(before) && !/^[a-zα-ω\\^_({]/i.test(content)) return false;
  // "$HOME and $PATH"
  if (startsApart !== endsApart && !CLEAR_SIGN.test(content) && !LONE_LETTERS.test(content)) return false;
  // "$a = $b"
  if (endsApart) return !/[a-z_("']/i.test(after);
  // "$HOME/$USER", but the $n$th
  return !/[a-z_]/i.test(after) || /[\p{L}\p{N})}\]'!|]$/u.test(content);
}

/** "5 today, or 10" and "5/month, or 10". With a command or a sign of equality it is a formula. */
function readsAsPrice(content: string): boolean {
  if (!/^\s*\d/.test(content) || /\\[a-z]|\^/i.test(content)) return false;
  if (OTHER_CURRENCY.test(content)) return true;
  return content.includes('=') ? isSentence(content) : /(?:^|[\s,;，；。、،؛]|\d\/)\p{L}{2}|\([^()]*$/u.test(content);
}

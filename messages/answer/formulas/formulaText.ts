// A "$" can begin a formula, a price or a variable of a program. These functions tell which of them it is. They look at
// the text between two "$", and at the text before and after the two.
const GREEK = 'α-ωΑ-Ω';
const SIGN_OF_MATH = new RegExp(
  `\\\\[a-z]|[=+\\-*/^_{}()[\\]∑∫√∞${GREEK}]|\\d\\.\\d|x\\^?\\d|\\b(?:sin|cos|tan|log|ln|exp|sqrt)\\b`,
  'i',
);

/** Returns whether the text between two "$", or between "\(" and "\)", in a table is a formula, not money or words. */
export function isPlausibleMath(content: string): boolean {
  // "|x|" is a formula just like "x".
  const text = content.replace(/\\?\|/g, '').trim();
  if (text.length < 2) return new RegExp(`^[a-z${GREEK}]$`, 'i').test(text);
  return SIGN_OF_MATH.test(text);
}

/** Matches signs that usually belong to a formula: a TeX command, "=", "^" or "_". */
const CLEAR_SIGN = /\\[a-z]|[=^_]/i;
/**
 * Matches text that has single letters, but no words, such as "a + b" and "f(x)". The text must begin with a letter or
 * "(", and end with a letter, a digit or a closing sign, so "a, " doesn't match.
 */
const LONE_LETTERS = /^\s*[\p{L}(](?:[^\p{L}]+\p{L})*(?:[^\p{L}]*[\d)\]}|'])?\s*$/u;
/**
 * Matches a text that contains two words in a row, or one word with a colon. The text before these words must not
 * contain "\", "{", "^" or "_". A single letter doesn't count as a word.
 */
const PROSE =
  /^[^\\{^_]*?\p{L}['’]?\p{L}(?:['’"”»*]{0,4}\s{1,4}['"“«(*]{0,4}\p{L}\p{L}|[,;.]\s\p{Ll}\p{Ll}|\*{0,2}:\*{0,2}\s)/u;
/**
 * Matches text that continues the sentence or table row before the "$", because it begins with a comma, a closing
 * bracket, a dash or a similar sign. Formulas such as "- x = 5" and "| \psi" don't match.
 */
const GOES_ON =
  /^(?:[ \t]*(?:[,;)，；：。、）،؛]|[–—.:][ \t])|[ \t]+[-|][ \t](?!\d{0,4}(?:\\[a-z]|[a-z] ?[-+=^_<>*/])))/i;
const OTHER_CURRENCY = /[€£¥₽₴₹₸₺₩]/;

/**
 * Returns whether the text after a "$" reads as part of a sentence. Then the "$" usually belongs to a price, not to a
 * formula. A true result stays true when more lines of the answer arrive.
 */
export const isSentence = (text: string): boolean => GOES_ON.test(text) || PROSE.test(text);

/** Matches a line break and the blank line that follows it. */
export const BLANK_LINE = /\n[ \t]*\r?\n/;

/** Returns whether a text with words contains math. A web address doesn't count, although it can contain a "=". */
const hasMath = (text: string): boolean => /=|\\[a-z]/i.test(text) && !text.includes('://');

/**
 * Returns whether the text after a "$$" is a formula that contains words, such as "Gross margin = …". Such a formula
 * begins on the next line, has a "=" or a TeX command, and contains no blank line. If other words follow, the "$$" is
 * the price level of a restaurant.
 */
export const isFormulaInWords = (text: string): boolean =>
  /^[ \t]*\r?\n/.test(text) && !BLANK_LINE.test(text) && hasMath(text);

/** Returns whether the text between two "$" or two "$$" reads as a formula, such as "Margin \times 100" or "dx dy". */
const isWholeFormula = (content: string): boolean =>
  !GOES_ON.test(content) && (!PROSE.test(content) || hasMath(content) || !/\p{L}{3}/u.test(content));

/**
 * Returns whether the text between two "$$" is a formula. Otherwise both "$$" are price levels of restaurants. Words
 * that touch both "$$" are a formula, because no words stand so close to two price levels.
 */
export const isDisplayedFormula = (content: string, after: string): boolean =>
  /[\p{L}\p{N}]|\\\S/u.test(content) &&
  (/^\p{L}.*\p{L}$/su.test(content) || isWholeFormula(content)) &&
  !endsWithinDollars(content, after);

/**
 * Returns whether the closing "$" or "$$" is only the start of a longer price level, as in "$–$$" and "$$ to $$$". In
 * "$a$$b$" it isn't, because two formulas stand side by side.
 */
const endsWithinDollars = (content: string, after: string): boolean =>
  after === '$' && (!/^[\p{L}\p{N}\\]/u.test(content) || /\s$/.test(content));

/** Returns whether the text between two "$" is a formula. */
export function isFormula(content: string, before: string, after: string): boolean {
  // Not formulas: "$5 or $6", "$A$1", "${a}${b}"
  if (/[\d{]/.test(after) || readsAsPrice(content)) return false;
  if (!isWholeFormula(content) || endsWithinDollars(content, after)) return false;
  const startsApart = /^\s/.test(content);
  const endsApart = /\s$/.test(content);
  // Not formulas: "100 $ or 200 $", "US$ and A$"
  if (startsApart && /[a-z\d]$|\d\s$/i.test(before)) return false;
  // "10$-20$" is no formula, but 2$x$ and 10$^3$ contain one.
  if (/\d$/.test(before) && !/^[a-zα-ω\\^_({]/i.test(content)) return false;
  // Not a formula: "$HOME and $PATH"
  if (startsApart !== endsApart && !CLEAR_SIGN.test(content) && !LONE_LETTERS.test(content)) return false;
  // Not a formula: "$a = $b"
  if (endsApart) return !/[a-z_("']/i.test(after);
  // "$HOME/$USER" is no formula, but "the $n$th" contains one.
  return !/[a-z_]/i.test(after) || /[\p{L}\p{N})}\]'!|]$/u.test(content);
}

/**
 * Returns whether the text after a "$" reads as a price, as in "5 today, or 10" and "5/month, or 10". A price begins
 * with a digit, and contains no "^" and no TeX command. Text with a "=" is a price only if it is a sentence or contains
 * the sign of another currency.
 */
function readsAsPrice(content: string): boolean {
  if (!/^\s*\d/.test(content) || /\\[a-z]|\^/i.test(content)) return false;
  if (OTHER_CURRENCY.test(content)) return true;
  return content.includes('=') ? isSentence(content) : /(?:^|[\s,;，；。、،؛]|\d\/)\p{L}{2}|\([^()]*$/u.test(content);
}

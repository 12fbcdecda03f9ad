const GREEK = 'α-ωΑ-Ω';
const SIGN_OF_MATH = new RegExp(
  `\\\\[a-z]|[=+\\-*/^_{}()[\\]∑∫√∞${GREEK}]|\\d\\.\\d|x\\^?\\d|\\b(?:sin|cos|tan|log|ln|exp|sqrt)\\b`,
  'i',
);

/** Whether what stands between two "$" in a table is a formula, rather than money or words. */
export function isPlausibleMath(content: string): boolean {
  const text = content.trim();
  if (text.length < 2) return new RegExp(`^[a-z${GREEK}]$`, 'i').test(text);
  return SIGN_OF_MATH.test(text);
}

/** "5 today, or 10" between two "$" is a sentence about prices; with a command or a sign of equality it is a formula. */
const readsAsPrice = (content: string): boolean =>
  /^\s*\d/.test(content) && !/\\[a-z]|[=^]/i.test(content) && /(?:^|[\s,;])\p{L}{2,}/u.test(content);

/** Whether two "$" stand for money, the first of them after a number or before one. */
export function isMoney(content: string, characterBefore: string): boolean {
  // "from 100$ to 200$"
  if (/\d/.test(characterBefore) && (/^\s/.test(content) || !/[a-z\\]/i.test(content))) return true;
  return readsAsPrice(content);
}

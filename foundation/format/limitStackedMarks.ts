// Limits how many marks, such as accents, stand on one letter, and how many skin tones follow one emoji. No language
// needs 30 of them, and the browser's time to draw them grows with the square of their number. Invisible characters
// between the marks don't end a stack.
const MARK_OR_SKIN_TONE = '(?:(?!\\p{DI})[\\p{M}\\p{EMod}]\\p{DI}*)';
const TOO_MANY_MARKS = new RegExp(`(${MARK_OR_SKIN_TONE}{30})${MARK_OR_SKIN_TONE}+`, 'gu');
/** How many characters of the previous part are checked again together with the next part. */
const REACH = 200;

/** Removes accents and other marks beyond the 30th on a letter, because browsers draw thousands of them very slowly. */
export const limitStackedMarks = (text: string): string => text.replace(TOO_MANY_MARKS, '$1');

/**
 * Returns a function that limits the marks on letters in each part of a longer text. The function remembers the
 * previous part, because a letter's marks can begin in one part and continue in the next.
 */
export function createStackedMarksLimiter(): (text: string) => string {
  let before = '';
  return (text) => {
    const safe = limitStackedMarks(before + text);
    const start = before.length;
    before = safe.slice(-REACH);
    return safe.slice(start);
  };
}

/**
 * Returns a function that limits the marks on letters in a growing text. Each call gets and returns the whole text, but
 * reads only the new part.
 */
export function createMarksLimiterForGrowingText(): (text: string) => string {
  let cut = createStackedMarksLimiter();
  let read = '';
  let safe = '';
  return (text) => {
    if (!text.startsWith(read)) {
      cut = createStackedMarksLimiter();
      read = safe = '';
    }
    safe += cut(text.slice(read.length));
    read = text;
    return safe;
  };
}

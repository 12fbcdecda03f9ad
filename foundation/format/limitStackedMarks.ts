// No language sets so many marks on one letter, nor has a sign so many colours of skin, and a browser takes the square
// of their number to draw them. What can't be seen between them doesn't part them.
const MARK_OR_SKIN_TONE = '(?:(?!\\p{DI})[\\p{M}\\p{EMod}]\\p{DI}*)';
const TOO_MANY_MARKS = new RegExp(`(${MARK_OR_SKIN_TONE}{30})${MARK_OR_SKIN_TONE}+`, 'gu');
/** What stands farther apart is no tower. */
const REACH = 200;

export const limitStackedMarks = (text: string): string => text.replace(TOO_MANY_MARKS, '$1');

/** For texts that are drawn one behind the other: a tower may begin in one and go on in the next. */
export function createStackedMarksLimiter(): (text: string) => string {
  let before = '';
  return (text) => {
    const safe = limitStackedMarks(before + text);
    const start = before.length;
    before = safe.slice(-REACH);
    return safe.slice(start);
  };
}

/** For a text that grows: what was read before is left alone. */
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

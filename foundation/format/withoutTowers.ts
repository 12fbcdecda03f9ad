// No language sets so many marks on one letter, nor has a sign so many colours of skin, and a browser takes the square
// of their number to draw them. What can't be seen between them doesn't part them.
const LAYER = '(?:(?!\\p{DI})[\\p{M}\\p{EMod}]\\p{DI}*)';
const TOWER = new RegExp(`(${LAYER}{30})${LAYER}+`, 'gu');
/** What stands farther apart is no tower. */
const REACH = 200;

export const withoutTowers = (text: string): string => text.replace(TOWER, '$1');

/** For texts that are drawn one behind the other: a tower may begin in one and go on in the next. */
export function createTowerCutter(): (text: string) => string {
  let before = '';
  return (text) => {
    const safe = withoutTowers(before + text);
    const start = before.length;
    before = safe.slice(-REACH);
    return safe.slice(start);
  };
}

/** For a text that grows: what was read before is left alone. */
export function createTowerGuard(): (text: string) => string {
  let cut = createTowerCutter();
  let read = '';
  let safe = '';
  return (text) => {
    if (!text.startsWith(read)) {
      cut = createTowerCutter();
      read = safe = '';
    }
    safe += cut(text.slice(read.length));
    read = text;
    return safe;
  };
}

/** No language sets so many marks on one letter, and a browser takes the square of their number to draw them. */
export const withoutTowers = (text: string): string => text.replace(/(\p{M}{30})\p{M}+/gu, '$1');

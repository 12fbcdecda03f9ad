// How much money may be turned into tokens at once.
const SMALLEST = 500;
const LARGEST = 100_000;

export const isTokenAmount = (amount: number): boolean =>
  Number.isInteger(amount) && amount >= SMALLEST && amount <= LARGEST;

/** What stays in the field of what was typed. */
export const limitAmount = (typed: string): string => (Number(typed) > LARGEST ? String(LARGEST) : typed);

export const formatTokens = (amount: number, coefficient = 0): string => (amount * coefficient).toLocaleString('ru-RU');

// Limits the amount of money that a user can spend on tokens at once.
const MIN_AMOUNT = 500;
const MAX_AMOUNT = 100_000;

/** Tells whether the user can spend this amount of money on tokens at once. */
export const isValidPaymentAmount = (amount: number): boolean =>
  Number.isInteger(amount) && amount >= MIN_AMOUNT && amount <= MAX_AMOUNT;

/** Replaces a typed amount above the maximum by the maximum. */
export const capPaymentAmount = (typed: string): string => (Number(typed) > MAX_AMOUNT ? String(MAX_AMOUNT) : typed);

/** Returns how many tokens the user gets for an amount of money, as a text. */
export const formatTokens = (amount: number, coefficient = 0): string => (amount * coefficient).toLocaleString('ru-RU');

// How much money may be turned into tokens at once.
const MIN_AMOUNT = 500;
const MAX_AMOUNT = 100_000;

export const isValidPaymentAmount = (amount: number): boolean =>
  Number.isInteger(amount) && amount >= MIN_AMOUNT && amount <= MAX_AMOUNT;

/** What stays in the field of what was typed. */
export const capPaymentAmount = (typed: string): string => (Number(typed) > MAX_AMOUNT ? String(MAX_AMOUNT) : typed);

export const formatTokens = (amount: number, coefficient = 0): string => (amount * coefficient).toLocaleString('ru-RU');

/**
 * Looks up a word from outside (the service, the address, an answer, the browser's storage) in one of our tables. With
 * `table[word]`, words such as "constructor" would find a property that every object inherits.
 */
export const lookUp = <Value>(table: Readonly<Partial<Record<string, Value>>>, word: string): Value | undefined =>
  Object.hasOwn(table, word) ? table[word] : undefined;

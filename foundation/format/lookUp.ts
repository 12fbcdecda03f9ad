/**
 * What a table of ours holds for a word from outside: the service, the address bar, an answer, the browser's storage.
 * Read as `table[word]`, words such as "constructor" would find what every object inherits.
 */
export const lookUp = <Value>(table: Readonly<Partial<Record<string, Value>>>, word: string): Value | undefined =>
  Object.hasOwn(table, word) ? table[word] : undefined;

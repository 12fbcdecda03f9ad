/** Ctrl or Cmd with this letter, with or without Shift. With another key beside them they mean something else. */
export function isCommandKey(
  { key, code, metaKey, ctrlKey, shiftKey, altKey }: KeyboardEvent,
  letter: string,
  isShifted = false,
): boolean {
  // Other alphabets have another letter in its place.
  const isLetter = /^[a-z]$/i.test(key) ? key.toLowerCase() === letter : code === `Key${letter.toUpperCase()}`;
  return isLetter && (metaKey || ctrlKey) && shiftKey === isShifted && !altKey;
}

/**
 * Tells whether Ctrl or Cmd was pressed with this letter. Shift must match `isShifted`, and Alt must not be pressed.
 */
export function isCommandKey(
  { key, code, metaKey, ctrlKey, shiftKey, altKey }: KeyboardEvent,
  letter: string,
  isShifted = false,
): boolean {
  // On keyboards with another alphabet, `key` is a letter of that alphabet, so the key's position decides.
  const isLetter = /^[a-z]$/i.test(key) ? key.toLowerCase() === letter : code === `Key${letter.toUpperCase()}`;
  return isLetter && (metaKey || ctrlKey) && shiftKey === isShifted && !altKey;
}

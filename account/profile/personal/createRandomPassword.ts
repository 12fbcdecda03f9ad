const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
const LENGTH = 16;
/**
 * Random bytes from this value on are skipped, because they would make the first characters of `LETTERS` more likely
 * than the others.
 */
const FIRST_UNFAIR_BYTE = 256 - (256 % LETTERS.length);

/**
 * Creates a random password, because the service requires one when the user sets a new e-mail address. An account that
 * already has a password keeps it.
 */
export function createRandomPassword(): string {
  let password = '';
  while (password.length < LENGTH) {
    const [byte = 0] = crypto.getRandomValues(new Uint8Array(1));
    if (byte < FIRST_UNFAIR_BYTE) password += LETTERS[byte % LETTERS.length];
  }
  return password;
}

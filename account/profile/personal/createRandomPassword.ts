const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
const LENGTH = 16;
/**
 * Random bytes from this value on are skipped, because they would make the first letters more likely than the others.
 */
const FIRST_UNFAIR_BYTE = 256 - (256 % LETTERS.length);

/** Creates a password, because the service needs one with a new e-mail, and the user hasn't chosen one. */
export function createRandomPassword(): string {
  let password = '';
  while (password.length < LENGTH) {
    const [byte = 0] = crypto.getRandomValues(new Uint8Array(1));
    if (byte < FIRST_UNFAIR_BYTE) password += LETTERS[byte % LETTERS.length];
  }
  return password;
}

const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
const LENGTH = 16;
/** Bytes from here on would make the first letters likelier than the others. */
const FIRST_UNFAIR_BYTE = 256 - (256 % LETTERS.length);

/** For an account that gets an address before its user has thought of a password. */
export function createRandomPassword(): string {
  let password = '';
  while (password.length < LENGTH) {
    const [byte = 0] = crypto.getRandomValues(new Uint8Array(1));
    if (byte < FIRST_UNFAIR_BYTE) password += LETTERS[byte % LETTERS.length];
  }
  return password;
}

// Tokens, for example for links in e-mails and for unfinished sign-ins. Each works only once, and for one hour.
import { randomBytes } from 'node:crypto';

const LIFE_MS = 60 * 60 * 1000;

interface OneTimeTokens<T> {
  issue(value: T, token?: string): string;
  take(token: string): T | undefined;
}

/** Returns a store that issues a token for a value, and returns the value once for this token. */
export function createOneTimeTokens<T>(): OneTimeTokens<T> {
  const entries = new Map<string, { value: T; expires: number }>();

  function forgetExpired() {
    for (const [token, { expires }] of entries) if (expires < Date.now()) entries.delete(token);
  }

  return {
    issue(value, token = randomBytes(24).toString('base64url')) {
      forgetExpired();
      entries.set(token, { value, expires: Date.now() + LIFE_MS });
      return token;
    },
    take(token) {
      forgetExpired();
      const value = entries.get(token)?.value;
      entries.delete(token);
      return value;
    },
  };
}

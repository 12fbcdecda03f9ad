import { toHttpError } from '~/foundation/http/httpError';
import { tokenStore } from '~/foundation/http/tokenStore';

/** Where to go when a page can't get what it needs. Only a session that has ended leads to the sign-in. */
export async function findWayOut(cause: unknown): Promise<string> {
  const { statusCode } = toHttpError(cause);
  if (statusCode !== 401) return '/500';
  await tokenStore.clearTokens();
  return '/auth/sign-in';
}

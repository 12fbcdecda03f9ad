import { useCallback, useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { toHttpError } from '~/foundation/http/httpError';
import { tokenStore } from '~/foundation/http/tokenStore';

/** Where to go when a page can't get what it needs. Only a session that has ended leads to the sign-in. */
export async function resolveErrorRedirect(cause: unknown): Promise<string> {
  const { statusCode } = toHttpError(cause);
  if (statusCode !== 401) return '/500';
  await tokenStore.clearTokens();
  return '/auth/sign-in';
}

/** Leads away from a page that can't get what it needs. Whoever has left it meanwhile stays where he is. */
export function useErrorRedirect(): (cause: unknown) => Promise<void> {
  const navigate = useNavigate();
  const isLeft = useRef(false);
  useEffect(() => {
    isLeft.current = false;
    return () => {
      isLeft.current = true;
    };
  }, []);
  return useCallback(
    async (cause) => {
      const target = await resolveErrorRedirect(cause);
      if (!isLeft.current) navigate(target, { replace: true });
    },
    [navigate],
  );
}

import { useCallback, useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { toHttpError } from '~/foundation/http/httpError';
import { tokenStore } from '~/foundation/http/tokenStore';

/**
 * Returns the page to open when a page can't load its data: the sign-in page if the session has ended, otherwise the
 * error page. Also deletes the token of an ended session.
 */
export async function resolveErrorRedirect(cause: unknown): Promise<string> {
  const { statusCode } = toHttpError(cause);
  if (statusCode !== 401) return '/500';
  await tokenStore.clearTokens();
  return '/auth/sign-in';
}

/**
 * Returns a function that replaces a page which can't load its data with the sign-in page or the error page. If the
 * user has already left the page, no other page opens.
 */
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

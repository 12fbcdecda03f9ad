// Shows a page only while a user is signed in, and reloads the page when they sign out or another user signs in.
import { type ReactNode, useEffect, useLayoutEffect } from 'react';
import { useNavigate } from 'react-router';
import type { UserRecord } from '~/foundation/api/types';
import { getUser } from '~/foundation/api/userApi';
import { hasNewSession, hasSessionEnded, reloadPage } from '~/foundation/http/pageOwner';
import { tokenStore } from '~/foundation/http/tokenStore';
import { identifyAnalyticsUser } from './analytics/analytics';
import { refetchUser, replaceUser, SignedInOnly, userStore } from './user';

interface UserProviderProps {
  initialUser?: UserRecord;
  initialFreeRequests?: number;
  children: ReactNode;
}

/**
 * Shows its children only while a user is signed in. Redirects to the sign-in page if the session has ended, and to the
 * sign-up page if the account is closed.
 */
export function UserProvider({ initialUser, initialFreeRequests, children }: UserProviderProps) {
  // Runs before the first paint. If `initialUser` is missing, the page shows the user whom `AuthGuard` has found.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the first values are used.
  useLayoutEffect(() => {
    if (initialUser) replaceUser(initialUser);
    if (initialFreeRequests !== undefined) userStore.setState({ freeRequests: initialFreeRequests });
  }, []);
  const navigate = useNavigate();
  const refusal = userStore((state) => state.failure?.statusCode);
  const userId = userStore((state) => state.user?.id);
  useEffect(watchSession, []);

  useEffect(() => {
    if (!userStore.getState().user) refetchUser();
  }, []);

  useEffect(() => {
    if (refusal === 401) navigate('/auth/sign-in', { replace: true });
    if (refusal === 404) navigate('/auth/sign-up', { replace: true });
  }, [refusal, navigate]);

  useEffect(() => {
    if (userId !== undefined) identifyAnalyticsUser(userId);
  }, [userId]);

  return <SignedInOnly>{children}</SignedInOnly>;
}

/**
 * Reloads the page when another browser tab has signed the user out, or another user in. That can also happen while the
 * browser keeps this page in its back/forward cache. Returns a function that stops watching.
 */
function watchSession(): () => void {
  const look = async (event?: Event) => {
    // A phone's web view may have lost the session cookie. `getToken` restores the cookie.
    await tokenStore.getToken();
    // When the browser shows this page again from its back/forward cache, the page must not show a user's data before
    // the client knows who is signed in.
    if (hasSessionEnded() || (event?.type === 'pageshow' && hasNewSession())) reloadPage();
    // If another user is signed in, `getUser` reloads the page.
    else if (hasNewSession()) getUser().catch(() => {});
  };
  // The session may have ended while the page was loading.
  look();
  const end = new AbortController();
  for (const type of ['storage', 'pageshow', 'visibilitychange']) {
    window.addEventListener(type, look, { signal: end.signal });
  }
  return () => end.abort();
}

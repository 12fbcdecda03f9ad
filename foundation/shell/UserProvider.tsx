// A page that shows a user: it knows the record before it is drawn, and doesn't outlast the session.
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

export function UserProvider({ initialUser, initialFreeRequests, children }: UserProviderProps) {
  // Before the first painting. A page without them shows whom the guard has let in.
  // biome-ignore lint/correctness/useExhaustiveDependencies: they are what the page begins with.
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

/** Another window may have signed the user out, or somebody else in, also while this page was kept for the way back. */
function watchSession(): () => void {
  const look = async (event?: Event) => {
    // A phone's web view may have lost the cookie: this brings it back.
    await tokenStore.getToken();
    // On the way back nobody is shown before it is known who is there.
    if (hasSessionEnded() || (event?.type === 'pageshow' && hasNewSession())) reloadPage();
    // Somebody else's record loads the page anew.
    else if (hasNewSession()) getUser().catch(() => {});
  };
  // It may have ended while the page was on its way.
  look();
  const end = new AbortController();
  for (const type of ['storage', 'pageshow', 'visibilitychange']) {
    window.addEventListener(type, look, { signal: end.signal });
  }
  return () => end.abort();
}

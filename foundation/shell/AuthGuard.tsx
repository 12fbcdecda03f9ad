// Holds a page back until the service has said who is there, and sends everyone to the right entry.
import { type ReactNode, useEffect, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import type { UserRecord } from '~/foundation/api/types';
import { getUser } from '~/foundation/api/userApi';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import { HttpError, isNobodyThere, isPassing, isRefusal } from '~/foundation/http/httpError';
import { tokenStore } from '~/foundation/http/tokenStore';
import { untilAnswered } from '~/foundation/http/untilAnswered';
import { localStore } from '~/foundation/native/storage';
import { readUtmParams } from './analytics/utmParams';
import { FullWindowSpinner } from './FullWindowSpinner';
import { claimSelection } from './selectedSubscription';
import { userStore, welcomeUser } from './user';

const ERROR_ROUTES = ['/404', '/500', '/_error'];
const VISITOR_ROUTES = ['/free-chat', '/share', '/s/'];
const AUTH_ROUTES = ['/auth/sign-in', '/auth/sign-up', '/verify'];

const isOneOf = (routes: string[], path: string) => routes.some((route) => path.startsWith(route));

const needsNoSession = (path: string): boolean => isOneOf([...ERROR_ROUTES, ...VISITOR_ROUTES], path);

/** Where a visitor of this path belongs, when it is elsewhere. */
export function redirectFor(path: string, isSignedIn: boolean): string | undefined {
  const isAuthRoute = isOneOf(AUTH_ROUTES, path);
  if (isSignedIn) return path === '/' || isAuthRoute ? CHAT_ROUTE : undefined;
  return isAuthRoute ? undefined : '/auth/sign-up';
}

interface Answer {
  token: string | null;
  user: UserRecord | HttpError;
}

async function askWhoIsThere(): Promise<Answer> {
  // A phone's web view may have lost the cookie: this brings it back.
  const token = await tokenStore.getToken();
  // Whoever has a session isn't shown the way in because a line or the service was gone for a moment.
  const isExpected = token !== null && !userStore.getState().user;
  const user = isExpected ? untilAnswered(getUser) : getUser();
  return { token, user: await user.catch((failure: HttpError) => failure) };
}

function keepAnswer({ token, user }: Answer, path: string): boolean {
  // A lost answer doesn't say that somebody has left, and neither does a service that is being restarted.
  const isUnknown = user instanceof HttpError && (isPassing(user) || !isRefusal(user));
  if (token && isUnknown && userStore.getState().user) return true;
  const isSignedIn = !(user instanceof HttpError);
  if (isSignedIn) claimSelection(user.id);
  welcomeUser(isSignedIn ? user : null);
  // Only the service itself ends a session, or says that the account is closed: a lost network or a service in trouble
  // leaves the token for later. So does an entry page: signing in replaces it, while to other windows a missing one is a
  // sign-out, and they would let go of a question that waits for its user to come back.
  if (isNobodyThere(user) && !isOneOf(AUTH_ROUTES, path)) tokenStore.clearTokens(token);
  return isSignedIn;
}

export function AuthGuard({ children }: { children: ReactNode }) {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const [clearedPath, setClearedPath] = useState<string>();
  const isOpenToAll = needsNoSession(pathname);

  useEffect(() => {
    if (isOpenToAll) return;
    let isLatest = true;
    askWhoIsThere().then((answer) => {
      if (!isLatest) return;
      const isSignedIn = keepAnswer(answer, pathname);
      const target = redirectFor(pathname, isSignedIn);
      if (!target) return setClearedPath(pathname);
      const { search, hash } = window.location;
      // Who has sent a visitor here counts when he signs up.
      const campaign = isSignedIn ? '' : readUtmParams(new URLSearchParams(search), localStore).utmQuery;
      // What stands behind the "#" is for scripts that are still on their way.
      navigate({ pathname: target, search: campaign, hash }, { replace: true });
    });
    return () => {
      isLatest = false;
      setClearedPath(undefined);
    };
  }, [pathname, isOpenToAll, navigate]);

  if (isOpenToAll || clearedPath === pathname) return children;
  return <FullWindowSpinner />;
}

// Holds a page back until the service has said who is there, and sends everyone to the right entry.
import { type ReactNode, useEffect, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import type { UserRecord } from '~/foundation/api/types';
import { getUser } from '~/foundation/api/userApi';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import type { TextKey } from '~/foundation/format/translate';
import { HttpError, isSignedOutError, isTransient, toHttpError } from '~/foundation/http/httpError';
import { currentSession } from '~/foundation/http/pageOwner';
import { retryWithBackoff } from '~/foundation/http/retryWithBackoff';
import { tokenStore } from '~/foundation/http/tokenStore';
import { localStore } from '~/foundation/native/storage';
import { keepUtmParams, readUtmParams } from './analytics/utmParams';
import { FullWindowSpinner } from './FullWindowSpinner';
import { translate } from './language';
import { claimSelectedSubscription } from './selectedSubscription';
import { replaceUser, userStore } from './user';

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

interface UserResponse {
  token: string | null;
  user: UserRecord | HttpError;
}

/** What an answer makes of whoever has opened a page. */
type AuthState =
  | 'signedIn'
  | 'staysSignedIn'
  | 'visitor'
  /** The service says that nobody is there: he is a visitor now, and a token that he still has goes. */
  | 'signedOut'
  /** Nobody knows yet: he is asked for again while the page waits. An entry page opens after a minute. */
  | 'retry'
  /** Nobody knows, but the page doesn't wait: he may sign in. Coming back with a session, he is asked for again. */
  | 'unknown';

/** A lost response doesn't say who the user is. Neither does a service in trouble, even if its response has a message. */
const isInconclusive = (failure: HttpError): boolean => isTransient(failure) || failure.statusCode >= 500;

export function authStateOf({ token, user }: UserResponse, path: string, isIn: boolean): AuthState {
  if (!(user instanceof HttpError)) return 'signedIn';
  const isEntry = isOneOf(AUTH_ROUTES, path);
  // A user with a session doesn't have to sign in again because the connection or the service is gone. Their page waits,
  // for hours if need be, and an entry page for a minute. A page that already knows its user opens without waiting.
  if (token && (isEntry || !isIn) && isInconclusive(user)) return 'retry';
  // Only the service itself ends a session, or says that the account is closed: a lost network or a service in trouble
  // leaves the token for later. So does an entry page: signing in replaces it, while to other windows a missing one is a
  // sign-out, and they would let go of a question that waits for its user to come back.
  if (isSignedOutError(user) && !isEntry) return 'signedOut';
  // Whoever is in stays, whatever else the service has to say. On an entry page he may be the one whom it has just sent away.
  if (token && isIn && !isEntry) return 'staysSignedIn';
  return isInconclusive(user) ? 'unknown' : 'visitor';
}

/** Asks again while he is awaited and `keepWaiting` agrees. */
async function fetchAuthState(path: string, keepWaiting: (failure: HttpError) => boolean) {
  let token: string | null = null;
  const ask = async () => {
    // A phone's web view may have lost the cookie: this brings it back.
    token = await tokenStore.getToken();
    return getUser();
  };
  const judge = (user: UserResponse['user']) => authStateOf({ token, user }, path, Boolean(userStore.getState().user));
  const isWorthWaiting = (failure: HttpError) => judge(failure) === 'retry' && keepWaiting(failure);
  const longestMs = isOneOf(AUTH_ROUTES, path) ? undefined : Number.POSITIVE_INFINITY;
  const answer = await retryWithBackoff(ask, isWorthWaiting, longestMs).catch(toHttpError);
  return { token, user: answer instanceof HttpError ? null : answer, standing: judge(answer) };
}

const waitingTextOf = ({ isAnswered }: HttpError): TextKey =>
  isAnswered ? 'error_page:fixed_problem_waiting' : 'features_for_price:internet_models';

export function AuthGuard({ children }: { children: ReactNode }) {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const [allowedPath, setAllowedPath] = useState<string>();
  const [awaited, setAwaited] = useState<TextKey>();
  const isOpenToAll = needsNoSession(pathname);

  useEffect(() => {
    if (isOpenToAll) return;
    let isLatest = true;
    /** The one that was asked about last; null when nobody knows, so that a return asks again. */
    let session: string | null = null;
    const keepWaiting = (failure: HttpError) => {
      if (isLatest) setAwaited(waitingTextOf(failure));
      return isLatest;
    };
    const look = async () => {
      session = currentSession();
      const { token, user, standing } = await fetchAuthState(pathname, keepWaiting);
      if (!isLatest) return;
      if (standing === 'retry' || standing === 'unknown') session = null;
      if (user) claimSelectedSubscription(user.id);
      if (standing !== 'staysSignedIn') replaceUser(user);
      if (standing === 'signedOut') tokenStore.clearTokens(token);
      const isSignedIn = standing === 'signedIn' || standing === 'staysSignedIn';
      const { search, hash } = window.location;
      const query = new URLSearchParams(search);
      keepUtmParams(query);
      const target = redirectFor(pathname, isSignedIn);
      if (!target) return setAllowedPath(pathname);
      // Who has sent a visitor here counts when he signs up.
      const campaign = isSignedIn ? '' : readUtmParams(query, localStore).utmQuery;
      // What stands behind the "#" is for scripts that are still on their way.
      navigate({ pathname: target, search: campaign, hash }, { replace: true });
    };
    void look();
    // Letters lead into another window: whoever has signed in there finds his words here, and no form.
    const lookAgain = () => {
      const isSessionNew = ![null, session].includes(currentSession());
      if (isOneOf(AUTH_ROUTES, pathname) && !document.hidden && isSessionNew) void look();
    };
    document.addEventListener('visibilitychange', lookAgain);
    return () => {
      isLatest = false;
      document.removeEventListener('visibilitychange', lookAgain);
      setAllowedPath(undefined);
      setAwaited(undefined);
    };
  }, [pathname, isOpenToAll, navigate]);

  if (isOpenToAll || allowedPath === pathname) return children;
  return <FullWindowSpinner awaited={awaited && translate(awaited)} />;
}

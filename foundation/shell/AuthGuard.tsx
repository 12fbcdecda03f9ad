// Waits until the service has said who is signed in. Then shows the page, or redirects: visitors from the pages that
// need an account to the sign-up page, and signed-in users from the sign-in and sign-up pages to the chat. Pages that
// are open to everybody are shown at once.
import { type ReactNode, useEffect, useState } from 'react';
import { useLocation, useMatches, useNavigate } from 'react-router';
import type { UserRecord } from '~/foundation/api/types';
import { getUser } from '~/foundation/api/userApi';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import { CONNECT_BUSINESS_PARAM } from '~/foundation/config/queryKeys';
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

/**
 * Returns the page to redirect to, or undefined if the user or visitor can stay on the page `path`. Must not be called
 * for pages that are open to everybody.
 */
export function redirectFor(path: string, isSignedIn: boolean): string | undefined {
  const isAuthRoute = isOneOf(AUTH_ROUTES, path);
  if (isSignedIn) return path === '/' || isAuthRoute ? CHAT_ROUTE : undefined;
  return isAuthRoute ? undefined : '/auth/sign-up';
}

interface UserResponse {
  token: string | null;
  user: UserRecord | HttpError;
}

/** What the service's response means for the user or visitor who has opened a page. */
type AuthState =
  | 'signedIn'
  | 'staysSignedIn'
  | 'visitor'
  /** The service says that nobody is signed in. The user becomes a visitor, and their token is deleted. */
  | 'signedOut'
  /**
   * The response leaves open who is signed in, so the request is sent again before the page is shown. Only the pages
   * for sign-in, sign-up and verification open after about a minute, even if it is still unknown who is signed in.
   */
  | 'retry'
  /**
   * The response leaves open who is signed in, and the browser has no session token. So the user can sign in without
   * waiting. If they sign in in another browser tab instead, the service is asked again when they return to this one.
   */
  | 'unknown';

/** A lost response doesn't say who the user is. Neither does a service in trouble, even if its response has a message. */
const isInconclusive = (failure: HttpError): boolean => isTransient(failure) || failure.statusCode >= 500;

/**
 * Tells from the service's response whether the person who opens the page `path` is signed in. Returns 'retry' or
 * 'unknown' if this isn't clear.
 */
export function authStateOf({ token, user }: UserResponse, path: string, isUserKnown: boolean): AuthState {
  if (!(user instanceof HttpError)) return 'signedIn';
  const isEntry = isOneOf(AUTH_ROUTES, path);
  // Waits, because a failure of the connection or the service must not force users to sign in again. An entry page (for
  // sign-in, sign-up or verification) waits for about a minute, any other page for hours if necessary. If the user is
  // already known, those other pages open without waiting.
  if (token && (isEntry || !isUserKnown) && isInconclusive(user)) return 'retry';
  // The token is deleted only if the service itself says that the session has ended or the account is closed, not after
  // a lost response or an error of the service. On an entry page the token stays, too, because the sign-in replaces it.
  // If an entry page deleted the token, other browser tabs would take that for a sign-out, and drop a question that
  // waits until its user signs in again.
  if (isSignedOutError(user) && !isEntry) return 'signedOut';
  // After any other failure, a user who is already known stays signed in. Entry pages are an exception, because the
  // user may be there only because the service has ended the session.
  if (token && isUserKnown && !isEntry) return 'staysSignedIn';
  return isInconclusive(user) ? 'unknown' : 'visitor';
}

/**
 * Returns the session token, the user from the service's response, and the `AuthState`. The user is null after any
 * failure, even in the state 'staysSignedIn'. Sends the request again while the state is 'retry' and `keepWaiting`
 * returns true. For an entry page, it stops after about a minute.
 */
async function fetchAuthState(path: string, keepWaiting: (failure: HttpError) => boolean) {
  let token: string | null = null;
  const ask = async () => {
    // A phone's web view may have lost the session cookie. `getToken` restores the cookie.
    token = await tokenStore.getToken();
    return getUser();
  };
  const judge = (user: UserResponse['user']) => authStateOf({ token, user }, path, Boolean(userStore.getState().user));
  const isWorthWaiting = (failure: HttpError) => judge(failure) === 'retry' && keepWaiting(failure);
  const longestMs = isOneOf(AUTH_ROUTES, path) ? undefined : Number.POSITIVE_INFINITY;
  const answer = await retryWithBackoff(ask, isWorthWaiting, longestMs).catch(toHttpError);
  return { token, user: answer instanceof HttpError ? null : answer, authState: judge(answer) };
}

const waitingTextOf = ({ isAnswered }: HttpError): TextKey =>
  isAnswered ? 'error_page:fixed_problem_waiting' : 'features_for_price:internet_models';

/**
 * The invitation to a business account with which the visitor came. The address loses it when they press a link, such as
 * the logo in the header. Never stored in the browser, and forgotten as soon as somebody signs in.
 */
let invitation = '';

/** Shows a page only to those who may see it, and redirects all others. */
export function AuthGuard({ children }: { children: ReactNode }) {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const [allowedPath, setAllowedPath] = useState<string>();
  const [awaited, setAwaited] = useState<TextKey>();
  // The page for addresses that the application doesn't have. `pages/routes.ts` gives this id to its route.
  const isUnknownAddress = useMatches().some(({ id }) => id === 'unknown-address');
  const isOpenToAll = isUnknownAddress || needsNoSession(pathname);

  useEffect(() => {
    if (isOpenToAll) return;
    let isLatest = true;
    /**
     * The session for which the service was asked last. Null if the response left open who is signed in, so that the
     * user's return to the browser tab starts another request.
     */
    let session: string | null = null;
    const keepWaiting = (failure: HttpError) => {
      if (isLatest) setAwaited(waitingTextOf(failure));
      return isLatest;
    };
    const look = async () => {
      session = currentSession();
      const { token, user, authState } = await fetchAuthState(pathname, keepWaiting);
      if (!isLatest) return;
      if (authState === 'retry' || authState === 'unknown') session = null;
      if (user) claimSelectedSubscription(user.id);
      if (authState !== 'staysSignedIn') replaceUser(user);
      if (authState === 'signedOut') tokenStore.clearTokens(token);
      const isSignedIn = authState === 'signedIn' || authState === 'staysSignedIn';
      const { search, hash } = window.location;
      const query = new URLSearchParams(search);
      keepUtmParams(query);
      invitation = isSignedIn ? '' : readUtmParams(query, localStore).connectBusiness || invitation;
      const target = redirectFor(pathname, isSignedIn);
      if (!target) return setAllowedPath(pathname);
      // The sign-up page needs these URL parameters: the advertising campaign, and an invitation to a business account.
      query.set(CONNECT_BUSINESS_PARAM, invitation);
      const campaign = isSignedIn ? '' : readUtmParams(query, localStore).utmQuery;
      // Keeps the part of the URL after the "#". In Telegram, this part contains data about the user, and Telegram's
      // script may not have read it yet.
      navigate({ pathname: target, search: campaign, hash }, { replace: true });
    };
    void look();
    // Runs when the user returns to this browser tab. If it shows an entry page, and the service hasn't confirmed or
    // refused the present session yet, asks the service again who is signed in. The user may have signed in in another
    // browser tab, for example through a link in an e-mail, and must then find the chat with their draft, not the form.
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

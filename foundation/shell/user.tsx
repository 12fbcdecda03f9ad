// The signed-in user. The record is stored outside the components. `useUserContext` returns the user only to components
// inside a `UserProvider` or `SignedInOnly`. All other components get undefined from it, even if somebody is signed in.
import { createContext, type ReactNode, useContext, useEffect } from 'react';
import { create } from 'zustand';
import type { UserRecord, UserSettings } from '~/foundation/api/types';
import { getUser, saveUser } from '~/foundation/api/userApi';
import { HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { translate } from './language';

interface UserState {
  user: UserRecord | null;
  /** The free requests that a user without a plan has left, as last reported. Undefined before the first report. */
  freeRequests?: number;
  updatesRunning: number;
  /** Why the record could not be loaded last time. */
  failure: HttpError | null;
}

/** The signed-in user's record, and the state of its updates. */
export const userStore = create<UserState>(() => ({ user: null, updatesRunning: 0, failure: null }));

let lastLoad = 0;

/**
 * Loads the record again, and resolves with it, or with undefined if that fails. If several loads overlap, `userStore`
 * gets only the result of the last one.
 */
export async function refetchUser(): Promise<UserRecord | undefined> {
  const load = ++lastLoad;
  try {
    const user = await getUser();
    if (load === lastLoad) userStore.setState({ user, failure: null });
    return user;
  } catch (failure) {
    if (load === lastLoad && failure instanceof HttpError) userStore.setState({ failure });
  }
}

/**
 * Refreshes the record when the user returns to this browser tab, because they may have changed the account in another
 * one. Returns a function that stops these refreshes.
 */
export function refetchUserOnReturn(): () => void {
  const end = new AbortController();
  const look = () => {
    if (!document.hidden) refetchUser();
  };
  // An iPhone may fire 'focus' only at the next touch, so 'visibilitychange' is needed, too.
  for (const type of ['focus', 'visibilitychange']) window.addEventListener(type, look, { signal: end.signal });
  return () => end.abort();
}

export function useRefetchUserOnReturn(isEnabled = true): void {
  useEffect(() => (isEnabled ? refetchUserOnReturn() : undefined), [isEnabled]);
}

/**
 * Sets the signed-in user in `userStore`, or null if nobody is signed in. Also resets the number of free requests and
 * the last loading error, and ignores a record that is still being loaded.
 */
export function replaceUser(user: UserRecord | null): void {
  lastLoad++;
  userStore.setState({ user, freeRequests: undefined, failure: null });
}

type UserChanges = Partial<Omit<UserRecord, 'settings'>> & { settings?: Partial<UserSettings> };

/** Saves a part of the record, then refreshes the record. Resolves with the failure instead of throwing. */
export async function updateUser(changes: UserChanges): Promise<unknown> {
  const countRunning = (change: number) =>
    userStore.setState(({ updatesRunning }) => ({ updatesRunning: updatesRunning + change }));
  countRunning(1);
  try {
    const answer = await saveUser(changes);
    await refetchUser();
    return answer;
  } catch (failure) {
    // If the request failed for another reason than a refusal, the service may still have saved the change.
    if (!isRefusal(toHttpError(failure))) await refetchUser();
    return failure;
  } finally {
    countRunning(-1);
  }
}

const updateFreeRequest = (freeRequests: number) => userStore.setState({ freeRequests });

const InsideUserProvider = createContext(false);

/**
 * Gives its children the signed-in user, and shows them only while there is one. Also for dialogs, which are mounted
 * beside the pages.
 */
export function SignedInOnly({ children }: { children: ReactNode }) {
  const isKnown = userStore(({ user }) => user !== null);
  if (!isKnown) return null;
  return <InsideUserProvider value={true}>{children}</InsideUserProvider>;
}

/** Returns the name that the interface shows for the user. */
export const displayNameOf = (user: UserRecord): string =>
  user.firstnameWeb ?? user.firstname ?? user.email?.split('@')[0] ?? translate('common:you');

/**
 * Returns the signed-in user, and the functions that change or refresh the record. Only components inside a
 * `UserProvider` or a `SignedInOnly` get the user. For all others, `user` is undefined.
 */
export function useUserContext() {
  const isInside = useContext(InsideUserProvider);
  const user = userStore((state) => (isInside ? state.user : null)) ?? undefined;
  const freeRequests = userStore((state) => state.freeRequests);
  const isLoading = userStore((state) => state.updatesRunning > 0);
  return {
    user,
    displayedUsername: user && displayNameOf(user),
    codeBlockStyle: user?.settings?.codeBlockStyle || 'auto',
    freeRequests,
    isLoading,
    updateUser,
    refetchUser,
    updateFreeRequest,
  };
}

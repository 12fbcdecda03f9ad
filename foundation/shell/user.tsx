// The signed-in user. The record lives outside the components; a page that needs one stands in a UserProvider,
// and outside of it there is no user, signed in or not.
import { createContext, type ReactNode, useContext, useEffect } from 'react';
import { create } from 'zustand';
import type { UserRecord, UserSettings } from '~/foundation/api/types';
import { getUser, saveUser } from '~/foundation/api/userApi';
import { HttpError, isRefusal, toHttpError } from '~/foundation/http/httpError';
import { translate } from './language';

interface UserState {
  user: UserRecord | null;
  /** Requests left of a user without a plan, as last reported; missing until then. */
  freeRequests?: number;
  updatesRunning: number;
  /** Why the record could not be loaded last time. */
  failure: HttpError | null;
}

export const userStore = create<UserState>(() => ({ user: null, updatesRunning: 0, failure: null }));

let lastLoad = 0;

/** Loads the record again. Of loads that overlap the latest decides. */
export async function refetchUser(): Promise<void> {
  const load = ++lastLoad;
  try {
    const user = await getUser();
    if (load === lastLoad) userStore.setState({ user, failure: null });
  } catch (failure) {
    if (load === lastLoad && failure instanceof HttpError) userStore.setState({ failure });
  }
}

/** Whoever comes back to this window may have changed the account in another one. Returns how to stop looking. */
export function refetchUserOnReturn(): () => void {
  const end = new AbortController();
  const look = () => {
    if (!document.hidden) refetchUser();
  };
  // An iPhone may tell of the focus only at the next touch.
  for (const type of ['focus', 'visibilitychange']) window.addEventListener(type, look, { signal: end.signal });
  return () => end.abort();
}

export function useRefetchUserOnReturn(isEnabled = true): void {
  useEffect(() => (isEnabled ? refetchUserOnReturn() : undefined), [isEnabled]);
}

/** For the guard, before it lets a page be drawn: the page shows this record, and nothing that an earlier one left behind. */
export function replaceUser(user: UserRecord | null): void {
  lastLoad++;
  userStore.setState({ user, freeRequests: undefined, failure: null });
}

type UserChanges = Partial<Omit<UserRecord, 'settings'>> & { settings?: Partial<UserSettings> };

/** Saves a part of the record and shows the record that came of it. Resolves with the failure instead of throwing. */
export async function updateUser(changes: UserChanges): Promise<unknown> {
  const countRunning = (change: number) =>
    userStore.setState(({ updatesRunning }) => ({ updatesRunning: updatesRunning + change }));
  countRunning(1);
  try {
    const answer = await saveUser(changes);
    await refetchUser();
    return answer;
  } catch (failure) {
    // Where only the answer got lost, the service has the change.
    if (!isRefusal(toHttpError(failure))) await refetchUser();
    return failure;
  } finally {
    countRunning(-1);
  }
}

const updateFreeRequest = (freeRequests: number) => userStore.setState({ freeRequests });

const InsideUserProvider = createContext(false);

/** For what stands beside the pages, as dialogs do: gives it the page's user, and shows it only while there is one. */
export function SignedInOnly({ children }: { children: ReactNode }) {
  const isKnown = userStore(({ user }) => user !== null);
  if (!isKnown) return null;
  return <InsideUserProvider value={true}>{children}</InsideUserProvider>;
}

export const displayNameOf = (user: UserRecord): string =>
  user.firstnameWeb ?? user.firstname ?? user.email?.split('@')[0] ?? translate('common:you');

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

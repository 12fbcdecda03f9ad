// The address query as screen state. Every change of it goes through setQueryParams, so that two changes
// made in one handler never undo each other.
import { useCallback, useContext, useLayoutEffect } from 'react';
import {
  type DataRouter,
  type NavigateFunction,
  UNSAFE_DataRouterContext,
  useLocation,
  useNavigate,
  useSearchParams,
} from 'react-router';
import { create } from 'zustand';

/** A missing or empty value removes the key. */
export type QueryChanges = Record<string, string | null | undefined>;

let navigate: NavigateFunction | undefined;
/** It knows at once where the user is going. Its hooks tell only when that is drawn, which can take a while. */
let router: DataRouter | undefined;
let drawnPath: string | undefined;
// The router shows a written query only some time after it was asked to.
let writtenSearch: string | undefined;
const searchListeners = new Set<() => void>();

/** The query as it was written last, whether or not the router shows it yet. */
export const currentSearch = (): string => writtenSearch ?? window.location.search;

/** Returns how to stop listening. */
export function onSearchChange(listener: () => void): () => void {
  searchListeners.add(listener);
  return () => searchListeners.delete(listener);
}

/** The next page's code is awaited, or hasn't come: the user is still here, and the router must keep the way in mind. */
export const blockedNavigationStore = create<{ reason: 'loading' | 'failed' | null }>(() => ({ reason: null }));

export const setBlockedNavigation = (reason: 'loading' | 'failed' | null): void =>
  blockedNavigationStore.setState({ reason });

/** The user stays here after all: the router hears what was written meanwhile. */
export function syncSearchToRouter(): void {
  if (writtenSearch === undefined) return;
  navigate?.({ search: writtenSearch, hash: window.location.hash }, { replace: true, preventScrollReset: true });
}

const notifySearchListeners = () => {
  for (const listener of searchListeners) listener();
};

export function changeSearch(search: string, changes: QueryChanges): string {
  const query = new URLSearchParams(search);
  for (const [key, value] of Object.entries(changes)) {
    if (value) query.set(key, value);
    else query.delete(key);
  }
  const text = query.toString();
  return text && `?${text}`;
}

/** Another page was asked for, and its code is still on its way. */
function isLeaving({ state }: DataRouter): boolean {
  const next = [state.navigation, ...state.blockers.values()].find(({ location }) => location)?.location;
  // On the way back the browser's own address is that of the next page already.
  return next !== undefined && ![drawnPath, window.location.pathname].includes(next.pathname);
}

/** With `isAnother`, the same address gets a new entry, too: it stands for something else now. */
export function setQueryParams(changes: QueryChanges, { asNewEntry = false, isAnother = false } = {}): void {
  const search = currentSearch();
  const changed = changeSearch(search, changes);
  if ((changed === changeSearch(search, {}) && !isAnother) || !navigate || !router) return;
  // The page that writes is still to be seen, but the address is the next one's.
  if (router.state.location.pathname !== drawnPath && !asNewEntry) return;
  writtenSearch = changed;
  if (isLeaving(router) && !asNewEntry) writeWithoutRouter(changed);
  else navigate({ search: changed, hash: window.location.hash }, { replace: !asNewEntry, preventScrollReset: true });
  notifySearchListeners();
}

/** Asked to write the query, the router would give up the page that the user is on the way to. */
const writeWithoutRouter = (search: string) =>
  window.history.replaceState(window.history.state, '', window.location.pathname + search + window.location.hash);

/** Lends the router to setQueryParams. Mounted once, at the root. */
export function AddressWriter(): null {
  const navigateNow = useNavigate();
  const location = useLocation();
  const routerNow = useContext(UNSAFE_DataRouterContext)?.router;

  useLayoutEffect(() => {
    navigate = navigateNow;
    router = routerNow;
    drawnPath = location.pathname;
  }, [navigateNow, routerNow, location.pathname]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: every new location settles what was written.
  useLayoutEffect(() => {
    writtenSearch = undefined;
    notifySearchListeners();
  }, [location]);

  return null;
}

export function useQueryParamState(key: string, initial: string): [string, (value: string) => void] {
  const [query] = useSearchParams();
  const set = useCallback((value: string) => setQueryParams({ [key]: value }), [key]);
  return [query.get(key) ?? initial, set];
}

const setAsNewEntry = (key: string, value: string | null) => setQueryParams({ [key]: value }, { asNewEntry: true });

/** The setter adds a history entry: going back undoes the change. */
export const useSetQueryParam = () => setAsNewEntry;

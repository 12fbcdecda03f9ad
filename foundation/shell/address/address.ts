// Stores the state of a screen, such as the open chat, in the query of the page's address. Every change goes through
// `setQueryParams`, so that two changes in one event handler never undo each other.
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

/** The query parameters to change. A missing or empty value removes the parameter. */
export type QueryChanges = Record<string, string | null | undefined>;

let navigate: NavigateFunction | undefined;
/**
 * The router itself, because its state shows at once to which page the user is going. The router's hooks only report
 * that once the new page is drawn, which can take a while.
 */
let router: DataRouter | undefined;
let drawnPath: string | undefined;
// The last written query, until the router shows it. The router needs a moment for that.
let writtenSearch: string | undefined;
const searchListeners = new Set<() => void>();

/** Returns the last written query, even if the router doesn't show it yet. */
export const currentSearch = (): string => writtenSearch ?? window.location.search;

/**
 * Calls the listener after each navigation and each change of the query. Returns a function that removes the listener.
 */
export function onSearchChange(listener: () => void): () => void {
  searchListeners.add(listener);
  return () => searchListeners.delete(listener);
}

/**
 * Why the next page doesn't open yet: its code is loading, or has failed to load. Meanwhile the user stays on the
 * current page, and a change of the query must not cancel the navigation to the next one.
 */
export const blockedNavigationStore = create<{ reason: 'loading' | 'failed' | null }>(() => ({ reason: null }));

/** Stores why the next page doesn't open yet, or null once it can open or the navigation is cancelled. */
export const setBlockedNavigation = (reason: 'loading' | 'failed' | null): void =>
  blockedNavigationStore.setState({ reason });

/**
 * Call this when a navigation was cancelled and the user stays on the current page. It passes the query on to the
 * router, which doesn't know what `writeWithoutRouter` has written meanwhile.
 */
export function syncSearchToRouter(): void {
  if (writtenSearch === undefined) return;
  navigate?.({ search: writtenSearch, hash: window.location.hash }, { replace: true, preventScrollReset: true });
}

const notifySearchListeners = () => {
  for (const listener of searchListeners) listener();
};

/** Returns the query `search` with the changes. The address of the page stays as it is. */
export function changeSearch(search: string, changes: QueryChanges): string {
  const query = new URLSearchParams(search);
  for (const [key, value] of Object.entries(changes)) {
    if (value) query.set(key, value);
    else query.delete(key);
  }
  const text = query.toString();
  return text && `?${text}`;
}

/** Returns true if the user is already going to another page, but the URL is still that of the current page. */
function isLeaving({ state }: DataRouter): boolean {
  const next = [state.navigation, ...state.blockers.values()].find(({ location }) => location)?.location;
  // When the user goes back, the browser's address is already that of the next page.
  return next !== undefined && ![drawnPath, window.location.pathname].includes(next.pathname);
}

/**
 * Changes the query of the page's address. If the query stays the same, nothing happens, unless `isAnother` is true.
 * The caller sets it when the same address now stands for something else, such as another new chat.
 */
export function setQueryParams(changes: QueryChanges, { asNewEntry = false, isAnother = false } = {}): void {
  const search = currentSearch();
  const changed = changeSearch(search, changes);
  if ((changed === changeSearch(search, {}) && !isAnother) || !navigate || !router) return;
  // If the address already belongs to the next page while the calling page is still visible, nothing is written,
  // because the next page must keep its query.
  if (router.state.location.pathname !== drawnPath && !asNewEntry) return;
  writtenSearch = changed;
  if (isLeaving(router) && !asNewEntry) writeWithoutRouter(changed);
  else navigate({ search: changed, hash: window.location.hash }, { replace: !asNewEntry, preventScrollReset: true });
  notifySearchListeners();
}

/** Writes the query without the router, because a new navigation would cancel the one to the next page. */
const writeWithoutRouter = (search: string) =>
  window.history.replaceState(window.history.state, '', window.location.pathname + search + window.location.hash);

/** Gives `setQueryParams` access to the router. Mounted once, at the root. */
export function AddressWriter(): null {
  const navigateNow = useNavigate();
  const location = useLocation();
  const routerNow = useContext(UNSAFE_DataRouterContext)?.router;

  useLayoutEffect(() => {
    navigate = navigateNow;
    router = routerNow;
    drawnPath = location.pathname;
  }, [navigateNow, routerNow, location.pathname]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: every new location replaces the written query.
  useLayoutEffect(() => {
    writtenSearch = undefined;
    notifySearchListeners();
  }, [location]);

  return null;
}

/** Returns the value of a query parameter, or `initial` if it is missing, and a function that changes the value. */
export function useQueryParamState(key: string, initial: string): [string, (value: string) => void] {
  const [query] = useSearchParams();
  const set = useCallback((value: string) => setQueryParams({ [key]: value }), [key]);
  return [query.get(key) ?? initial, set];
}

const setAsNewEntry = (key: string, value: string | null) => setQueryParams({ [key]: value }, { asNewEntry: true });

/** Returns a function that changes a parameter and adds a history entry, so that Back undoes the change. */
export const useSetQueryParam = () => setAsNewEntry;

import { useEffect, useEffectEvent } from 'react';
import { noteRequestTime, onReturnOrReconnect, refreshIfDue } from '~/chat/refresh';

/**
 * Refreshes an open list when the user returns to the page or the connection is back, to show what was made on other
 * devices. `canRefresh` returns false while a refresh would move something that the user is looking at.
 */
export function useRefreshMediaOnReturn(
  name: string,
  refresh: (canRefresh: () => boolean) => Promise<void>,
  canRefresh: () => boolean,
): void {
  const canStillRefresh = useEffectEvent(canRefresh);

  useEffect(() => {
    noteRequestTime(name);
    const end = new AbortController();
    const stopListening = onReturnOrReconnect(() => {
      // The user may have left the list when the service responds.
      if (canStillRefresh()) void refreshIfDue(name, () => refresh(() => !end.signal.aborted && canStillRefresh()));
    });
    return () => {
      end.abort();
      stopListening();
    };
  }, [name, refresh]);
}

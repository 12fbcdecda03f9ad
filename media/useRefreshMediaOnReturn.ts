import { useEffect, useEffectEvent } from 'react';
import { noteRequestTime, onReturnOrReconnect, refreshIfDue } from '~/chat/refresh';

/**
 * Shows what was made on another device to whoever comes back to a list that was asked for as it was opened. It moves nothing
 * that is being looked at.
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
      // The service may answer when the list has been left.
      if (canStillRefresh()) void refreshIfDue(name, () => refresh(() => !end.signal.aborted && canStillRefresh()));
    });
    return () => {
      end.abort();
      stopListening();
    };
  }, [name, refresh]);
}

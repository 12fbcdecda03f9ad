import { useEffect, useEffectEvent } from 'react';
import { noteAsked, onComingBack, renew } from '~/chat/comingBack';

/**
 * Shows what was made on another device to whoever comes back to a list that was asked for as it was opened. It moves nothing
 * that is being looked at.
 */
export function useNews(
  name: string,
  lookAgain: (isAtBeginning: () => boolean) => Promise<void>,
  isAtBeginning: () => boolean,
): void {
  const isStill = useEffectEvent(isAtBeginning);

  useEffect(() => {
    noteAsked(name);
    const end = new AbortController();
    const stopLooking = onComingBack(() => {
      // The service may answer when the list has been left.
      if (isStill()) void renew(name, () => lookAgain(() => !end.signal.aborted && isStill()));
    });
    return () => {
      end.abort();
      stopLooking();
    };
  }, [name, lookAgain]);
}

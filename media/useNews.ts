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
    return onComingBack(() => {
      if (isStill()) void renew(name, () => lookAgain(() => isStill()));
    });
  }, [name, lookAgain]);
}

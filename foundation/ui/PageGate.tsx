/*
 * Blocks a navigation to another path while the code of that page isn't here, then loads the code
 * and lets the navigation proceed. If loading fails, the user stays, and `offerAgain` receives the
 * functions to repeat or give up.
 */
import { useEffect } from 'react';
import { useBlocker } from 'react-router';
import { MissingCode } from '~/foundation/http/codeFiles';
import { holdAddress, letAddressGo } from '~/foundation/shell/address/address';
import { fetchPage, isPageHere } from '~/foundation/shell/pageCode';
import { offerAgain } from './lateParts/missingParts';

/** Lets nobody leave for a page whose code hasn't come: until it has, and when it can't, the present page stays. */
export function PageGate(): null {
  // Only paths are compared, so going from `/a?x=1` to `/a?x=2` is not blocked.
  const blocker = useBlocker(
    ({ currentLocation, nextLocation }) =>
      currentLocation.pathname !== nextLocation.pathname && !isPageHere(nextLocation.pathname),
  );

  useEffect(() => {
    if (blocker.state !== 'blocked') return;
    const { location, proceed, reset } = blocker;
    // Turns false in the cleanup, so that a load which ends later neither proceeds nor offers a
    // retry.
    let isWanted = true;
    // Does nothing until a failed load has made an offer to take back.
    let withdraw = () => {};

    function stay() {
      reset();
      letAddressGo();
    }

    async function goOn() {
      holdAddress('loading');
      try {
        await fetchPage(location.pathname);
        if (isWanted) proceed();
      } catch (failure) {
        if (!isWanted) return;
        holdAddress('failed');
        const isGone = failure instanceof MissingCode && failure.isGone;
        const address = location.pathname + location.search + location.hash;
        withdraw = offerAgain({ isGone, address, repeat: goOn, giveUp: stay });
      }
    }

    goOn();
    return () => {
      isWanted = false;
      withdraw();
      holdAddress(null);
    };
  }, [blocker]);

  return null;
}

import { useEffect } from 'react';
import { useBlocker } from 'react-router';
import { MissingCode } from '~/foundation/http/codeFiles';
import { setBlockedNavigation, syncSearchToRouter } from '~/foundation/shell/address/address';
import { fetchPageCode, isPageCodeFetched } from '~/foundation/shell/pageCode';
import { offerRetry } from './lateParts/missingParts';

/** Whoever leaves these has just come in: nothing is under way there, and the form has done its work. */
const ENTRY_PAGES = /^\/(auth|verify)\b/;

/**
 * Lets nobody leave for a page whose code hasn't come: until it has, and when it can't, the present page stays. Only from an
 * entry page the way leads on to a new version by itself.
 */
export function PageCodeGate(): null {
  const blocker = useBlocker(
    ({ currentLocation, nextLocation }) =>
      currentLocation.pathname !== nextLocation.pathname && !isPageCodeFetched(nextLocation.pathname),
  );

  useEffect(() => {
    if (blocker.state !== 'blocked') return;
    const { location, proceed, reset } = blocker;
    let isWanted = true;
    let withdraw = () => {};

    function stay() {
      reset();
      syncSearchToRouter();
    }

    async function goOn() {
      setBlockedNavigation('loading');
      try {
        await fetchPageCode(location.pathname);
        if (isWanted) proceed();
      } catch (failure) {
        if (!isWanted) return;
        const isGone = failure instanceof MissingCode && failure.isGone;
        const address = location.pathname + location.search + location.hash;
        if (isGone && ENTRY_PAGES.test(window.location.pathname)) return window.location.assign(address);
        setBlockedNavigation('failed');
        withdraw = offerRetry({ isGone, address, repeat: goOn, giveUp: stay });
      }
    }

    goOn();
    return () => {
      isWanted = false;
      withdraw();
      setBlockedNavigation(null);
    };
  }, [blocker]);

  return null;
}

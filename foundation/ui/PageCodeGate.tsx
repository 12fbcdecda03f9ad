import { useEffect } from 'react';
import { useBlocker } from 'react-router';
import { MissingCode } from '~/foundation/http/codeFiles';
import { setBlockedNavigation, syncSearchToRouter } from '~/foundation/shell/address/address';
import { fetchPageCode, isPageCodeFetched } from '~/foundation/shell/pageCode';
import { offerRetry } from './lateParts/missingParts';

/**
 * The pages for sign-in, sign-up and verification. A full page load loses nothing there, because a user who leaves
 * these pages has just signed in, or only goes from one of them to another.
 */
const ENTRY_PAGES = /^\/(auth|verify)\b/;

/**
 * Holds back each navigation until the code of the next page has loaded. If the code can't load, the current page stays
 * and the user can retry. The sign-in and sign-up pages have an exception: if a new version of the client has replaced
 * the code, the next page opens with a full page load, without asking the user.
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

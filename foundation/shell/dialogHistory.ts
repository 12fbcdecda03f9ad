// The browser's Back closes the dialog on top, and nothing else: on a phone that is how one leaves a dialog.
//
// Each open dialog lies on a history entry of its own, a copy of the page's entry with the number of dialogs that it
// stands for. Closed in another way, a dialog leaves its entry behind: the next dialog or the next page takes its
// place, and Back passes over it. So nothing has to be taken back while the router may be writing.
import { useEffectEvent, useLayoutEffect } from 'react';
import { flushSync } from 'react-dom';

interface Entry {
  state: {
    /** The router's own number of the page's entry. */
    idx?: number;
    dialogs?: number;
  };
  address: string;
}

type Close = () => void;

/** The topmost last. */
const openDialogs: Close[] = [];

let isWatching = false;

const readEntry = (): Entry => ({ state: window.history.state ?? {}, address: window.location.href });
const countDialogs = ({ state }: Entry) => state.dialogs ?? 0;

/**
 * Hears of the history's changes before the router does, which is told only of those that concern the page. For that it
 * must listen first: Chrome tells a window's listeners in their order, whatever they ask for.
 */
export function patchHistory(): void {
  if (isWatching) return;
  isWatching = true;

  const { history } = window;
  const push = history.pushState.bind(history);
  const replace = history.replaceState.bind(history);
  /** Where the user is, as it was written last. */
  let entry = readEntry();

  history.pushState = (state, title, address) => {
    if (countDialogs(entry) > 0 && !state?.dialogs) replace(state, title, address);
    else push(state, title, address);
    entry = readEntry();
    // A dialog that stays open on the new page needs an entry there.
    if (openDialogs.length > 0) setTimeout(addDialogEntries);
  };

  history.replaceState = (state, title, address) => {
    const dialogs = countDialogs(entry);
    replace(dialogs > 0 ? { ...state, dialogs } : state, title, address);
    entry = readEntry();
  };

  function onPopState(event: PopStateEvent): void {
    const left = entry;
    entry = readEntry();
    if (left.state.idx === undefined || left.state.idx !== entry.state.idx) {
      for (const close of [...openDialogs].reverse()) close();
      return;
    }

    event.stopImmediatePropagation();
    const dialogs = countDialogs(entry);
    const steps = countDialogs(left) - dialogs;
    // What the page has written belongs to all its entries: it is still the same page.
    replace({ ...left.state, dialogs }, '', left.address);
    entry = readEntry();
    if (steps > 0) goBack(dialogs, steps);
  }
  window.addEventListener('popstate', onPopState, { capture: true });
}

function goBack(dialogsBelow: number, steps: number): void {
  if (openDialogs.length === 0) {
    window.history.go(-dialogsBelow - 1);
    return;
  }
  // Two quick presses can arrive as one way of two steps.
  for (const close of openDialogs.slice(-steps).reverse()) {
    if (openDialogs.at(-1) === close) flushSync(close);
  }
  // One that may not close now, as while a payment runs, keeps its entry.
  if (openDialogs.length > dialogsBelow) window.history.forward();
}

/** Nothing is open, and before the page there is none: only what closed dialogs have left behind lies between. */
export const isAtHistoryStart = (): boolean =>
  openDialogs.length === 0 && window.navigation.currentEntry?.index === countDialogs(readEntry());

export function addDialogEntries(): void {
  if (!isWatching) return;
  for (let dialogs = countDialogs(readEntry()) + 1; dialogs <= openDialogs.length; dialogs++) {
    window.history.pushState({ ...window.history.state, dialogs }, '');
  }
}

/** For everything that lies over the page until it is closed. */
export function useCloseOnBack(isOpen: boolean, onClose: Close): void {
  const close = useEffectEvent(onClose);

  useLayoutEffect(() => {
    if (!isOpen) return;
    const closeThis = () => close();
    openDialogs.push(closeThis);
    // Not yet: a dialog that gives way to the next one in the same moment leaves its entry to it.
    const timer = setTimeout(addDialogEntries);
    return () => {
      clearTimeout(timer);
      openDialogs.splice(openDialogs.indexOf(closeThis), 1);
    };
  }, [isOpen]);
}

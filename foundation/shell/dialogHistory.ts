// While dialogs are open, the browser's Back button closes only the topmost one and doesn't leave the page, because
// users leave dialogs that way on phones.
//
// Each open dialog has its own history entry: a copy of the page's entry with the number of open dialogs. If a dialog
// is closed in another way, its entry remains. The next dialog or page replaces this entry, and Back skips it. So no
// entry has to be removed while the router may be changing the history.
import { useEffectEvent, useLayoutEffect } from 'react';
import { flushSync } from 'react-dom';
import { create } from 'zustand';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { currentAppType } from './appType';

interface Entry {
  state: {
    /** The number that the router gives to the page's entry. */
    idx?: number;
    /** The number of open dialogs. Stored in `history.state`, so the name must stay. */
    dialogs?: number;
  };
  address: string;
}

type Close = () => void;

/** The topmost dialog is the last one. */
const openDialogs = create<readonly Close[]>(() => []);

/** Tells whether a dialog, a menu or a picture covers the page, and renders the component again when this changes. */
export const useIsPageCovered = (): boolean => openDialogs((dialogs) => dialogs.length > 0);

let isWatching = false;

/**
 * True once the user has pressed something since the page was loaded or since the last change of the history entry. If a
 * page adds an entry before that, the browser's Back button skips all entries of the page, and leaves the site. So a
 * dialog that opens by itself gets its entry only with the next press.
 */
let hasPressed = false;

/** The Back buttons of the phone app and of Telegram skip nothing, because the client itself reacts to them. */
const canAddEntries = () => hasPressed || isNativePlatform() || currentAppType() === 'webapp';

/**
 * Tells whether the user goes back with the keyboard or with the mouse's own Back button. Browsers don't count these as
 * presses on the page. Neither do they count Escape and Shift.
 */
const isBrowserShortcut = (event: KeyboardEvent | MouseEvent): boolean =>
  event instanceof MouseEvent
    ? event.button > 2
    : event.altKey || event.ctrlKey || event.metaKey || ['Escape', 'Shift'].includes(event.key);

function onPress(event: KeyboardEvent | MouseEvent): void {
  if (isBrowserShortcut(event)) return;
  hasPressed = true;
  // Waits a moment, because the press may close the dialog.
  setTimeout(addDialogEntries);
}

const readEntry = (): Entry => ({ state: window.history.state ?? {}, address: window.location.href });
const countDialogs = ({ state }: Entry) => state.dialogs ?? 0;

/** Makes the browser's Back button close the topmost dialog. Must be called before the router starts. */
export function patchHistory(): void {
  if (isWatching) return;
  isWatching = true;

  const { history } = window;
  const push = history.pushState.bind(history);
  const replace = history.replaceState.bind(history);
  /** The current history entry, as it was last written. */
  let entry = readEntry();

  history.pushState = (state, title, address) => {
    if (countDialogs(entry) > 0 && !state?.dialogs) replace(state, title, address);
    else push(state, title, address);
    entry = readEntry();
    // A dialog that stays open on the new page needs an entry there.
    if (openDialogs.getState().length > 0) setTimeout(addDialogEntries);
  };

  history.replaceState = (state, title, address) => {
    const dialogs = countDialogs(entry);
    replace(dialogs > 0 ? { ...state, dialogs } : state, title, address);
    entry = readEntry();
  };

  function onPopState(event: PopStateEvent): void {
    const left = entry;
    entry = readEntry();
    hasPressed = false;
    if (left.state.idx === undefined || left.state.idx !== entry.state.idx) {
      for (const close of [...openDialogs.getState()].reverse()) close();
      return;
    }

    event.stopImmediatePropagation();
    const dialogs = countDialogs(entry);
    const steps = countDialogs(left) - dialogs;
    // The entry that the browser has moved to may contain an old state and address of the page. All entries of the page
    // must have the latest ones.
    replace({ ...left.state, dialogs }, '', left.address);
    entry = readEntry();
    if (steps > 0) goBack(dialogs, steps);
  }
  // This listener must run before the router's, so that the router learns only of changes that concern the page. Chrome
  // calls all listeners on `window` in the order in which they were added, also with `capture`.
  window.addEventListener('popstate', onPopState, { capture: true });
  for (const type of ['pointerup', 'keydown', 'click'] as const)
    window.addEventListener(type, onPress, { capture: true });
}

function goBack(dialogsBelow: number, steps: number): void {
  if (openDialogs.getState().length === 0) {
    window.history.go(-dialogsBelow - 1);
    return;
  }
  // If the user presses Back twice quickly, the browser may report one change of two steps.
  for (const close of openDialogs.getState().slice(-steps).reverse()) {
    if (openDialogs.getState().at(-1) === close) flushSync(close);
  }
  // A dialog that can't close now, for example while a payment runs, keeps its entry.
  if (openDialogs.getState().length > dialogsBelow) window.history.forward();
}

/**
 * Tells whether Back leads nowhere: no dialog is open, and no page comes before this one. Entries that closed dialogs
 * have left behind don't count.
 */
export const isAtHistoryStart = (): boolean =>
  openDialogs.getState().length === 0 && window.navigation.currentEntry?.index === countDialogs(readEntry());

/**
 * Adds a history entry for each open dialog that has none, so that Back closes the dialog. In browsers, does nothing
 * until the user has pressed something.
 */
export function addDialogEntries(): void {
  if (!isWatching || !canAddEntries()) return;
  for (let dialogs = countDialogs(readEntry()) + 1; dialogs <= openDialogs.getState().length; dialogs++) {
    window.history.pushState({ ...window.history.state, dialogs }, '');
  }
}

/** Closes a component when the user presses Back. For everything that covers the page until it is closed. */
export function useCloseOnBack(isOpen: boolean, onClose: Close): void {
  const close = useEffectEvent(onClose);

  useLayoutEffect(() => {
    if (!isOpen) return;
    const closeThis = () => close();
    openDialogs.setState((dialogs) => [...dialogs, closeThis], true);
    // Adds the entry a moment later. If this dialog replaces another one at the same moment, it takes over the other's
    // entry.
    const timer = setTimeout(addDialogEntries);
    return () => {
      clearTimeout(timer);
      openDialogs.setState((dialogs) => dialogs.filter((other) => other !== closeThis), true);
    };
  }, [isOpen]);
}

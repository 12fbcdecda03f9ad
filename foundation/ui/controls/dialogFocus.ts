// Where the focus goes when a dialog closes: back to its opener when the user turns back, and after a choice, or where the
// opener is gone, to the words that are being written.
import { useLayoutEffect, useRef, useState } from 'react';
import { isMobileDevice } from '~/foundation/config/platformInfo';

const DIALOG = '[role="dialog"]';

/** Whatever else takes the focus in the same moment has done so by then. */
const SETTLED = 10;

/** The field nearest to an element, within the same dialog or page. Fields for words carry the mark. */
function findWritingField(beside: Element): HTMLElement | null {
  for (let place: Element | null = beside; place; place = place.parentElement) {
    const field: HTMLElement | null = place.querySelector('[data-words]');
    if (field || place.matches(DIALOG)) return field;
  }
  return null;
}

/** The user has opened a dialog, and its code isn't there yet: what he types is meant for that, and is no question. */
export const isDialogLoading = (): boolean => document.querySelector('[data-awaits-dialog]') !== null;

/** After a choice one goes on writing; not on phones, where the keyboard would jump up. False where nobody writes. */
export function focusWritingField(beside: Element = document.body): boolean {
  const field = findWritingField(beside);
  if (!isMobileDevice() && !isDialogLoading()) field?.focus({ preventScroll: true });
  return field !== null;
}

/** A dialog that fades away can still be seen, and takes along whatever gets the focus in it. */
const stays = (place: Element | null): boolean => Boolean(place?.isConnected && !place.closest('[data-closing]'));

/** For a dialog whose opener stood in another one that has given way to it. */
const findUppermost = (): Element => [...document.querySelectorAll(DIALOG)].findLast(stays) ?? document.body;

/** Safari gives no focus to a button that is pressed, only to what lies around it. */
let pressed: Element | null = null;

function onClick({ target }: Event): void {
  pressed = target as Element;
}

if (typeof document !== 'undefined') document.addEventListener('click', onClick, { capture: true });

/** Keys and screen readers press without a count. A mouse has no place in the page that it would come back to. */
const isByMouse = () => window.event instanceof MouseEvent && window.event.detail > 0 && !isMobileDevice();

export function useDialogFocus(isOpen: boolean, returnsToOpener?: boolean) {
  const isFocusReturnDue = useRef(false);
  /** The dialog is drawn once its opener is known, since a field of its own may take the focus at once. */
  const [isReady, setIsReady] = useState(false);

  useLayoutEffect(() => {
    if (!isOpen) return;
    const opener = document.activeElement as HTMLElement;
    const places = [opener.contains(pressed) ? pressed : null, opener, opener.closest(DIALOG) ?? document.body];
    setIsReady(true);

    return () => {
      setIsReady(false);
      const goesBack = isFocusReturnDue.current;
      setTimeout(() => {
        const { activeElement, body } = document;
        // Of two that close at once, the focus may be in the other one.
        if (activeElement !== body && stays(activeElement)) return;
        const canReturn = returnsToOpener !== false && stays(opener) && opener !== body;
        const staysThere = returnsToOpener || (canReturn && goesBack);
        const goesOn = !staysThere && focusWritingField(places.find(stays) ?? findUppermost());
        if (canReturn && !goesOn) opener.focus({ preventScroll: true });
      }, SETTLED);
    };
  }, [isOpen, returnsToOpener]);

  /** Called before the dialog is closed without a choice. It may stay open to ask something first. */
  function prepareFocusReturn() {
    isFocusReturnDue.current = !isByMouse();
    setTimeout(() => {
      isFocusReturnDue.current = false;
    });
  }

  return { isReady, prepareFocusReturn: prepareFocusReturn };
}

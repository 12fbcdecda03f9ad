// Moves the focus when a dialog closes. If the user has cancelled without a mouse, the focus returns to the opener, the
// element that opened the dialog. After a choice or a mouse click, or if the opener is gone, the focus goes to the
// nearest text field that is marked with `data-words`, such as the composer. On phones, text fields never get the focus,
// because the keyboard would open, so the focus returns to the opener there.
import { useLayoutEffect, useRef, useState } from 'react';
import { isMobileDevice } from '~/foundation/config/platformInfo';

const DIALOG = '[role="dialog"]';

/** How long to wait after a dialog closes, in milliseconds, because other code may move the focus first. */
const FOCUS_DELAY_MS = 10;

/** Returns the nearest text field that matches the selector, in the same dialog or page. */
function findWritingField(beside: Element, selector: string): HTMLElement | null {
  for (let place: Element | null = beside; place; place = place.parentElement) {
    const field: HTMLElement | null = place.querySelector(selector);
    if (field || place.matches(DIALOG)) return field;
  }
  return null;
}

/**
 * Tells whether the code of a dialog that the user has opened is still loading. What the user types now is meant for
 * that dialog, so the focus must not move to the composer.
 */
export const isDialogLoading = (): boolean => document.querySelector('[data-awaits-dialog]') !== null;

/**
 * Focuses the nearest text field that matches the selector, because users go on writing after a choice. Returns whether
 * there is such a field. While the code of another dialog is loading, the field doesn't get the focus. On
 * phones, where the keyboard would open, this function does nothing and returns false.
 */
export function focusWritingField(beside: Element = document.body, selector = '[data-words]'): boolean {
  if (isMobileDevice()) return false;
  const field = findWritingField(beside, selector);
  if (!isDialogLoading()) field?.focus({ preventScroll: true });
  return field !== null;
}

/**
 * Tells whether an element can keep the focus. Returns false if the element has been removed, or if its dialog is
 * fading out.
 */
const stays = (place: Element | null): boolean => Boolean(place?.isConnected && !place.closest('[data-closing]'));

/**
 * Returns the topmost dialog that stays open, or the page. Needed if the opener was in a dialog that has closed since.
 */
export const findUppermost = (): HTMLElement =>
  [...document.querySelectorAll<HTMLElement>(DIALOG)].findLast(stays) ?? document.body;

/** Tells whether the user writes in another text field than `field`, or has a dialog open that doesn't contain `field`. */
export function isUserElsewhere(field: Element | null): boolean {
  const { activeElement } = document;
  return (activeElement !== field && activeElement?.matches(':read-write')) || !findUppermost().contains(field);
}

/**
 * The element that was clicked last. Safari doesn't focus a clicked button, but a focusable element around the button.
 */
let pressed: Element | null = null;

function onClick({ target }: Event): void {
  pressed = target as Element;
}

if (typeof document !== 'undefined') document.addEventListener('click', onClick, { capture: true });

/**
 * Tells whether the current event is a mouse click. For clicks by keyboard or screen reader, `detail` is 0. The focus
 * needn't return to the opener for mouse users, because they don't move through the page by focus.
 */
export const isByMouse = () => window.event instanceof MouseEvent && window.event.detail > 0 && !isMobileDevice();

/** Moves the focus when a dialog closes, by the rules at the top of this file. */
export function useDialogFocus(isOpen: boolean, returnsToOpener?: boolean) {
  const isFocusReturnDue = useRef(false);
  /** True once the opener is known. The dialog renders only then, because a field in it may take the focus at once. */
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
        // Leaves the focus where other code has moved it, unless that place is in a dialog that is closing, too.
        if (activeElement !== body && stays(activeElement)) return;
        const opensKeyboard = isMobileDevice() && opener.matches(':read-write');
        const canReturn = returnsToOpener !== false && stays(opener) && opener !== body && !opensKeyboard;
        const staysThere = returnsToOpener || (canReturn && goesBack);
        const goesOn = !staysThere && focusWritingField(places.find(stays) ?? findUppermost());
        if (canReturn && !goesOn) opener.focus({ preventScroll: true });
      }, FOCUS_DELAY_MS);
    };
  }, [isOpen, returnsToOpener]);

  /**
   * Makes the focus return to the opener, except after a mouse click. Called right before the dialog closes without a
   * choice. A timer resets `isFocusReturnDue`, because the dialog may stay open after all, for example to ask a
   * question.
   */
  function prepareFocusReturn() {
    isFocusReturnDue.current = !isByMouse();
    setTimeout(() => {
      isFocusReturnDue.current = false;
    });
  }

  return { isReady, prepareFocusReturn };
}

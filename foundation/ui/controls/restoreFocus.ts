// Restores the keyboard focus. The focus is lost when the focused button is disabled during its work, or disappears.
import { useDidUpdate } from '@mantine/hooks';
import { useRef } from 'react';

/** A key press this soon after the button is enabled again counts as a repeat of the first press. */
const IMPATIENCE_MS = 500;

const isFocusLost = () => document.activeElement === document.body;

/**
 * Returns the focus to a button when the button is enabled again, if it had the focus when it was disabled. Doesn't do
 * so if the user has focused another element since.
 */
export function restoreButtonFocus(): void {
  let asleep: Node | undefined;
  let woken: Node | undefined;
  let wokenAt = 0;
  const hearChanges = (changes: MutationRecord[]) => {
    for (const { target } of changes) {
      if (!(target instanceof HTMLButtonElement)) continue;
      if (target.disabled) {
        if (target === document.activeElement) asleep = target;
      } else if (target === asleep) {
        woken = target;
        wokenAt = performance.now();
        if (isFocusLost()) target.focus({ preventScroll: true });
        asleep = undefined;
      }
    }
  };
  new MutationObserver(hearChanges).observe(document, { subtree: true, attributeFilter: ['disabled'] });
  document.addEventListener('focusin', () => {
    asleep = undefined;
  });
  // Blocks a key that the user still holds or presses again at once. It would send or order the same thing twice.
  const hearKey = (event: KeyboardEvent) => {
    if (event.target !== woken || (event.key !== 'Enter' && event.key !== ' ')) return;
    if (event.repeat || event.timeStamp - wokenAt < IMPATIENCE_MS) event.preventDefault();
    else woken = undefined;
  };
  document.addEventListener('keydown', hearKey, true);
}

/**
 * Returns a ref for a button that gets the focus when `changes` have made the focused element disappear. Use the button
 * that is nearest to that element.
 */
export function useFocusFallback(...changes: unknown[]) {
  const control = useRef<HTMLButtonElement>(null);
  useDidUpdate(() => {
    if (isFocusLost()) control.current?.focus({ preventScroll: true });
  }, changes);
  return control;
}

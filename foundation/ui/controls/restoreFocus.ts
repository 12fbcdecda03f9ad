// Restores the keyboard focus. The focus is lost when the focused button is disabled during its work, or disappears.
import { useDidUpdate } from '@mantine/hooks';
import { useRef } from 'react';

/** A key press this soon after the button is enabled again counts as a repeat of the first press. */
const IMPATIENCE_MS = 500;

export const isFocusLost = () => document.activeElement === document.body;

/**
 * From now on, gives the focus back to a focused button that was disabled, as soon as it is enabled again. The focus
 * stays where it is if the user has focused another element since. Called once, when the client starts.
 */
export function restoreButtonFocus(): void {
  let disabledButton: Node | undefined;
  let reenabledButton: Node | undefined;
  let reenabledAt = 0;
  const onDisabledChange = (changes: MutationRecord[]) => {
    for (const { target } of changes) {
      if (!(target instanceof HTMLButtonElement)) continue;
      if (target.disabled) {
        if (target === document.activeElement) disabledButton = target;
      } else if (target === disabledButton) {
        reenabledButton = target;
        reenabledAt = performance.now();
        if (isFocusLost()) target.focus({ preventScroll: true });
        disabledButton = undefined;
      }
    }
  };
  new MutationObserver(onDisabledChange).observe(document, { subtree: true, attributeFilter: ['disabled'] });
  document.addEventListener('focusin', () => {
    disabledButton = undefined;
  });
  // Blocks Enter and Space on the enabled button if the user still holds the key or presses it again at once. Otherwise
  // the button would send or order the same thing twice.
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.target !== reenabledButton || (event.key !== 'Enter' && event.key !== ' ')) return;
    if (event.repeat || event.timeStamp - reenabledAt < IMPATIENCE_MS) event.preventDefault();
    else reenabledButton = undefined;
  };
  document.addEventListener('keydown', onKeyDown, true);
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

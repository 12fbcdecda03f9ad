// A button that is disabled while it works, or goes with the press, would leave the keyboard nowhere.
import { useDidUpdate } from '@mantine/hooks';
import { useRef } from 'react';

const IMPATIENCE_MS = 500;

const isFocusLost = () => document.activeElement === document.body;

/** Every button that was disabled while it had the focus has it again as it wakes, unless the user has gone on. */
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
  // A key that is held since, or pressed again at once, would send or order the same twice.
  const hearKey = (event: KeyboardEvent) => {
    if (event.target !== woken || (event.key !== 'Enter' && event.key !== ' ')) return;
    if (event.repeat || event.timeStamp - wokenAt < IMPATIENCE_MS) event.preventDefault();
    else woken = undefined;
  };
  document.addEventListener('keydown', hearKey, true);
}

/** For the control nearest to one that goes while it has the focus, as it does when what is given here changes. */
export function useFocusFallback(...changes: unknown[]) {
  const control = useRef<HTMLButtonElement>(null);
  useDidUpdate(() => {
    if (isFocusLost()) control.current?.focus({ preventScroll: true });
  }, changes);
  return control;
}

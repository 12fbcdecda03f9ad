import { type ReactNode, useEffect, useRef } from 'react';
import { isMobileDevice } from '~/foundation/config/platformInfo';

interface FocusedStepProps {
  name: string;
  isBusy?: boolean;
  children: ReactNode;
}

/**
 * Shows one step of a dialog, and moves the focus to each new step. Otherwise the focus would be lost, because the
 * button that opened the step is gone or disabled. A field with `data-autofocus` gets the focus, except on phones,
 * where a keyboard would pop up.
 */
export function FocusedStep({ name, isBusy = false, children }: FocusedStepProps) {
  const step = useRef<HTMLDivElement>(null);
  // The step that got the focus last. At first this is the first step, because the dialog itself moves the focus there.
  const focused = useRef(name);

  useEffect(() => {
    const isNew = name !== focused.current;
    if (isBusy || !(isNew || document.activeElement === document.body)) return;
    focused.current = name;
    const field = isMobileDevice() ? null : step.current?.querySelector<HTMLElement>('[data-autofocus]');
    (field ?? step.current)?.focus({ preventScroll: !isNew });
  }, [name, isBusy]);

  return (
    <div ref={step} tabIndex={-1} style={{ outline: 'none' }}>
      {children}
    </div>
  );
}

import { type ReactNode, useEffect, useRef } from 'react';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';

interface FocusedStepProps {
  name: string;
  isBusy?: boolean;
  children: ReactNode;
}

/**
 * What a dialog shows at one step. The button that led here has gone or is asleep, and the focus with it: each new step
 * takes it, or gives it to a field of its own where no keyboard jumps up.
 */
export function FocusedStep({ name, isBusy = false, children }: FocusedStepProps) {
  const step = useRef<HTMLDivElement>(null);
  // The dialog itself looks after the first one.
  const focused = useRef(name);

  useEffect(() => {
    const isNew = name !== focused.current;
    if (isBusy || !(isNew || document.activeElement === document.body)) return;
    focused.current = name;
    const field = isMobileUserAgent() ? null : step.current?.querySelector<HTMLElement>('[data-autofocus]');
    (field ?? step.current)?.focus({ preventScroll: !isNew });
  }, [name, isBusy]);

  return (
    <div ref={step} tabIndex={-1} style={{ outline: 'none' }}>
      {children}
    </div>
  );
}

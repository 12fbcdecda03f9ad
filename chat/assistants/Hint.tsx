import { Popover } from '@mantine/core';
import { type ReactNode, useRef, useState } from 'react';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import styles from './Hint.module.css';

/** Long enough to move the mouse from the sign to a link in its text. */
const LEAVE_MS = 150;

interface HintProps {
  /** What is explained. */
  of: string;
  children: ReactNode;
}

/** A small sign that explains what stands beside it, to a mouse that comes near and to everyone who presses it. */
export function Hint({ of, children }: HintProps) {
  const [isOpen, setIsOpen] = useState(false);
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined);
  const show = () => {
    clearTimeout(leaving.current);
    setIsOpen(true);
  };
  const leave = () => {
    leaving.current = setTimeout(() => setIsOpen(false), LEAVE_MS);
  };

  return (
    <Popover opened={isOpen} onChange={setIsOpen} position="top-start" withArrow width={300} offset={6}>
      <Popover.Target>
        <button
          type="button"
          className={styles.sign}
          aria-label={`${of} ?`}
          // The dialog around it leaves Escape to the open hint.
          data-mantine-stop-propagation={isOpen || undefined}
          onKeyDown={({ key }) => key === 'Escape' && setIsOpen(false)}
          onMouseEnter={show}
          onMouseLeave={leave}
          onClick={show}
          onBlur={leave}
        >
          <LineIcon viewBox="0 0 24 24" stroke={1.5} size="18px" color="currentColor">
            <path d="M12 3.5a8.5 8.5 0 1 1 0 17 8.5 8.5 0 0 1 0-17M12 11v5M12 7.8v.01" />
          </LineIcon>
        </button>
      </Popover.Target>
      <Popover.Dropdown className={styles.text} onMouseEnter={show} onMouseLeave={leave} onFocus={show}>
        {children}
      </Popover.Dropdown>
    </Popover>
  );
}

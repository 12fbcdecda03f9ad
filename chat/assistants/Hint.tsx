import { Popover } from '@mantine/core';
import { type ReactNode, useRef, useState } from 'react';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import styles from './Hint.module.css';

/** Time to move the mouse from the icon to a link in the explanation, before the explanation closes. */
const LEAVE_MS = 150;

interface HintProps {
  /** The name of the setting that is explained. */
  of: string;
  children: ReactNode;
}

/** A small icon that explains a setting when the mouse is over the icon, or when the user presses it. */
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
          // Escape must close the explanation without closing the dialog around it.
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

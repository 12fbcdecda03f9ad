import { Popover } from '@mantine/core';
import { type ComponentProps, type ReactNode, useRef, useState } from 'react';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { LineIcon } from '~/foundation/ui/icons/LineIcon';
import styles from './Hint.module.css';

/** Time to move the mouse from the icon to a link in the explanation, before the explanation closes. */
const LEAVE_MS = 150;

/** The icon that stands before the name of a setting. Its label is the explanation, or the name of the setting. */
export const HintSign = (props: ComponentProps<'button'>) => (
  <button type="button" {...props} className={styles.sign}>
    <LineIcon viewBox="0 0 24 24" stroke={1.5} size="18px" color="currentColor">
      <path d="M12 3.5a8.5 8.5 0 1 1 0 17 8.5 8.5 0 0 1 0-17M12 11v5M12 7.8v.01" />
    </LineIcon>
  </button>
);

/** A small icon whose tooltip explains a setting. */
export const TooltipHint = ({ text }: { text: string }) => (
  <TouchTooltip label={text}>
    <HintSign aria-label={text} />
  </TouchTooltip>
);

interface PopoverHintProps {
  /** The name of the setting that is explained. */
  of: string;
  /** Shown beside the icon. The explanation opens from the heading, too. */
  heading?: ReactNode;
  children: ReactNode;
}

/**
 * A small icon that explains a setting when the mouse is over the icon, or when the user presses it. Unlike a tooltip,
 * the explanation can contain links.
 */
export function PopoverHint({ of, heading, children }: PopoverHintProps) {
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
    // Not in a portal, because the explanation must be inside the dialog: screen readers and Tab can't leave it.
    <Popover
      opened={isOpen}
      onChange={setIsOpen}
      position="top-start"
      withArrow
      width={300}
      offset={6}
      withinPortal={false}
    >
      {/* Not 'mouseenter', which also fires if the editor opens under a mouse that doesn't move. */}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: keyboards open the explanation with the button. */}
      <span className={styles.heading} onMouseMove={show} onMouseLeave={leave}>
        <Popover.Target>
          <HintSign
            aria-label={`${of} ?`}
            // Escape must close the explanation without closing the dialog around it.
            data-mantine-stop-propagation={isOpen || undefined}
            onKeyDown={({ key }) => key === 'Escape' && setIsOpen(false)}
            onClick={show}
            onBlur={leave}
          />
        </Popover.Target>
        {heading}
      </span>
      <Popover.Dropdown className={styles.text} onMouseEnter={show} onMouseLeave={leave} onFocus={show}>
        {children}
      </Popover.Dropdown>
    </Popover>
  );
}

// A menu beside the button that opened it. The menu is a popover in the browser's top layer, so a scrolling list
// doesn't cut it off. The browser itself closes the menu when the user presses Escape. An invisible layer around the
// menu receives the clicks outside of it, so that they only close the menu.
import {
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useCloseOnBack } from '~/foundation/shell/dialogHistory';
import { nextItemIndex } from './menuKeys';
import styles from './PopupMenu.module.css';

const GAP = 4;
const SCREEN_EDGE = 8;
/** In pixels. A menu opens upwards only if there is less room than this below the button, and more room above it. */
const ENOUGH_ROOM = 320;

/** Returns the state of a menu, and the props of the button that opens and closes it. */
export function usePopupMenu() {
  const [anchor, setAnchor] = useState<HTMLButtonElement | null>(null);
  const trigger = {
    'aria-haspopup': 'menu' as const,
    'aria-expanded': anchor !== null,
    onClick: ({ currentTarget }: MouseEvent<HTMLButtonElement>) => setAnchor(anchor ? null : currentTarget),
  };
  return { anchor, trigger, close: () => setAnchor(null) };
}

/** Shows the menu in the top layer. Old browsers, such as those of early 2023, need a modal dialog for that. */
const show = (menu: HTMLDialogElement) => (menu.showPopover ? menu.showPopover() : menu.showModal());
const hide = (menu: HTMLDialogElement) => (menu.hidePopover ? menu.hidePopover() : menu.close());

interface PopupMenuProps {
  label: string;
  /** The button that opens and closes the menu. */
  anchor: HTMLButtonElement;
  /** In pixels, at least 200. By default, the longest text decides. */
  width?: number;
  maxHeight?: string;
  /** If true, the menu also closes when the mouse leaves it. */
  closesOnLeave?: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** Shows an open menu beside the button `anchor`. */
export function PopupMenu(props: PopupMenuProps) {
  const { label, anchor, width, maxHeight = '300px', closesOnLeave, onClose, children } = props;
  const menu = useRef<HTMLDialogElement>(null);
  const [place] = useState(() => placeBeside(anchor.getBoundingClientRect()));

  useCloseOnBack(true, () => {
    if (menu.current) hide(menu.current);
    // The user has pressed the browser's Back button. Calls `onClose` at once, because the 'toggle' event comes a
    // moment later, and until then, another press of the Back button would have no effect.
    onClose();
  });

  useLayoutEffect(() => {
    const { current } = menu;
    if (!current) return;
    // Tells the browser that the button belongs to the menu. Otherwise the browser would treat a press on the button as
    // a press elsewhere, and would close the menu before the button gets the click.
    anchor.popoverTargetElement = current;
    anchor.popoverTargetAction = 'show';
    show(current);
    keepInWindow(current);
    const chosen = current.querySelector<HTMLElement>('[aria-checked="true"]');
    (chosen ?? current).focus({ preventScroll: true });
    chosen?.scrollIntoView({ block: 'center' });
  }, [anchor]);

  const onKeyDown = (event: KeyboardEvent<HTMLDialogElement>) => {
    if (event.key === 'Tab') return hide(event.currentTarget);
    const items = [...event.currentTarget.querySelectorAll<HTMLElement>('[role^="menuitem"]')];
    const next = nextItemIndex(event.key, items.indexOf(document.activeElement as HTMLElement), items.length);
    if (next === undefined) return;
    event.preventDefault();
    items[next]?.focus();
  };

  // Closes the menu after a click on an item or outside of the menu. The target of a click outside is the menu itself,
  // because its `::before` covers the page.
  const onClick = ({ target, currentTarget }: MouseEvent<HTMLDialogElement>) => {
    if (target === currentTarget || (target as Element).closest('[role^="menuitem"]')) hide(currentTarget);
  };

  return (
    <dialog
      ref={menu}
      popover="auto"
      // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: the menu is a <dialog> only for old browsers
      role="menu"
      tabIndex={-1}
      aria-label={label}
      // Tells a Mantine drawer around the menu to ignore Escape, which must close only the menu.
      data-mantine-stop-propagation="true"
      className={styles.menu}
      data-has-width={width !== undefined || undefined}
      data-closes-on-leave={closesOnLeave}
      style={{ ...place, width, '--menuHeight': maxHeight } as CSSProperties}
      onToggle={({ newState }) => newState === 'closed' && onClose()}
      onClose={onClose}
      onKeyDown={onKeyDown}
      onClick={onClick}
      onPointerLeave={({ pointerType, currentTarget }) =>
        closesOnLeave && pointerType === 'mouse' && hide(currentTarget)
      }
    >
      {children}
    </dialog>
  );
}

function placeBeside({ top, bottom, right }: DOMRect): CSSProperties {
  const roomBelow = window.innerHeight - bottom;
  const opensDown = roomBelow >= Math.min(top, ENOUGH_ROOM);
  return {
    right: Math.max(SCREEN_EDGE, window.innerWidth - right),
    [opensDown ? 'top' : 'bottom']: opensDown ? bottom + GAP : window.innerHeight - top + GAP,
    '--room': `${(opensDown ? roomBelow : top) - GAP - SCREEN_EDGE}px`,
  } as CSSProperties;
}

/**
 * Moves the menu back into the window if a long text has pushed it over the left edge. The menu's width is only known
 * once the menu is shown.
 */
function keepInWindow(menu: HTMLDialogElement): void {
  const { left, right } = menu.getBoundingClientRect();
  if (left < SCREEN_EDGE) menu.style.right = `${window.innerWidth - right + left - SCREEN_EDGE}px`;
}

interface PopupMenuItemProps {
  icon?: ReactNode;
  /** Shown after the item's text, for example an icon. */
  mark?: ReactNode;
  /** The name for screen readers. Needed when two items have the same text and differ only in their `mark`. */
  label?: string;
  children: ReactNode;
  onClick: () => void;
  testId?: string;
  /** Tells whether this item is the chosen value. Only set in menus where the user chooses one of several values. */
  isChosen?: boolean;
}

export function PopupMenuItem(props: PopupMenuItemProps) {
  const { icon, mark, label, children, onClick, isChosen, testId } = props;
  return (
    <button
      type="button"
      {...(isChosen === undefined ? { role: 'menuitem' } : { role: 'menuitemradio', 'aria-checked': isChosen })}
      tabIndex={-1}
      aria-label={label}
      data-mantine-stop-propagation="true"
      data-test-id={testId}
      className={styles.item}
      onClick={onClick}
    >
      {icon}
      <span className={styles.text}>{children}</span>
      {mark}
    </button>
  );
}

export const PopupMenuDivider = () => <hr className={styles.divider} />;

// A menu beside the button that opened it. It stands in the browser's top layer: no list cuts it off, and a press
// elsewhere or Escape closes it without any code of ours.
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
/** With this much below the button, a menu opens downwards. */
const ENOUGH_ROOM = 320;

/** For a button that opens its menu and, pressed again, closes it. */
export function usePopupMenu() {
  const [anchor, setAnchor] = useState<HTMLButtonElement | null>(null);
  const trigger = {
    'aria-haspopup': 'menu' as const,
    'aria-expanded': anchor !== null,
    onClick: ({ currentTarget }: MouseEvent<HTMLButtonElement>) => setAnchor(anchor ? null : currentTarget),
  };
  return { anchor, trigger, close: () => setAnchor(null) };
}

/** The browsers of early 2023 have no popovers. There the menu is a dialog, which lies on top as well. */
const show = (menu: HTMLDialogElement) => (menu.showPopover ? menu.showPopover() : menu.showModal());
const hide = (menu: HTMLDialogElement) => (menu.hidePopover ? menu.hidePopover() : menu.close());

interface PopupMenuProps {
  label: string;
  /** The button that opened it, and closes it. */
  anchor: HTMLButtonElement;
  maxHeight?: string;
  onClose: () => void;
  children: ReactNode;
}

export function PopupMenu({ label, anchor, maxHeight = '300px', onClose, children }: PopupMenuProps) {
  const menu = useRef<HTMLDialogElement>(null);
  const [place] = useState(() => placeBeside(anchor.getBoundingClientRect()));

  useCloseOnBack(true, () => {
    if (menu.current) hide(menu.current);
    // The browser says so only later, and by then the next Back may have come.
    onClose();
  });

  useLayoutEffect(() => {
    const { current } = menu;
    if (!current) return;
    // To the browser a press on the menu's own button is then none elsewhere, which would close it before the button hears it.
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

  // Beside a dialog one presses the dialog itself.
  const onClick = ({ target, currentTarget }: MouseEvent<HTMLDialogElement>) => {
    if (target === currentTarget || (target as Element).closest('[role^="menuitem"]')) hide(currentTarget);
  };

  return (
    <dialog
      ref={menu}
      popover="auto"
      // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: it is a menu, whatever keeps it on top
      role="menu"
      tabIndex={-1}
      aria-label={label}
      // The drawer around the list leaves Escape to the menu.
      data-mantine-stop-propagation="true"
      className={styles.menu}
      style={{ ...place, '--menuHeight': maxHeight } as CSSProperties}
      onToggle={({ newState }) => newState === 'closed' && onClose()}
      onClose={onClose}
      onKeyDown={onKeyDown}
      onClick={onClick}
      onPointerLeave={({ pointerType, currentTarget }) => pointerType === 'mouse' && hide(currentTarget)}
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

/** A long text can take a menu over the left edge. How wide it is only shows once it stands. */
function keepInWindow(menu: HTMLDialogElement): void {
  const { left, right } = menu.getBoundingClientRect();
  if (left < SCREEN_EDGE) menu.style.right = `${window.innerWidth - right + left - SCREEN_EDGE}px`;
}

interface PopupMenuItemProps {
  icon?: ReactNode;
  /** Behind the text. */
  mark?: ReactNode;
  /** For a text that only its mark tells from another one. */
  label?: string;
  children: ReactNode;
  onClick: () => void;
  isDangerous?: boolean;
  testId?: string;
  /** For menus that show a choice. */
  isChosen?: boolean;
}

export function PopupMenuItem(props: PopupMenuItemProps) {
  const { icon, mark, label, children, onClick, isDangerous, isChosen, testId } = props;
  return (
    <button
      type="button"
      {...(isChosen === undefined ? { role: 'menuitem' } : { role: 'menuitemradio', 'aria-checked': isChosen })}
      tabIndex={-1}
      aria-label={label}
      data-mantine-stop-propagation="true"
      data-test-id={testId}
      data-dangerous={isDangerous || undefined}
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

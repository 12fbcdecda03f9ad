// A button with a menu. The menu opens when the mouse moves onto the button, or by a press or the keyboard. This menu
// is on every page, also on the first one that a visitor loads. So it doesn't use Mantine's menu, which needs a lot of
// positioning code. Instead, the caller sets the menu's position with `align`.
import {
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { useCloseOnBack } from '~/foundation/shell/dialogHistory';
import { isMouseAtRecentPress } from '../accidentalPresses';
import styles from './HoverMenu.module.css';
import { nextItemIndex } from './menuKeys';

const ITEMS = '[role^="menuitem"]:not([inert] *)';

interface HoverMenuProps {
  label: string;
  trigger: ReactNode;
  triggerClassName?: string;
  listClassName?: string;
  /** How the menu is aligned with its button. Menus that open upwards set their own position in CSS. */
  align: 'center' | 'end';
  /** If true, the mouse opens and closes the menu only by a press. For menus in places that the mouse often passes. */
  ignoresHover?: boolean;
  /** Called when the button opens or closes the menu, but not when the menu closes in another way. */
  onToggle?: () => void;
  children: ReactNode;
}

const isMouse = ({ pointerType }: PointerEvent) => pointerType === 'mouse';

/** A button with a menu that opens by hovering or by a click. */
export function HoverMenu(props: HoverMenuProps) {
  const { label, trigger, triggerClassName, listClassName = '', align, ignoresHover, onToggle, children } = props;
  const [isOpen, setIsOpen] = useState(false);
  /**
   * True after the mouse has opened the menu by moving onto the button. If the user then clicks the button, they want
   * to open the menu, however late the click comes. So this click must not close the menu.
   */
  const [awaitsPress, setAwaitsPress] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const list = useRef<HTMLDivElement>(null);

  const change = (next: boolean, isPassing = false) => {
    setAwaitsPress(isPassing);
    setIsOpen(next);
  };

  const toggle = (next: boolean, isPassing?: boolean) => {
    if (next !== isOpen) onToggle?.();
    change(next, isPassing);
  };

  const leave = () => {
    change(false);
    button.current?.focus();
  };
  useCloseOnBack(isOpen && !awaitsPress, leave);

  const items = () => [...(list.current?.querySelectorAll<HTMLElement>(ITEMS) ?? [])];

  const onPointerEnter = (event: PointerEvent) => {
    if (isMouse(event) && !isOpen && !ignoresHover && !isMouseAtRecentPress(event.nativeEvent)) toggle(true, true);
  };

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && isOpen) return leave();
    if (!isOpen && event.key !== 'ArrowDown') return;
    const all = items();
    const next = nextItemIndex(event.key, all.indexOf(document.activeElement as HTMLElement), all.length);
    if (next === undefined) return;
    event.preventDefault();
    if (isOpen) all[next]?.focus();
    else toggle(true);
  };

  const onBlur = ({ currentTarget, relatedTarget }: FocusEvent) => {
    if (relatedTarget && !currentTarget.contains(relatedTarget)) change(false);
  };

  const onListClick = ({ target }: MouseEvent) => {
    const item = (target as Element).closest(ITEMS);
    if (!item || item.hasAttribute('data-stays-open')) return;
    // The pressed item disappears, so the menu's button gets the focus. If the item opens a dialog, the focus returns
    // to that button when the dialog closes.
    if (list.current?.contains(document.activeElement)) button.current?.focus({ preventScroll: true });
    change(false);
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only handles the events of the button and the items.
    <div className={styles.anchor} onKeyDown={onKeyDown} onBlur={onBlur}>
      <button
        ref={button}
        type="button"
        className={triggerClassName}
        aria-label={label}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onPointerEnter={onPointerEnter}
        onClick={({ currentTarget }) => {
          // Safari doesn't focus a pressed button, so the menu would get no keys.
          currentTarget.focus();
          toggle(!isOpen || awaitsPress);
        }}
      >
        {trigger}
      </button>
      {isOpen && (
        <>
          <PressOutside of={list} trigger={button} onPress={() => change(false)} />
          {/* biome-ignore lint/a11y/useKeyWithClickEvents: pressing Enter on an item fires 'click', too. */}
          <div
            ref={list}
            role="menu"
            tabIndex={-1}
            aria-label={label}
            className={`${styles.list} ${listClassName}`}
            data-align={align}
            onClick={onListClick}
            onPointerLeave={(event) => isMouse(event) && !ignoresHover && change(false)}
          >
            {children}
          </div>
        </>
      )}
    </div>
  );
}

interface PressOutsideProps {
  of: RefObject<HTMLElement | null>;
  trigger: RefObject<HTMLElement | null>;
  onPress: () => void;
}

function PressOutside({ of, trigger, onPress }: PressOutsideProps): null {
  const tell = useEffectEvent(onPress);

  useEffect(() => {
    const listen = ({ target }: Event) => {
      const isInside = [of, trigger].some(({ current }) => current?.contains(target as Node));
      if (!isInside) tell();
    };
    document.addEventListener('pointerdown', listen);
    return () => document.removeEventListener('pointerdown', listen);
  }, [of, trigger]);

  return null;
}

// A menu below its button: a mouse opens it by coming near, everyone else by a press or the keyboard. It stands on every
// page, also on the first one that a visitor sees, so it does without the kit's menu and the positioning code behind it:
// whoever uses it knows on which side there is room.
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
  /** Which edge of the list stands under the trigger. */
  align: 'center' | 'end';
  /** For a menu in the middle of a screen: a mouse that only passes doesn't open it. */
  ignoresPassing?: boolean;
  onToggle?: (isOpen: boolean) => void;
  children: ReactNode;
}

const isMouse = ({ pointerType }: PointerEvent) => pointerType === 'mouse';

export function HoverMenu(props: HoverMenuProps) {
  const { label, trigger, triggerClassName, listClassName = '', align, ignoresPassing, onToggle, children } = props;
  const [isOpen, setIsOpen] = useState(false);
  /** The menu opened as the pointer came near. The press that follows means to open it, however late it comes. */
  const [awaitsPress, setAwaitsPress] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const list = useRef<HTMLDivElement>(null);

  const change = (next: boolean, isPassing = false) => {
    setAwaitsPress(isPassing);
    if (next === isOpen) return;
    setIsOpen(next);
    onToggle?.(next);
  };

  const leave = () => {
    change(false);
    button.current?.focus();
  };
  useCloseOnBack(isOpen && !awaitsPress, leave);

  const items = () => [...(list.current?.querySelectorAll<HTMLElement>(ITEMS) ?? [])];

  const onPointerEnter = (event: PointerEvent) => {
    if (isMouse(event) && !isOpen && !ignoresPassing && !isMouseAtRecentPress(event.nativeEvent)) change(true, true);
  };

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Escape' && isOpen) return leave();
    if (!isOpen && event.key !== 'ArrowDown') return;
    const all = items();
    const next = nextItemIndex(event.key, all.indexOf(document.activeElement as HTMLElement), all.length);
    if (next === undefined) return;
    event.preventDefault();
    if (isOpen) all[next]?.focus();
    else change(true);
  };

  const onBlur = ({ currentTarget, relatedTarget }: FocusEvent) => {
    if (relatedTarget && !currentTarget.contains(relatedTarget)) change(false);
  };

  const onListClick = ({ target }: MouseEvent) => {
    const item = (target as Element).closest(ITEMS);
    if (!item || item.hasAttribute('data-stays-open')) return;
    // The item goes. A dialog that it opens gives the focus back to the button.
    if (list.current?.contains(document.activeElement)) button.current?.focus({ preventScroll: true });
    change(false);
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears what the trigger and the items say.
    <div className={styles.anchor} onKeyDown={onKeyDown} onBlur={onBlur}>
      <button
        ref={button}
        type="button"
        className={triggerClassName}
        aria-label={label}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onPointerEnter={onPointerEnter}
        onClick={() => change(!isOpen || awaitsPress)}
      >
        {trigger}
      </button>
      {isOpen && (
        <>
          <PressOutside of={list} trigger={button} onPress={() => change(false)} />
          {/* biome-ignore lint/a11y/useKeyWithClickEvents: keys press the items themselves. */}
          <div
            ref={list}
            role="menu"
            tabIndex={-1}
            aria-label={label}
            className={`${styles.list} ${listClassName}`}
            data-align={align}
            onClick={onListClick}
            onPointerLeave={(event) => isMouse(event) && change(false)}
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

import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { isMobileDevice } from '~/foundation/config/platformInfo';
import { translate, useLanguage } from '~/foundation/shell/language';
import { AnimatedDots } from '../AnimatedDots';
import { announce } from '../announcements';
import { isCommandKey } from '../commandKey';
import { useIsMac } from '../screen';
import styles from './UndoCountdownToasts.module.css';
import { countdownStore, UNDO_SECONDS, undoDeletion } from './undoCountdown';

/** The time that the style sheet takes to move a toast out. */
const LEAVE_MS = 500;

/** In milliseconds. By then, other code has moved the focus from the deleted item to a place that still exists. */
const FOCUS_DELAY_MS = 200;

function takeBack(id: string): void {
  undoDeletion(id);
  announce(`${translate('chat:cancel')}: ${translate('common:done')}`);
}

let column: HTMLElement | undefined;

/** Returns the element that contains the toasts. It isn't part of a component, because `UndoToastPlace` moves it. */
export function toastColumn(): HTMLElement {
  column ??= document.body.appendChild(document.createElement('div'));
  return column;
}

/** Shows a toast for each deletion that the user can still undo. */
export function UndoCountdownToasts() {
  const running = countdownStore((state) => state.running);
  const keys = useIsMac() ? 'cmd + z' : 'ctrl + z';
  useUndoKey(running.at(-1)?.id);
  // Toasts stay here after their countdown has ended, until they have moved out.
  const [shown, setShown] = useState(running);
  const added = running.filter((countdown) => !shown.includes(countdown));
  if (added.length > 0) setShown([...shown, ...added]);
  if (shown.length === 0) return null;
  return createPortal(
    <div className={styles.column}>
      {shown.map((countdown) => (
        <UndoCountdownToast
          key={countdown.id}
          label={countdown.label}
          keys={keys}
          isLeaving={!running.includes(countdown)}
          onUndo={() => takeBack(countdown.id)}
          onLeft={() => setShown((present) => present.filter((other) => other !== countdown))}
        />
      ))}
    </div>,
    toastColumn(),
  );
}

const isField = (target: EventTarget | null) => target instanceof Element && target.matches('input, textarea');

/**
 * Lets Ctrl+Z or Cmd+Z undo the last deletion. If the user's last click or input since the deletion was in a text
 * field, the keys undo the text in that field instead. The focus alone isn't enough for this, because the deletion
 * itself may have moved the focus into the field.
 */
function useUndoKey(id: string | undefined): void {
  useEffect(() => {
    if (!id) return;
    const end = new AbortController();
    let isWriting = false;
    const onUse = ({ target }: Event) => {
      isWriting = isField(target);
    };
    const onKeyDown = (event: KeyboardEvent) => {
      if (!isCommandKey(event, 'z') || (isWriting && isField(event.target))) return;
      event.preventDefault();
      takeBack(id);
    };
    window.addEventListener('input', onUse, end);
    window.addEventListener('pointerdown', onUse, end);
    // In the capture phase, so that this runs before the text field's own undo, which ignores handled events.
    window.addEventListener('keydown', onKeyDown, { capture: true, signal: end.signal });
    return () => end.abort();
  }, [id]);
}

/** The element that gets the focus back from the undo buttons. Null if nothing had the focus before. */
let focusedBefore: HTMLElement | null = null;

/**
 * Moves the focus before the undo button disappears: to the element that had it before, otherwise to the drawer around
 * the button. Without a focus, the Tab key would leave the drawer.
 */
function leaveUndoButton(undoButton: HTMLElement | null): void {
  const drawer = undoButton?.closest<HTMLElement>('[role="dialog"]');
  (focusedBefore?.isConnected ? focusedBefore : drawer)?.focus({ preventScroll: true });
}

interface UndoCountdownToastProps {
  label: string;
  keys: string;
  isLeaving: boolean;
  onUndo: () => void;
  onLeft: () => void;
}

/** Shows the seconds that are left. The countdown itself runs in `startUndoCountdown`. */
function UndoCountdownToast({ label, keys, isLeaving, onUndo, onLeft }: UndoCountdownToastProps) {
  const { t } = useLanguage();
  const [secondsLeft, setSecondsLeft] = useState(UNDO_SECONDS);
  // After a deletion by keyboard, the undo button is too far away, so the toast names the keys. The first rendering
  // must check this, because the pressed element still has the focus then.
  const [isByKeyboard] = useState(() => !isMobileDevice() && document.activeElement?.matches(':focus-visible'));
  const undoButton = useRef<HTMLButtonElement>(null);

  // 'assertive', so that screen readers announce the deletion at once. After the deletion of a chat, the focus moves to
  // the next chat, and reading that chat's whole title first could take longer than the countdown.
  // biome-ignore lint/correctness/useExhaustiveDependencies: announced only once
  useEffect(() => announce(isByKeyboard ? `${label}. ${t('chat:cancel')}: ${keys}` : label, 'assertive'), []);

  // On phones, screen readers reach the undo button in time only if it has the focus. A text field keeps the focus,
  // otherwise the keyboard would close.
  useEffect(() => {
    if (!isMobileDevice() || isLeaving) return;
    const timer = setTimeout(() => {
      const { activeElement, body } = document;
      if (activeElement?.matches(':read-write')) return;
      // After several deletions, the undo button of an earlier one may have the focus.
      if (!toastColumn().contains(activeElement))
        focusedBefore = activeElement === body ? null : (activeElement as HTMLElement);
      undoButton.current?.focus({ preventScroll: true });
    }, FOCUS_DELAY_MS);
    return () => {
      clearTimeout(timer);
      const { activeElement, body } = document;
      if (activeElement === undoButton.current || activeElement === body) leaveUndoButton(undoButton.current);
    };
  }, [isLeaving]);

  useEffect(() => {
    const timer = setInterval(() => setSecondsLeft((seconds) => Math.max(0, seconds - 1)), 1000);
    return () => clearInterval(timer);
  }, []);

  const leave = useEffectEvent(onLeft);
  useEffect(() => {
    if (!isLeaving) return;
    const timer = setTimeout(() => leave(), LEAVE_MS);
    return () => clearTimeout(timer);
  }, [isLeaving]);

  return (
    <div className={styles.toast} inert={isLeaving}>
      <span className={styles.countdown} aria-hidden="true">
        <svg viewBox="0 0 40 40" width="28" height="28" aria-hidden="true">
          <circle cx="20" cy="20" r="18" />
          <circle cx="20" cy="20" r="18" pathLength="1" />
        </svg>
        {secondsLeft}
      </span>
      <span className={styles.label}>
        {label}
        <AnimatedDots />
      </span>
      <button
        ref={undoButton}
        type="button"
        data-test-id="undo_deletion"
        onClick={({ currentTarget }) => {
          leaveUndoButton(currentTarget);
          onUndo();
        }}
      >
        {t('chat:cancel')}
        {isByKeyboard && <kbd>{keys}</kbd>}
      </button>
    </div>
  );
}

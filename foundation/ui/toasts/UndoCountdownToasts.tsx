import { useEffect, useState } from 'react';
import { translate, useLanguage } from '~/foundation/shell/language';
import { AnimatedDots } from '../AnimatedDots';
import { announce } from '../announcements';
import { isCommandKey } from '../commandKey';
import { useIsMac } from '../screen';
import styles from './UndoCountdownToasts.module.css';
import { countdownStore, UNDO_SECONDS, undoDeletion } from './undoCountdown';

function takeBack(id: string): void {
  undoDeletion(id);
  announce(`${translate('chat:cancel')}: ${translate('common:done')}`);
}

/** What was deleted, for as long as it can be brought back. */
export function UndoCountdownToasts() {
  const running = countdownStore((state) => state.running);
  const keys = useIsMac() ? 'cmd + z' : 'ctrl + z';
  useUndoKey(running.at(-1)?.id);
  if (running.length === 0) return null;
  return (
    <div className={styles.column}>
      {running.map(({ id, label }) => (
        <UndoCountdownToast key={id} label={label} keys={keys} onUndo={() => takeBack(id)} />
      ))}
    </div>
  );
}

const isField = (target: EventTarget | null) => target instanceof Element && target.matches('input, textarea');

/**
 * Ctrl+Z or Cmd+Z takes back what was done last. A field that got the focus by the deletion itself doesn't matter; one
 * that was written in or pressed since then takes back its own words.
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
    // Before the field's own Ctrl+Z, which leaves alone what was taken here.
    window.addEventListener('keydown', onKeyDown, { capture: true, signal: end.signal });
    return () => end.abort();
  }, [id]);
}

interface UndoCountdownToastProps {
  label: string;
  keys: string;
  onUndo: () => void;
}

/** Only shows the seconds: the store keeps the time. */
function UndoCountdownToast({ label, keys, onUndo }: UndoCountdownToastProps) {
  const { t } = useLanguage();
  const [secondsLeft, setSecondsLeft] = useState(UNDO_SECONDS);
  // Whoever has deleted by keyboard is too far from the button. What was pressed is still there now.
  const [isByKeyboard] = useState(() => document.activeElement?.matches(':focus-visible'));

  // The focus goes to the next chat, whose whole title would take longer than the offer stands.
  // biome-ignore lint/correctness/useExhaustiveDependencies: said once
  useEffect(() => announce(isByKeyboard ? `${label}. ${t('chat:cancel')}: ${keys}` : label, 'assertive'), []);

  useEffect(() => {
    const timer = setInterval(() => setSecondsLeft((seconds) => Math.max(0, seconds - 1)), 1000);
    return () => clearInterval(timer);
  }, []);

  return (
    <div className={styles.toast}>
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
      <button type="button" data-test-id="undo_deletion" onClick={onUndo}>
        {t('chat:cancel')}
        {isByKeyboard && <kbd>{keys}</kbd>}
      </button>
    </div>
  );
}

// Says what is being deleted, for as long as it can be brought back.
import { useEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { useLanguage } from '~/foundation/shell/language';
import { AnimatedDots } from './AnimatedDots';
import styles from './UndoToast.module.css';

const SECONDS = 5;
export const UNDO_MS = SECONDS * 1000;

let column: HTMLElement | undefined;

/** Chats and pictures may be deleted right after each other: all their toasts stand above one another. */
function sharedColumn(): HTMLElement {
  column ??= Object.assign(document.createElement('div'), { className: styles.column });
  if (!column.isConnected) document.body.append(column);
  return column;
}

interface UndoToastProps {
  label: string;
  onUndo: () => void;
}

/** Only shows the seconds: whoever deletes keeps the time, so that it runs on when the page is left. */
export function UndoToast({ label, onUndo }: UndoToastProps) {
  const { t } = useLanguage();
  const [secondsLeft, setSecondsLeft] = useState(SECONDS);

  useEffect(() => {
    const timer = setInterval(() => setSecondsLeft((seconds) => Math.max(0, seconds - 1)), 1000);
    return () => clearInterval(timer);
  }, []);

  return createPortal(
    <div role="status" className={styles.toast}>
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
      </button>
    </div>,
    sharedColumn(),
  );
}

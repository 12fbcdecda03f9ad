import { useEffect, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AnimatedDots } from '../AnimatedDots';
import styles from './UndoCountdownToasts.module.css';
import { countdownStore, UNDO_SECONDS, undo } from './undoCountdown';

/** What was deleted, for as long as it can be brought back. */
export function UndoCountdownToasts() {
  const running = countdownStore((state) => state.running);
  if (running.length === 0) return null;
  return (
    <div className={styles.column}>
      {running.map(({ id, label }) => (
        <UndoCountdownToast key={id} label={label} onUndo={() => undo(id)} />
      ))}
    </div>
  );
}

/** Only shows the seconds: the store keeps the time. */
function UndoCountdownToast({ label, onUndo }: { label: string; onUndo: () => void }) {
  const { t } = useLanguage();
  const [secondsLeft, setSecondsLeft] = useState(UNDO_SECONDS);

  useEffect(() => {
    const timer = setInterval(() => setSecondsLeft((seconds) => Math.max(0, seconds - 1)), 1000);
    return () => clearInterval(timer);
  }, []);

  return (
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
    </div>
  );
}

import { useEffect, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AnimatedDots } from '~/messages/AnimatedDots';
import { undoDeletion } from '../chatActions';
import { usePendingDeletions } from '../chatStore';
import styles from './DeletionToasts.module.css';

const SECONDS = 5;

/** Deleted chats, for as long as they can be brought back. */
export function DeletionToasts() {
  const { t } = useLanguage();
  const deletions = usePendingDeletions();
  if (deletions.length === 0) return null;

  return (
    <div className={styles.column}>
      {deletions.map(({ id, chatIds }) => (
        <UndoToast
          key={id}
          label={t(chatIds.length > 1 ? 'chat:deleted_chats' : 'chat:deleted_chat')}
          onUndo={() => undoDeletion(id)}
        />
      ))}
    </div>
  );
}

interface UndoToastProps {
  label: string;
  onUndo: () => void;
}

/** Only shows the seconds: whoever deletes keeps the time, so that it runs on when the page is left. */
function UndoToast({ label, onUndo }: UndoToastProps) {
  const { t } = useLanguage();
  const [secondsLeft, setSecondsLeft] = useState(SECONDS);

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

// Shows the toasts. This code must stay small, because it loads with the first script of a page: a page must be able to
// say that the user is offline.
import { useDocumentVisibility } from '@mantine/hooks';
import { useEffect, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { announce } from '../announcements';
import { isDialogSlotTaken } from '../controls/openDialogs';
import { CheckmarkIcon } from '../icons/CheckmarkIcon';
import { CloseIcon } from '../icons/CloseIcon';
import { ExclamationIcon } from '../icons/ExclamationIcon';
import { InfoIcon } from '../icons/InfoIcon';
import styles from './ToastHost.module.css';
import { closeToast, type Toast, toastStore } from './toasts';

const FADE_MS = 150;

/**
 * Shows one column of toasts for each position. In narrow windows, the columns at the top stand below one another. The
 * outer element needs `data-place`, too, otherwise kit.css pauses the animations of the toasts while a dialog is open.
 */
export function ToastHost() {
  const shown = toastStore((state) => state.shown);
  const places = [...new Set(shown.map(({ position }) => position))];
  return (
    <div className={styles.column} data-place="top">
      {places.map((place) => (
        <div key={place} className={styles.column} data-place={place}>
          {shown
            .filter(({ position }) => position === place)
            .map((toast) => (
              <ToastCard key={toast.id} toast={toast} />
            ))}
        </div>
      ))}
    </div>
  );
}

function ToastCard({ toast }: { toast: Toast }) {
  const { id, title, status } = toast;
  const { t } = useLanguage();
  const [isHeld, setIsHeld] = useState(false);
  const isPageHidden = useDocumentVisibility() === 'hidden';
  /** The toast that is fading out. If the same message comes again, `toast` is a new object and stops fading. */
  const [leaving, setLeaving] = useState<Toast>();
  const isLeaving = leaving === toast;
  const [first] = useState(toast);
  // The role 'alert' makes screen readers read a new error at once. On a Mac, they read nothing outside of an open
  // dialog, so the effect below announces the errors of a dialog inside it. When the dialog closes, the toast gets no
  // role, because the error would be read a second time.
  const [isAlert] = useState(() => status === 'error' && !isDialogSlotTaken());

  // Also announces an error that comes again, because the card doesn't change then.
  useEffect(() => {
    if (!isAlert || toast !== first) announce(toast.title, toast.status === 'error' ? 'assertive' : 'polite');
  }, [toast, first, isAlert]);

  // A toast doesn't close while the pointer is on it, because the user is still reading, or while the user looks at
  // another browser tab.
  useEffect(() => {
    if (isHeld || isPageHidden) return;
    const timer = setTimeout(() => setLeaving(toast), toast.duration);
    return () => clearTimeout(timer);
  }, [toast, isHeld, isPageHidden]);

  useEffect(() => {
    if (!isLeaving) return;
    const timer = setTimeout(() => closeToast(id), FADE_MS);
    return () => clearTimeout(timer);
  }, [isLeaving, id]);

  return (
    <div
      role={isAlert ? 'alert' : undefined}
      className={styles.toast}
      data-status={status}
      data-leaving={isLeaving || undefined}
      onPointerEnter={() => setIsHeld(true)}
      onPointerLeave={() => setIsHeld(false)}
    >
      <span className={styles.mark}>
        {status === 'success' && <CheckmarkIcon size="16px" color="currentColor" />}
        {status === 'error' && <ExclamationIcon size="16px" color="currentColor" />}
        {status === 'attention' && <InfoIcon size="24px" color="currentColor" />}
      </span>
      <span className={styles.title}>{title}</span>
      <IconButton size={24} label={t('common:close')} onClick={() => setLeaving(toast)}>
        <CloseIcon size="16px" color="currentColor" />
      </IconButton>
    </div>
  );
}

import { useWindowEvent } from '@mantine/hooks';
import { useEffect } from 'react';
import { createPortal } from 'react-dom';
import { useCloseOnBack } from '~/foundation/shell/dialogHistory';
import { useLanguage } from '~/foundation/shell/language';
import { reserveDialogSlot } from '../controls/openDialogs';
import toastStyles from '../toasts/ToastHost.module.css';
import styles from './DialogLoadingNotice.module.css';

/**
 * Tells the user that the dialog they have opened is still loading. The notice doesn't block the page. If the user
 * types, clicks, goes back or presses Escape, the dialog is cancelled, so that it doesn't interrupt them later.
 */
export function DialogLoadingNotice({ onGiveUp = () => {} }: { onGiveUp?: () => void }) {
  const { t } = useLanguage();
  // Keeps other dialogs from opening by themselves while this one is loading.
  useEffect(() => reserveDialogSlot(), []);
  useCloseOnBack(true, onGiveUp);
  useWindowEvent('keydown', ({ key }) => key === 'Escape' && onGiveUp(), true);
  // The second click of a double click belongs to the click that has opened the dialog.
  useWindowEvent('click', ({ detail }) => detail < 2 && onGiveUp(), true);
  // Not in the capture phase, because the text field must handle the event first. If `onGiveUp` made React render the
  // field before that, the typed character would be lost.
  useWindowEvent('input', onGiveUp);

  // While a dialog is open, kit.css pauses the animations of the page, except in children of the body that have
  // `data-place`. So the notice is such a child.
  return createPortal(
    <div className={styles.sign} data-awaits-dialog data-place="top" data-status="loading" role="status">
      <span className={toastStyles.mark} />
      <span className={toastStyles.title}>{t('common:loading')}</span>
    </div>,
    document.body,
  );
}

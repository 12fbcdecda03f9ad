import { useWindowEvent } from '@mantine/hooks';
import { useEffect } from 'react';
import { createPortal } from 'react-dom';
import { useCloseOnBack } from '~/foundation/shell/dialogHistory';
import { useLanguage } from '~/foundation/shell/language';
import { reserveDialogSlot } from '../controls/openDialogs';
import toastStyles from '../toasts/ToastHost.module.css';
import styles from './OnItsWay.module.css';

/**
 * For as long as the user waits for a dialog that he has opened. It bars nothing, and whoever goes on with something else
 * waits no longer: nothing opens in the middle of that.
 */
export function DialogLoadingNotice({ onGiveUp = () => {} }: { onGiveUp?: () => void }) {
  const { t } = useLanguage();
  // Nothing else opens meanwhile.
  useEffect(() => reserveDialogSlot(), []);
  useCloseOnBack(true, onGiveUp);
  useWindowEvent('keydown', ({ key }) => key === 'Escape' && onGiveUp(), true);
  useWindowEvent('click', onGiveUp, true);
  // Only after its field has read the letter: drawn anew before that, it would lose it.
  useWindowEvent('input', onGiveUp);

  // Behind a dialog that is open already, nobody would see it move.
  return createPortal(
    <div className={styles.sign} data-awaits-dialog data-place="top" data-status="loading" role="status">
      <span className={toastStyles.mark} />
      <span className={toastStyles.title}>{t('common:loading')}</span>
    </div>,
    document.body,
  );
}

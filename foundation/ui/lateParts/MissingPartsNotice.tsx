/*
 * Shows one error notice for all the parts in `missingPartsStore`, and nothing while that list is
 * empty. Repeating and closing both go through `settleMissingParts`, which empties the list before
 * it calls the parts, so a part that fails again can add itself anew.
 */
import { useLanguage } from '~/foundation/shell/language';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '../icons/CloseIcon';
import { ExclamationIcon } from '../icons/ExclamationIcon';
import styles from '../toasts/ToastHost.module.css';
import { missingPartsStore, settleMissingParts, useBackOnline } from './missingParts';
import { RetryOffer } from './RetryOffer';

const repeatAll = () => settleMissingParts(({ repeat }) => repeat());
const giveUp = () => settleMissingParts((part) => part.giveUp?.());

/** Stays until it is answered, or the network is back. */
export function MissingPartsNotice() {
  const { t } = useLanguage();
  const parts = missingPartsStore();
  useBackOnline(repeatAll);
  if (parts.length === 0) return null;
  // A single part that is gone turns the whole offer into a reload, because repeating can't bring
  // that part back.
  const gone = parts.find(({ isGone }) => isGone);
  return (
    <div className={styles.column} data-place="top">
      <div role="alert" className={styles.toast} data-status="error">
        <span className={styles.mark}>
          <ExclamationIcon size="16px" color="currentColor" />
        </span>
        <div className={styles.title}>
          <RetryOffer isGone={Boolean(gone)} address={gone?.address} onRepeat={repeatAll} />
        </div>
        <IconButton size={24} label={t('common:close')} onClick={giveUp}>
          <CloseIcon size="16px" color="currentColor" />
        </IconButton>
      </div>
    </div>
  );
}

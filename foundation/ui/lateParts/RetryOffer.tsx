import { useLanguage } from '~/foundation/shell/language';
import styles from './MissingOffer.module.css';

interface RetryOfferProps {
  isGone: boolean;
  /** The page to load when it is gone, if not the present one. */
  address?: string;
  onRepeat: () => void;
}

const openOrReloadPage = (address?: string) => (address ? window.location.assign(address) : window.location.reload());

/** Says that part of the page hasn't come, and what brings it. The page loads anew only when the user says so. */
export function RetryOffer({ isGone, address, onRepeat }: RetryOfferProps) {
  const { t } = useLanguage();
  return (
    <div className={styles.offer}>
      <span>{t(isGone ? 'common:update_available_title' : 'common:unknown_error_repeat')}</span>
      <button
        type="button"
        data-test-id={isGone ? 'reload_page' : 'repeat_loading'}
        onClick={isGone ? () => openOrReloadPage(address) : onRepeat}
      >
        {t(isGone ? 'common:reload' : 'common:repeat')}
      </button>
    </div>
  );
}

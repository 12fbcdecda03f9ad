import { useLanguage } from '~/foundation/shell/language';
import styles from './MissingOffer.module.css';

interface RetryOfferProps {
  isGone: boolean;
  /** The page to open if `isGone` is true. Without an address, the current page reloads. */
  address?: string;
  onRepeat: () => void;
}

const openOrReloadPage = (address?: string) => (address ? window.location.assign(address) : window.location.reload());

/**
 * Says that code of the page hasn't loaded, and offers a retry. If a new version has replaced the code (`isGone`), only
 * a reload of the page helps. The page never reloads without the user's consent.
 */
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

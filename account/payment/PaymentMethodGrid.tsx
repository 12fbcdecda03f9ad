import type { ReactNode } from 'react';
import type { PaymentCard } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { useLanguage } from '~/foundation/shell/language';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import styles from './PaymentMethodGrid.module.css';
import { usePayment } from './paymentOutcome';
import { SbpLogo } from './SbpLogo';
import { useWasPriceSeen } from './useWasPriceSeen';

interface PaymentMethodGridProps {
  cards: PaymentCard[];
  onCardClick: (card: PaymentCard) => void;
  /** The goods and their price. Each button shows them, except the one for an invoice. */
  goodsText?: ReactNode;
  /**
   * The id of a notice that the user should read before they pay. Screen readers read it with each button, except the
   * one for an invoice.
   */
  noticeId?: string;
  /** True while a new price is loading. */
  isPriceLoading?: boolean;
  /** Missing if the user can't pay by invoice. */
  onShowInvoiceStep?: () => void;
}

/** Shows a button for each way to pay, such as a saved card or a new one. */
export function PaymentMethodGrid({
  cards,
  onCardClick,
  goodsText,
  noticeId,
  isPriceLoading = false,
  onShowInvoiceStep,
}: PaymentMethodGridProps) {
  const { t } = useLanguage();
  const payment = usePayment();
  const isBusy = isPriceLoading || payment !== null;
  const wasPriceSeen = useWasPriceSeen(isPriceLoading);
  const hasSavedSbp = cards.some(({ payload }) => payload.startsWith('sbp'));

  return (
    <div className={styles.grid} data-odd={cards.length % 2 === 1 || undefined} inert={!wasPriceSeen}>
      {cards.map((card) => (
        <PrimaryButton
          key={card.payload}
          loading={payment?.payload === card.payload}
          isDisabled={isBusy}
          data-once
          dataTestId={`payment_method_${card.payload}`}
          aria-describedby={noticeId}
          onClick={() => onCardClick(card)}
        >
          <span>
            {card.payload === 'new_sbp' ? (
              <>
                {t(hasSavedSbp ? 'common:pay_sbp_new' : 'common:pay_sbp')}
                <SbpLogo />
              </>
            ) : (
              card.text
            )}
            {goodsText && <small>{goodsText}</small>}
          </span>
        </PrimaryButton>
      ))}
      {onShowInvoiceStep && !appConfig.IS_INTERNATIONAL && appConfig.SUPPORT_EMAIL && (
        <PrimaryButton className={styles.corporate} isDisabled={isBusy} onClick={onShowInvoiceStep}>
          <span>
            <b>{t('common:pay_corporate')}</b>
            <small>{t('common:pay_corporate_subtitle_button')}</small>
          </span>
        </PrimaryButton>
      )}
      {payment && <output className={styles.paying}>{t('common:payment_pending')}</output>}
    </div>
  );
}

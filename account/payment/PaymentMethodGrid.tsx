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
  /** What is bought with each of them, and for how much. */
  goodsText?: ReactNode;
  /** The id of what has to be known before. */
  noticeId?: string;
  /** The price is about to change. */
  isPriceLoading?: boolean;
  /** Given to those who may pay by invoice. */
  onAskInvoice?: () => void;
}

export function PaymentMethodGrid({
  cards,
  onCardClick,
  goodsText,
  noticeId,
  isPriceLoading = false,
  onAskInvoice,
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
          variant="filled"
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
      {onAskInvoice && !appConfig.IS_INTERNATIONAL && appConfig.SUPPORT_EMAIL && (
        <PrimaryButton variant="filled" className={styles.corporate} isDisabled={isBusy} onClick={onAskInvoice}>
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

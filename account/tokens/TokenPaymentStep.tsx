import { ensureUserRefetchOnReturn } from '~/account/payment/paymentWindow';
import { SbpLogo } from '~/account/payment/SbpLogo';
import { safeHref } from '~/foundation/format/safeHref';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import type { AssistantTokenPayment } from '~/plans/paymentApi';
import styles from './AssistantTokensModal.module.css';

interface TokenPaymentStepProps extends AssistantTokenPayment {
  text: string;
}

/** The payment pages open in tabs of their own, and only they learn how the payment ends. */
export function TokenPaymentStep({ text, paymentUrl, paymentUrlSbp }: TokenPaymentStepProps) {
  const { t } = useLanguage();
  const link = (address: string, action: string) => ({
    component: 'a' as const,
    href: safeHref(address),
    target: '_blank',
    rel: 'noopener',
    'data-once': true,
    onClick: () => {
      ensureUserRefetchOnReturn();
      trackGtagEvent(action, 'payment_flow', 'buy_tokens', 1);
    },
  });
  return (
    <>
      <p>{text}</p>
      <p>{t('common:after_payment_reload_page')}</p>
      <div className={styles.ways}>
        <AppButton variant="filled" {...link(paymentUrl, 'pay')}>
          {t('common:pay')}
        </AppButton>
        <AppButton variant="filled" {...link(paymentUrlSbp, 'pay_sbp')}>
          {t('common:pay_sbp')}
          <SbpLogo />
        </AppButton>
      </div>
    </>
  );
}

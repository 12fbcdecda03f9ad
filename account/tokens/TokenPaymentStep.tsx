/*
 * Shows what is being bought and offers two ways to pay for it, by links that differ only in their
 * address and in the action that is tracked. The purchase is already set up when this step
 * appears, so nothing is requested here. Its end is noticed elsewhere: `AssistantTokensModal`
 * watches the balance of the refetched user.
 */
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

/** Links to the two payment pages. Each opens in a new browser tab, and doesn't report to us how the payment ends. */
export function TokenPaymentStep({ text, paymentUrl, paymentUrlSbp }: TokenPaymentStepProps) {
  const { t } = useLanguage();
  // Builds the props that both links share. The address comes from the service, so it passes
  // through `safeHref` first.
  const link = (address: string, action: string) => ({
    component: 'a' as const,
    href: safeHref(address),
    target: '_blank',
    rel: 'noopener',
    'data-once': true,
    onClick: () => {
      // Arranged at the click, before the user is away on the payment page. Without a refetch on
      // return, the dialog wouldn't see the higher balance and would stay open.
      ensureUserRefetchOnReturn();
      trackGtagEvent(action, 'payment_flow', 'buy_tokens', 1);
    },
  });
  return (
    <>
      <p>{text}</p>
      <p>{t('common:after_payment_reload_page')}</p>
      <div className={styles.ways}>
        <AppButton {...link(paymentUrl, 'pay')}>{t('common:pay')}</AppButton>
        <AppButton {...link(paymentUrlSbp, 'pay_sbp')}>
          {t('common:pay_sbp')}
          <SbpLogo />
        </AppButton>
      </div>
    </>
  );
}

// Tokens are what the user's Telegram assistants are paid with.
import { useEffect, useEffectEvent, useState } from 'react';
import { FocusedStep } from '~/account/payment/FocusedStep';
import { receiptEmailOf } from '~/account/payment/receiptEmail';
import { getUser } from '~/foundation/api/userApi';
import { HttpError } from '~/foundation/http/httpError';
import { useApiRequest } from '~/foundation/http/useApiRequest';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import type { OpenStateProps } from '~/foundation/shell/DialogHost';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { toastFailure, toasts } from '~/foundation/ui/toasts/toasts';
import { type AssistantTokenPayment, initAssistantTokens } from '~/plans/paymentApi';
import { formatPlanNames } from '~/plans/plans';
import { planOrder } from '~/plans/planTables';
import { useOpenPriceList } from '~/plans/useOpenPriceList';
import styles from './AssistantTokensModal.module.css';
import { TokenAmountStep } from './TokenAmountStep';
import { TokenPaymentStep } from './TokenPaymentStep';

const TITLES = {
  amount: 'common:add_tokens',
  plan: 'common:subscribe_title',
  payment: 'common:payment_method',
} as const;

interface Purchase extends AssistantTokenPayment {
  /** What is bought, in words. */
  text: string;
  /** What the user had before. */
  balance: number;
}

/** What the account holds is asked for, too: another window may have bought some since this one has looked. */
async function initPurchase(order: Parameters<typeof initAssistantTokens>[0]) {
  const [payment, { assistantToken }] = await Promise.all([initAssistantTokens(order), getUser()]);
  return { ...payment, balance: assistantToken ?? 0 };
}

export default function AssistantTokensModal({ isOpen, onClose }: OpenStateProps) {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const { mutate: initPayment, isLoading } = useApiRequest(initPurchase);
  const [purchase, setPurchase] = useState<Purchase>();
  // Assistants need a plan. Whoever gets one goes on to the payment.
  const step = !purchase ? 'amount' : user?.subscription ? 'payment' : 'plan';

  async function addTokens(amount: number, tokens: string) {
    trackGtagEvent('choose', 'payment_flow', 'buy_tokens', 1);
    const answer = await initPayment({
      email: receiptEmailOf(user),
      amount,
      paymentType: 'TINKOFF_BANK_CARD',
    });
    if (answer instanceof HttpError) {
      toastFailure(answer, 'common:error_payment_repeat');
      return;
    }
    const price = amount.toLocaleString('ru-RU');
    const text = t('common:purchasing_value_and_tokens_sum', { value_token: tokens, price });
    setPurchase({ ...answer, text });
  }

  // Only the payment page learns how the payment ends; the account shows it when the user is back.
  const isPaid = purchase !== undefined && (user?.assistantToken ?? 0) > purchase.balance;
  const end = useEffectEvent(() => {
    toasts.successToast(t('common:payment_successful'));
    onClose();
  });
  useEffect(() => {
    if (isPaid) end();
  }, [isPaid]);

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="xl"
      title={t(TITLES[step])}
      body={
        <FocusedStep name={step}>
          <div className={styles.step}>
            {step === 'amount' && (
              <TokenAmountStep
                coefficient={user?.assistantTokenCoefficient}
                isLoading={isLoading}
                onSubmit={addTokens}
              />
            )}
            {step === 'plan' && <PlanNeededStep />}
            {step === 'payment' && purchase && <TokenPaymentStep {...purchase} />}
          </div>
        </FocusedStep>
      }
    />
  );
}

function PlanNeededStep() {
  const { t } = useLanguage();
  const { isOpening, open } = useOpenPriceList();
  return (
    <>
      <p>{t('common:add_tokens_warning', { subscriptions: formatPlanNames(planOrder, true) })}</p>
      <AppButton variant="filled" size="sm" loading={isOpening} onClick={() => open()}>
        {t('common:bump_subscription')}
      </AppButton>
    </>
  );
}

// The dialog that sells tokens. The user pays their Telegram assistants with tokens.
import { useEffect, useEffectEvent, useState } from 'react';
import { FocusedStep } from '~/account/payment/FocusedStep';
import { receiptEmailOf } from '~/account/payment/receiptEmail';
import { HttpError } from '~/foundation/http/httpError';
import { useApiRequest } from '~/foundation/http/useApiRequest';
import { trackGtagEvent } from '~/foundation/shell/analytics/analytics';
import type { OpenStateProps } from '~/foundation/shell/DialogHost';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser, userStore, useUserContext } from '~/foundation/shell/user';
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
  /** The number of tokens and their price in words, as the user reads them. */
  text: string;
  /** The number of tokens that the user had before the purchase. */
  balance: number;
}

/**
 * Starts a purchase. Also loads the current balance, because the user may have bought tokens in another browser tab.
 * Resolves with undefined if the balance can't be loaded.
 */
async function initPurchase(order: Parameters<typeof initAssistantTokens>[0]) {
  const [payment, account] = await Promise.all([initAssistantTokens(order), refetchUser()]);
  return account && { ...payment, balance: account.assistantToken ?? 0 };
}

/** The dialog that sells tokens for Telegram assistants. */
export default function AssistantTokensModal({ isOpen, onClose }: OpenStateProps) {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const { mutate: initPayment, isLoading } = useApiRequest(initPurchase);
  const [purchase, setPurchase] = useState<Purchase>();
  // Assistants need a plan. The payment step appears as soon as the user has a plan.
  const step = !purchase ? 'amount' : user?.subscription ? 'payment' : 'plan';

  async function addTokens(amount: number, tokens: string) {
    trackGtagEvent('choose', 'payment_flow', 'buy_tokens', 1);
    const answer = await initPayment({
      email: receiptEmailOf(user),
      amount,
      paymentType: 'TINKOFF_BANK_CARD',
    });
    if (!answer || answer instanceof HttpError) {
      toastFailure(answer, 'common:error_payment_repeat');
      return;
    }
    const price = amount.toLocaleString('ru-RU');
    const text = t('common:purchasing_value_and_tokens_sum', { value_token: tokens, price });
    setPurchase({ ...answer, text });
  }

  const end = useEffectEvent(() => {
    toasts.successToast(t('common:payment_successful'));
    onClose();
  });
  // We don't learn directly how the payment ends. The account is refetched when the user returns from the payment page.
  // Assistants use tokens meanwhile, so each loaded balance is compared with the one before it.
  useEffect(() => {
    if (!purchase) return;
    let { balance } = purchase;
    const stopWatching = userStore.subscribe(({ user }, { user: shown }) => {
      if (!user || user === shown) return;
      const { assistantToken = 0 } = user;
      if (assistantToken > balance) {
        // The closed dialog stays mounted, and must not report later purchases.
        stopWatching();
        end();
      }
      balance = assistantToken;
    });
    return stopWatching;
  }, [purchase]);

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
      <AppButton size="sm" loading={isOpening} onClick={() => open()}>
        {t('common:bump_subscription')}
      </AppButton>
    </>
  );
}

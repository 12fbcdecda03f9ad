// Packages of requests, which stay with the account when its plan ends.
import { useEffect, useState } from 'react';
import { CorporatePaymentStep } from '~/account/payment/CorporatePaymentStep';
import { PaymentMethodGrid } from '~/account/payment/PaymentMethodGrid';
import { needsPaymentWindow, openBlankWindow, settlePayment } from '~/account/payment/paymentWindow';
import { StepBackButton } from '~/account/payment/StepBackButton';
import { WaitingBody } from '~/account/payment/WaitingBody';
import type { PaymentCard } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { HttpError } from '~/foundation/http/httpError';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser, useUserContext } from '~/foundation/shell/user';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { RocketIcon } from '~/foundation/ui/icons/RocketIcon';
import type { OpenedDialog } from '~/foundation/ui/LazyDialog';
import { toastFailure, toasts } from '~/foundation/ui/toasts';
import { useExtraRequestsInit, useExtraRequestsOffer } from '~/plans/paymentApi';
import { isBusinessOwner } from '~/plans/plans';
import styles from './BuyRequestsModal.module.css';
import { RequestPackages } from './RequestPackages';

/** Which package is chosen before the user has chosen. */
const PRESELECTED = 3;

export function BuyRequestsModal({ isOpen, onClose }: OpenedDialog) {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const { mutate: loadOffer, data: offer } = useExtraRequestsOffer();
  const { mutate: initPayment } = useExtraRequestsInit();
  // The price is what the service knows a package by.
  const [chosenPrice, setChosenPrice] = useState<number>();
  const [paidIndex, setPaidIndex] = useState<number | null>(null);
  const [isInvoice, setIsInvoice] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening.
  useEffect(() => {
    loadOffer().then((answer) => {
      if (!(answer instanceof HttpError)) return setChosenPrice(answer.extraRequests[PRESELECTED]?.price);
      toastFailure(answer, 'common:error_payment_repeat');
      onClose();
    });
  }, []);

  async function pay(card: PaymentCard, index: number) {
    if (chosenPrice === undefined) return;
    setPaidIndex(index);
    const blank = needsPaymentWindow(card) ? openBlankWindow() : null;
    const answer = await initPayment({
      email: user?.email ?? appConfig.SUPPORT_EMAIL,
      price: chosenPrice,
      payload: card.payload,
    });
    refetchUser();
    onClose();
    if (settlePayment(answer, blank, 'common:error_payment_repeat')) {
      toasts.successToast(t('common:payment_successful'));
    }
  }

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="2xl"
      title={
        <span className={styles.title}>
          <RocketIcon size="26px" color="var(--success500)" />
          {t('common:choose_packages')}
        </span>
      }
      footerText={isInvoice && <StepBackButton onSubmit={() => setIsInvoice(false)} />}
      body={
        isInvoice ? (
          <CorporatePaymentStep />
        ) : offer ? (
          <>
            <p className={styles.description}>{t('common:buy_requests_modal_description')}</p>
            <RequestPackages packages={offer.extraRequests} chosenPrice={chosenPrice} onChoose={setChosenPrice} />
            <div className={styles.pay}>
              <PaymentMethodGrid
                cards={offer.cards}
                onCardClick={pay}
                loadingIndex={paidIndex}
                onAskInvoice={isBusinessOwner(user) ? () => setIsInvoice(true) : undefined}
              />
            </div>
          </>
        ) : (
          <WaitingBody />
        )
      }
    />
  );
}

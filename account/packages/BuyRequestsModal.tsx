// The dialog that sells packages of requests to AI models. Users keep the bought requests when their plan ends.
import { useEffect, useState } from 'react';
import { CorporatePaymentStep } from '~/account/payment/CorporatePaymentStep';
import { DialogBodySpinner } from '~/account/payment/DialogBodySpinner';
import { FocusedStep } from '~/account/payment/FocusedStep';
import { PaymentMethodGrid } from '~/account/payment/PaymentMethodGrid';
import { usePayment } from '~/account/payment/paymentOutcome';
import { pay } from '~/account/payment/payments';
import { receiptEmailOf } from '~/account/payment/receiptEmail';
import { StepBackButton } from '~/account/payment/StepBackButton';
import { withPaymentNotice } from '~/account/payment/withPaymentNotice';
import type { PaymentCard } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { HttpError } from '~/foundation/http/httpError';
import type { OpenStateProps } from '~/foundation/shell/DialogHost';
import type { DialogPropsByName } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser, useUserContext } from '~/foundation/shell/user';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { RocketIcon } from '~/foundation/ui/icons/RocketIcon';
import { toastFailure } from '~/foundation/ui/toasts/toasts';
import { initExtraRequests, useExtraRequestsOffer } from '~/plans/paymentApi';
import { isBusinessOwner } from '~/plans/plans';
import styles from './BuyRequestsModal.module.css';
import { RequestPackages } from './RequestPackages';

/** The package that is selected at first. */
const PRESELECTED_INDEX = 3;

/**
 * `RequestsOffer` is declared further down. This works because function declarations are hoisted;
 * a `const` with an arrow function would throw here when the module loads.
 */
export default withPaymentNotice('extraRequests', RequestsOffer);

/**
 * Shows the packages and, below them, the ways to pay. The offer comes from the caller or is
 * loaded when the dialog opens. The chosen price leads to the package, the package to the text
 * about the goods, and `payWith` hands both to `pay`. Business owners can switch to a second step
 * for paying by invoice.
 */
function RequestsOffer({ isOpen, onClose, offer: givenOffer }: OpenStateProps & DialogPropsByName['extraRequests']) {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const { mutate: loadOffer, data: loadedOffer } = useExtraRequestsOffer();
  // An offer from the caller takes precedence, and then none is loaded.
  const offer = givenOffer ?? loadedOffer;
  // Packages have no id. The service identifies them by their price.
  const [pressedPrice, setPressedPrice] = useState<number>();
  // The selection is computed, not stored, so it appears as soon as the offer arrives. Index 3 is
  // the fourth package. If there are fewer than four, nothing is selected until the user presses
  // one.
  const chosenPrice = pressedPrice ?? offer?.extraRequests[PRESELECTED_INDEX]?.price;
  const [isInvoice, setIsInvoice] = useState(false);
  // Locks the packages while a payment exists, so the selection can't move away from the one being
  // paid for.
  const isPaying = usePayment() !== null;

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once each time the dialog opens.
  useEffect(() => {
    // Loads the newest account, because a payment is verified by comparing the account before and after it.
    refetchUser();
    // The packages are missing if the dialog opened to tell of an unverified payment, and that payment has just ended.
    if (givenOffer) return;
    // A loaded offer reaches the component through `loadedOffer`, so only the error is handled
    // here. Without an offer there is nothing to choose, so the dialog closes and a toast gives
    // the reason.
    loadOffer().then((answer) => {
      if (!(answer instanceof HttpError)) return;
      toastFailure(answer, 'common:error_payment_repeat');
      onClose();
    });
  }, []);

  // Serves both as the notice's id and as the condition for showing it. Users with a subscription
  // get `undefined`, so the notice is missing and the payment methods don't refer to it.
  const planNotice = user?.subscription ? undefined : 'plan-notice';
  // Undefined while the offer is loading, or if no package has the chosen price. `goodsText` is
  // then undefined too.
  const chosen = offer?.extraRequests.find(({ price }) => price === chosenPrice);
  // Numbers are grouped in the Russian way in every language, so 1500 becomes "1 500" with a
  // no-break space. The currency depends on the app's configuration, not on the user's language.
  const goodsText =
    chosen &&
    t('common:requests_per_unit', {
      count: chosen.requestsCount.toLocaleString('ru-RU'),
      value: chosen.price.toLocaleString('ru-RU'),
      currencySymbol: appConfig.IS_INTERNATIONAL ? '€' : '₽',
    });

  function payWith(card: PaymentCard) {
    // Without a chosen package, a click on a payment method does nothing. The check also narrows
    // both types for the code below.
    if (!chosen || !goodsText) return;
    // `goods` and `dialog` say what is being paid for and which dialog it belongs to. The name
    // must be the one given to `withPaymentNotice` above.
    pay({
      goods: { kind: 'requests', price: chosen.price },
      text: goodsText,
      dialog: 'extraRequests',
      card,
      // A function, so the request isn't sent until `pay` calls it. It keeps the package and the
      // card from the moment of the click, even if the component renders again in the meantime.
      send: () =>
        initExtraRequests({
          email: receiptEmailOf(user),
          price: chosen.price,
          payload: card.payload,
        }),
      failureText: 'common:error_payment_repeat',
    });
  }

  // The footer and the body both depend on `isInvoice`, so they switch together. While the offer
  // is loading, the body shows a spinner and the footer stays empty, so nobody can pay before the
  // packages are visible. The handler for the invoice step is passed to business owners only.
  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      size="2xl"
      titleSize={20}
      title={
        <span className={styles.title}>
          <RocketIcon size="26px" color="var(--success500)" />
          {t('common:choose_packages')}
        </span>
      }
      footerText={
        isInvoice ? (
          <StepBackButton onSubmit={() => setIsInvoice(false)} />
        ) : (
          offer && (
            <div className={styles.pay}>
              {planNotice && (
                <p id={planNotice} className={styles.notice}>
                  {t('profile:info_buy_purchased_requests')}
                </p>
              )}
              <PaymentMethodGrid
                cards={offer.cards}
                onCardClick={payWith}
                goodsText={goodsText}
                noticeId={planNotice}
                onShowInvoiceStep={isBusinessOwner(user) ? () => setIsInvoice(true) : undefined}
              />
            </div>
          )
        )
      }
      body={
        <FocusedStep name={isInvoice ? 'invoice' : 'offer'}>
          {isInvoice ? (
            <CorporatePaymentStep />
          ) : offer ? (
            <>
              <p className={styles.description}>{t('common:buy_requests_modal_description')}</p>
              <RequestPackages
                packages={offer.extraRequests}
                chosenPrice={chosenPrice}
                isDisabled={isPaying}
                onChoose={setPressedPrice}
              />
            </>
          ) : (
            <DialogBodySpinner />
          )}
        </FocusedStep>
      }
    />
  );
}

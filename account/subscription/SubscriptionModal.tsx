// The dialog in which a user buys a plan for themselves or as a gift.
import { type ReactNode, useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { CorporatePaymentStep } from '~/account/payment/CorporatePaymentStep';
import { DialogBodySpinner } from '~/account/payment/DialogBodySpinner';
import { FocusedStep } from '~/account/payment/FocusedStep';
import { usePayment } from '~/account/payment/paymentOutcome';
import { StepBackButton } from '~/account/payment/StepBackButton';
import { withPaymentNotice } from '~/account/payment/withPaymentNotice';
import type { PeriodKey, PlanKey, UserRecord } from '~/foundation/api/types';
import { storageKeys } from '~/foundation/config/storageKeys';
import { trackGtagEvent, useAnalytics } from '~/foundation/shell/analytics/analytics';
import { currentAppType } from '~/foundation/shell/appType';
import type { OpenStateProps } from '~/foundation/shell/DialogHost';
import type { DialogPropsByName } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser, useRefetchUserOnReturn, useUserContext } from '~/foundation/shell/user';
import { AppModal, type DialogSize } from '~/foundation/ui/controls/AppModal';
import { isPriceListDue, setFlagOnce } from '~/plans/notices';
import { useStatEvent } from '~/plans/paymentApi';
import { getPurchaseType, type SubscriptionType } from '~/plans/plans';
import { usePrice } from '~/plans/usePrice';
import { PaymentConfirmStep } from './PaymentConfirmStep';
import { PeriodStep } from './PeriodStep';
import { PlanTable } from './PlanTable';
import {
  defaultPeriodOf,
  isPeriodLocked,
  orderOf,
  type PurchaseStep,
  paidPeriodOf,
  purchaseStepNumbers,
} from './purchaseRules';
import { ReceiptEmailStep } from './ReceiptEmailStep';
import { usePurchase } from './usePurchase';

/**
 * As a `Record` over `PurchaseStep`, this fails to compile if a new step has no size.
 */
const SIZES: Record<PurchaseStep, DialogSize> = {
  plans: '6xl',
  period: 'md',
  receipt: 'xl',
  payment: '4xl',
  invoice: '4xl',
};

/** The period that the user has chosen in the plan table, and the page on which they did so. */
let lastChoice: { pathname: string; period?: PeriodKey } | undefined;

type SubscriptionModalProps = OpenStateProps & DialogPropsByName['subscription'];

/**
 * Nothing renders until there is a user. The inner component can therefore use `user` in its hooks
 * and initial state without checking for null.
 */
export default withPaymentNotice('subscription', (props: SubscriptionModalProps) => {
  const { user } = useUserContext();
  return user && <SubscriptionModalForUser {...props} user={user} />;
});

/**
 * Keeps the choices made in the plan table: gift or not, period and shown plan. `usePurchase`
 * supplies the current step, the plan and the bill. Choosing a plan or period passes an order to
 * `startPayment`, and the body then follows `step`.
 */
function SubscriptionModalForUser({
  isOpen,
  onClose,
  isGift: startsAsGift = false,
  choice,
  user,
}: SubscriptionModalProps & { user: UserRecord }) {
  const { t } = useLanguage();
  const { trackAnalytics } = useAnalytics();
  const { mutate: reportView } = useStatEvent();
  const { isLoading: isLoadingPrices } = usePrice();
  // The prop only sets the initial value. Afterwards `switchGift` changes it.
  const [isGift, setIsGift] = useState(startsAsGift);
  const { pathname } = useLocation();
  // If the user opens the dialog again on the same page, their period is still chosen.
  const [chosenPeriod, setChosenPeriod] = useState(lastChoice?.pathname === pathname ? lastChoice.period : undefined);
  // Held here and not in the table, so the shown tab is kept when the user goes on to another step
  // and comes back.
  const [shownPlan, setShownPlan] = useState<SubscriptionType>();
  /**
   * True while the bill is loading for a plan that was chosen before the dialog opened. No plan table is shown then.
   */
  const [isPreparing, setIsPreparing] = useState(Boolean(choice));
  const purchase = usePurchase(user);
  const { step, plan, bill, startPayment } = purchase;
  const isBusy = purchase.isLoading || isLoadingPrices;
  const isPaying = usePayment() !== null;
  const isLocked = isPeriodLocked(user, isGift);
  // A locked period ignores the user's choice: with `chosenPeriod` 'short' and `isLocked` true,
  // the left side is false and `defaultPeriodOf` decides. The same default applies while nothing
  // is chosen.
  const period = (!isLocked && chosenPeriod) || defaultPeriodOf(user);
  useRefetchUserOnReturn(isOpen);

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once each time the dialog opens.
  useEffect(() => {
    refetchUser();
    reportView();
    // A plan chosen beforehand skips the table. The spinner stays until `startPayment` resolves,
    // and then the step that `usePurchase` has reached is shown.
    if (choice) {
      const order = { ...choice, purchaseType: getPurchaseType(user, isGift), isGift };
      startPayment(order).then(() => setIsPreparing(false));
    }
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: sends one analytics event, with the dialog's first step.
  useEffect(() => {
    // Without `choice`, `isPreparing` starts as false and the event goes out at once. With it, the
    // first run sends nothing, and the second reports the step reached after preparing.
    if (!isPreparing) trackAnalytics(user.id, 'Open Subscription Modal', { isGift, step: purchaseStepNumbers[step] });
  }, [isPreparing]);

  useEffect(() => {
    if (step === 'plans' || step === 'invoice') return;
    trackGtagEvent('view_page', 'payment_flow', `subscription_list_${purchaseStepNumbers[step]}`, 1);
  }, [step]);

  /**
   * Closes the dialog, and stores that the user has seen the price list. Otherwise `HeaderNotices`, which may load
   * after that, would open this dialog again.
   */
  function close() {
    // The flag is stored only while the price list is due, so closing the dialog at other times
    // doesn't use it up.
    if (isPriceListDue(user, currentAppType())) setFlagOnce(storageKeys.IS_PRICE_LIST_OFFERED);
    onClose();
  }

  function choosePlan(chosen: PlanKey) {
    trackGtagEvent('click_activate_new_price', 'subscription', `tariff_${chosen}`, 1);
    trackAnalytics(user.id, 'Choose Subscription', { subscriptionType: chosen });
    // `orderOf` has three kinds of result: 'period' means that the period must be asked for first,
    // an order starts the payment, and a falsy value does nothing.
    const order = orderOf(user, isGift, chosen, period);
    if (order === 'period') purchase.showPeriodStep(chosen);
    else if (order) startPayment(order);
  }

  function choosePeriod(period?: PeriodKey) {
    // A module variable outlives the dialog, whereas the state below is lost when the dialog
    // unmounts. Both are set together so that they agree.
    lastChoice = { pathname, period };
    setChosenPeriod(period);
  }

  function switchGift(isForGift: boolean) {
    setIsGift(isForGift);
    // The period is reset along with the gift flag: 'short' for a gift, otherwise the result of
    // `paidPeriodOf`. If that is undefined, `period` above falls back to the default.
    choosePeriod(isForGift ? 'short' : paidPeriodOf(user));
  }

  // The entries are functions, so only the current step's element is created. Steps that need a
  // plan or a bill render nothing while it is missing.
  const views: Record<PurchaseStep, () => ReactNode> = {
    // Leaving out `onChoosePeriod` is what disables the period buttons. `busyPlan` is set only
    // while the purchase is loading, so loading prices block the table without a spinner on one
    // plan.
    plans: () => (
      <PlanTable
        user={user}
        isGift={isGift}
        onSwitchGift={switchGift}
        period={period}
        onChoosePeriod={isLocked ? undefined : choosePeriod}
        shownPlan={shownPlan}
        onShowPlan={setShownPlan}
        isBusy={isBusy}
        busyPlan={purchase.isLoading ? plan : undefined}
        onChoose={choosePlan}
      />
    ),
    // The `period` in the callback is the button just clicked and hides the outer one. It goes
    // straight into the order and isn't stored in `lastChoice`.
    period: () =>
      plan && (
        <PeriodStep
          plan={plan}
          isBusy={isBusy}
          onChoose={(period) => startPayment({ plan, period, purchaseType: getPurchaseType(user, isGift), isGift })}
        />
      ),
    receipt: () =>
      bill && <ReceiptEmailStep email={bill.email} isBusy={purchase.isLoading} onSubmit={purchase.continueWithEmail} />,
    // Takes `purchase.isLoading` instead of `isBusy`, because the bill carries its own price and
    // doesn't depend on the plan table's prices.
    payment: () =>
      bill && (
        <PaymentConfirmStep
          bill={bill}
          isPriceLoading={purchase.isLoading}
          typedCode={purchase.typedCode}
          onTypeCode={purchase.setTypedCode}
          applyCode={purchase.applyCode}
          onDiscount={purchase.addDiscount}
          onUnclearPrice={purchase.replaceBill}
          onShowInvoiceStep={purchase.showInvoiceStep}
        />
      ),
    invoice: () => <CorporatePaymentStep />,
  };

  const isFirstStep = step === 'plans';
  // While preparing, `isPreparing` overrides the step for the size and the body, but the footer
  // and the close button still follow `step`. The back button is also disabled during a payment.
  return (
    <AppModal
      isOpen={isOpen}
      onClose={close}
      returnFocusOnClose={false}
      size={isPreparing ? 'xl' : SIZES[step]}
      title={t(isGift ? 'common:subscription_as_a_gift' : 'common:subscribe_title')}
      body={
        <FocusedStep name={isPreparing ? 'preparing' : step} isBusy={isBusy}>
          {isPreparing ? <DialogBodySpinner /> : views[step]()}
        </FocusedStep>
      }
      showCloseButton={!isFirstStep}
      isLoading={purchase.isRequestingBill || isLoadingPrices}
      footerText={!isFirstStep && <StepBackButton isDisabled={isBusy || isPaying} onSubmit={purchase.goBack} />}
      isHideFooter={isFirstStep}
    />
  );
}

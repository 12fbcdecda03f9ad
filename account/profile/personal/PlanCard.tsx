/*
 * Renders the user's subscription as a card with two sides, the running plan and the one chosen
 * for the next period. `PlanCard` reads the user from the shared context, works out whether a
 * different plan is waiting, and picks `CurrentPlan` or `NextPlan` for the body. The same decision
 * controls whether `PlanButtons` receives a handler that keeps the running plan. The card's own
 * state records only which side the user asked for; the plan data comes from the context.
 */
import { useState } from 'react';
import { chooseNextPlan } from '~/account/cancellation/renewal';
import type { PlanKey, UserSubscription } from '~/foundation/api/types';
import { formatDateDmy } from '~/foundation/format/dates';
import { addDaysIso } from '~/foundation/format/days';
import { useApiRequest } from '~/foundation/http/useApiRequest';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { ChevronRightLineIcon } from '~/foundation/ui/icons/ChevronRightLineIcon';
import { Markup } from '~/foundation/ui/Markup';
import { getPlanDisplayName } from '~/plans/plans';
import { useOpenPriceList } from '~/plans/useOpenPriceList';
import { ArrowRightIcon } from '../../profileIcons';
import { subscriptionEndText } from '../../subscriptionEnd';
import { PlanButtons } from './PlanButtons';
import styles from './PlanCard.module.css';
import { RequestsLeft } from './RequestsLeft';

/**
 * Shows the user's current plan, with buttons that change it. If the user has chosen another plan for the next period,
 * another button switches the card between the current plan and the next one.
 */
export function PlanCard() {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const { mutate: choosePlan, isLoading: isChoosing } = useApiRequest(chooseNextPlan);
  const priceList = useOpenPriceList();
  const [isNextAsked, setIsNextAsked] = useState(false);
  // Stands after the hooks, because React needs the same hooks in the same order on each render.
  if (!user) return null;

  const { subscription } = user;
  const isMember = Boolean(subscription?.isDependentUser);
  const next = subscription?.nextSubscriptionType;
  // A next plan equal to the current one is a plain renewal, so it offers no second side. A member
  // of another user's business plan doesn't get one either.
  const changesPlan = Boolean(next) && next !== subscription?.type && !isMember;
  // `isNextAsked` alone isn't enough: once the user data no longer holds a different next plan,
  // the card must fall back to the current side even if the flag is still true.
  const isNextShown = changesPlan && isNextAsked;

  // The card turns back only after the answer, because the return button, which shows the loading
  // state, exists only while the next side is shown.
  const keepPlan = async (plan: PlanKey) => {
    await choosePlan(plan);
    setIsNextAsked(false);
  };

  return (
    <section className={styles.card}>
      <div className={styles.information}>
        <div className={styles.header}>
          {t(isNextShown ? 'profile:next_tariff_plan' : 'profile:tariff_plan')}
          {changesPlan && (
            <button
              type="button"
              className={styles.link}
              data-switch
              data-back={isNextShown || undefined}
              onClick={() => setIsNextAsked(!isNextShown)}
            >
              {t(isNextShown ? 'profile:my_tariff_plan' : 'profile:new_tariff_plan')}
              <ArrowRightIcon size="16px" />
            </button>
          )}
        </div>
        {subscription && isNextShown ? <NextPlan subscription={subscription} /> : <CurrentPlan />}
        {!isMember && (
          <button type="button" className={styles.link} disabled={priceList.isOpening} onClick={() => priceList.open()}>
            {t('profile:view_plans')}
            <ChevronRightLineIcon size="16px" color="currentColor" />
          </button>
        )}
      </div>
      <PlanButtons
        canChangePlan={!isMember}
        onReturn={subscription && isNextShown ? () => keepPlan(subscription.type) : undefined}
        isReturning={isChoosing}
      />
    </section>
  );
}

/**
 * The heading falls back from the display name to the raw plan key, and without either to the text
 * for the free plan. The end date needs a subscription, but the request count is also shown
 * without one.
 */
function CurrentPlan() {
  const { t } = useLanguage();
  const subscription = useUserContext().user?.subscription;
  return (
    <>
      <h2>{getPlanDisplayName(subscription?.type, true) || subscription?.type || t('profile:free_plan')}</h2>
      {subscription && (
        <p className={styles.row}>
          <span>
            <Markup of="profile:end_date_label" values={{ value: '' }} />
          </span>
          <b>{subscriptionEndText(subscription)}</b>
        </p>
      )}
      <RequestsLeft />
    </>
  );
}

/**
 * The next plan starts when the current one runs out: created on 1 March with 30 active days, it
 * starts on 31 March. If no start can be worked out, the date stays empty.
 */
function NextPlan({ subscription }: { subscription: UserSubscription }) {
  const { t } = useLanguage();
  const start = addDaysIso(subscription.createdAt, subscription.daysActive);
  return (
    <>
      <h2>{getPlanDisplayName(subscription.nextSubscriptionType, true) || subscription.nextSubscriptionType}</h2>
      <p className={styles.row}>
        <span>{t('profile:start_period')}</span>
        <b>{start && formatDateDmy(start)}</b>
      </p>
    </>
  );
}

// The tab that shows how many requests to AI models the user has left, and where they can buy more.
import { useState } from 'react';
import { useAppType } from '~/foundation/shell/appType';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { SparkleIcon } from '~/foundation/ui/icons/SparkleIcon';
import { Markup } from '~/foundation/ui/Markup';
import { priceStore } from '~/plans/priceStore';
import { offerExtraRequestsInTelegram } from '~/plans/telegramStarsOffer';
import { useOpenPriceList } from '~/plans/useOpenPriceList';
import { useOpenRequestPackages } from '~/plans/useOpenRequestPackages';
import styles from './RequestsTab.module.css';

/** The tab that shows how many requests to AI models the user has left, and sells more. */
export default function RequestsTab() {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const { appType, webApp } = useAppType();
  const isLoadingPrices = priceStore(({ isLoading }) => isLoading);
  const priceList = useOpenPriceList();
  const packages = useOpenRequestPackages();
  // The price list and the packages report their own `isOpening`. The offer in Telegram is a plain
  // promise, so its progress has to be kept here.
  const [isSendingOffer, setIsSendingOffer] = useState(false);
  // Has to stay below the hooks: React needs the same hooks in the same order on each render, also
  // when the user appears or disappears.
  if (!user) return null;

  const { subscription, extraRequestsCount, telegramId } = user;

  // Chooses one of three ways to buy. The check for Telegram comes first, so there the plan makes
  // no difference. A web app user without `telegramId` is treated like users elsewhere: with a
  // plan the request packages open, without one the price list.
  async function buy() {
    if (appType === 'webapp' && telegramId) {
      setIsSendingOffer(true);
      // The callback closes the web app and does nothing if there is no `webApp`. The button keeps
      // its loading state until the promise has resolved.
      await offerExtraRequestsInTelegram(() => webApp?.close());
      setIsSendingOffer(false);
    } else if (subscription) packages.open();
    else priceList.open();
  }

  // A missing count is shown as 0, and the fixed locale groups thousands with a space, so 12500
  // reads as 12 500. Without a plan, a text takes the place of the plan's count, but purchased
  // requests are still shown. The button shows that it is loading if any of four sources is busy.
  // It is disabled for a dependent user; without a plan that flag is undefined, so the button
  // stays enabled.
  return (
    <div className={styles.tab}>
      <section className={styles.info}>
        <h2>{t('common:menu_additional_requests_title')}</h2>
        <p>{t('common:menu_additional_requests_description_paragraph_1')}</p>
        <p>
          <Markup of="common:menu_additional_requests_description_paragraph_2" />
        </p>
      </section>
      <dl className={styles.balance}>
        <div>
          <SparkleIcon size="20px" color="var(--brand500)" />
          <dt>{t('profile:tariff_plan')}:</dt>
          {subscription ? (
            <dd>{(subscription.leftAnswersCount ?? 0).toLocaleString('ru-RU')}</dd>
          ) : (
            <dd className={styles.expired}>{t('profile:expired')}</dd>
          )}
        </div>
        <div>
          <SparkleIcon size="20px" color="var(--brand500)" />
          <dt>{t('profile:purchased_requests')}:</dt>
          <dd>{(extraRequestsCount ?? 0).toLocaleString('ru-RU')}</dd>
        </div>
      </dl>
      {!subscription && <p className={styles.notice}>{t('profile:info_buy_purchased_requests')}</p>}
      <div className={styles.buy}>
        <PrimaryButton
          loading={isLoadingPrices || priceList.isOpening || packages.isOpening || isSendingOffer}
          isDisabled={subscription?.isDependentUser}
          onClick={buy}
        >
          {t(subscription ? 'profile:buy_requests' : 'profile:buy_subscription')}
        </PrimaryButton>
      </div>
    </div>
  );
}

import { useState } from 'react';
import { appConfig } from '~/foundation/config/appConfig';
import { openDialog } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { BrandButton } from '~/foundation/ui/controls/buttonPresets';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { getPurchaseType, isBusinessPlan, isProPlan } from '~/plans/plans';
import { priceStore } from '~/plans/priceStore';
import { useOpenPriceList } from '~/plans/useOpenPriceList';
import styles from './PlanCard.module.css';

interface PlanButtonsProps {
  /** False for a member of another user's business plan. */
  canChangePlan: boolean;
  /**
   * Keeps the current plan for the next period, in place of the lower plan that the user has chosen. Only set while the
   * card shows the next plan.
   */
  onReturn?: () => void;
  isReturning: boolean;
}

/**
 * The buttons that change the user's plan, cancel a planned change to a lower plan, buy a plan as a gift, and redeem
 * the code of a gift.
 */
export function PlanButtons({ canChangePlan, onReturn, isReturning }: PlanButtonsProps) {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const isLoadingPrices = priceStore(({ isLoading }) => isLoading);
  const priceList = useOpenPriceList();
  /** The button that the user pressed last. It is busy while the prices load. */
  const [isGift, setIsGift] = useState(false);
  const isBusy = isLoadingPrices || priceList.isOpening;
  const isDomestic = !appConfig.IS_INTERNATIONAL;
  const canTakeGift = isDomestic && getPurchaseType(user) === 'NEW' && !isProPlan(user) && !isBusinessPlan(user);

  function openPriceList(isForGift: boolean) {
    setIsGift(isForGift);
    priceList.open({ isGift: isForGift });
  }

  return (
    <div className={styles.buttons} data-pair={canTakeGift || undefined}>
      {onReturn && (
        <BrandButton
          className={styles.return}
          w="100%"
          loading={isReturning}
          onClick={onReturn}
          dataTestId="profile_return_plan"
        >
          {t('profile:canceled')}
        </BrandButton>
      )}
      {canChangePlan && (!onReturn || canTakeGift) && (
        <PrimaryButton
          className={onReturn && styles.wideOnly}
          h={48}
          px={12}
          loading={isBusy && !isGift}
          onClick={() => openPriceList(false)}
          dataTestId="profile_change_plan"
        >
          {t('profile:change_plan')}
        </PrimaryButton>
      )}
      {isDomestic && (
        <PrimaryButton
          h={48}
          px={12}
          bg="var(--buttonPrimaryLight)"
          color="var(--textColorDefault)"
          loading={isBusy && isGift}
          onClick={() => openPriceList(true)}
          dataTestId="profile_give_plan"
        >
          {t('profile:give_plan')}
        </PrimaryButton>
      )}
      {canTakeGift && (
        <PrimaryButton
          className={styles.giftCode}
          h={47}
          fz={16}
          bg="transparent"
          color="var(--textColorDefault)"
          onClick={() => openDialog('giftCode')}
          dataTestId="profile_gift_code"
        >
          {t('profile:enter_promo_code_gift')}
        </PrimaryButton>
      )}
    </div>
  );
}

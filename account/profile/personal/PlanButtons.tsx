import { appConfig } from '~/foundation/config/appConfig';
import { openDialog } from '~/foundation/shell/dialogs';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { BrandButton } from '~/foundation/ui/controls/buttonPresets';
import { PrimaryButton } from '~/foundation/ui/controls/PrimaryButton';
import { getPurchaseType, isBusinessPlan, isProPlan } from '~/plans/plans';
import { useOpenPriceList } from '~/plans/useOpenPriceList';
import styles from './PlanCard.module.css';

interface PlanButtonsProps {
  isChangeShown: boolean;
  /** Keeps the current plan for the next period, in place of the lower plan that the user has chosen. */
  onReturn?: () => void;
  isReturning: boolean;
}

/**
 * The buttons that change the user's plan, cancel a planned change to a lower plan, buy a plan as a gift, and redeem
 * the code of a gift.
 */
export function PlanButtons({ isChangeShown, onReturn, isReturning }: PlanButtonsProps) {
  const { t } = useLanguage();
  const { user } = useUserContext();
  const own = useOpenPriceList();
  const gift = useOpenPriceList();
  const isDomestic = !appConfig.IS_INTERNATIONAL;
  const canTakeGift = getPurchaseType(user) === 'NEW' && !isProPlan(user) && !isBusinessPlan(user);

  return (
    <div className={styles.buttons}>
      {onReturn && (
        <BrandButton w="100%" loading={isReturning} onClick={onReturn} dataTestId="profile_return_plan">
          {t('profile:canceled')}
        </BrandButton>
      )}
      {isChangeShown && (
        <PrimaryButton
          h={48}
          fz={16}
          loading={own.isOpening}
          onClick={() => own.open()}
          dataTestId="profile_change_plan"
        >
          {t('profile:change_plan')}
        </PrimaryButton>
      )}
      {isDomestic && (
        <PrimaryButton
          h={48}
          fz={16}
          bg="var(--buttonPrimaryLight)"
          color="var(--textColorDefault)"
          loading={gift.isOpening}
          onClick={() => gift.open({ isGift: true })}
          dataTestId="profile_give_plan"
        >
          {t('profile:give_plan')}
        </PrimaryButton>
      )}
      {isDomestic && canTakeGift && (
        <PrimaryButton
          className={styles.giftCode}
          h={48}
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

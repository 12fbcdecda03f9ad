// Parts that the wide and the narrow plan table share.
import { Loader } from '@mantine/core';
import { memo } from 'react';
import { linkColor } from '~/account/payment/linkColor';
import { appConfig } from '~/foundation/config/appConfig';
import { useAppType } from '~/foundation/shell/appType';
import { useLanguage } from '~/foundation/shell/language';
import { TouchTooltip } from '~/foundation/ui/controls/TouchTooltip';
import { ModelIcon } from '~/models/ModelIcon';
import { IntelligenceStars } from '~/models/picker/IntelligenceStars';
import { planTable } from '~/plans/planTables';
import { useOpenRequestPackages } from '~/plans/useOpenRequestPackages';
import styles from './PlanParts.module.css';
import type { PlanTableProps } from './types';
import type { PlanColumn, PlanFeatureRow, PlanFeatureSection } from './usePlanTable';

/**
 * Shows a plan's price for a month, and the full price crossed out if there is a discount. Screen readers don't say that
 * it is crossed out, so they read only the price that counts.
 */
export function PlanPrice({ price }: Pick<PlanColumn, 'price'>) {
  const { t } = useLanguage();
  if (!price) return null;
  return (
    <span className={styles.price}>
      <b>{price.current}</b>
      {price.full && <s aria-hidden>{price.full}</s>}
      <span>{t('common:price_per_mouth')}</span>
    </span>
  );
}

/**
 * Offers gifts and packages of requests. Shows nothing on the international site. Shows nothing to members of a
 * business either, because its owner pays for their plan.
 */
export function OtherPurchases({
  user,
  isGift,
  onSwitchGift,
  isBusy,
}: Pick<PlanTableProps, 'user' | 'isGift' | 'onSwitchGift' | 'isBusy'>) {
  const { t } = useLanguage();
  if (appConfig.IS_INTERNATIONAL || user.subscription?.isDependentUser) return null;
  return (
    <div className={styles.others} style={{ color: linkColor }}>
      <button type="button" data-switch disabled={isBusy} onClick={() => onSwitchGift(!isGift)}>
        {t(isGift ? 'common:by_subscription_yourself' : 'common:by_subscription_gift')}
      </button>
      {!isGift && <RequestPackagesLink />}
    </div>
  );
}

function RequestPackagesLink() {
  const { t } = useLanguage();
  const { isOpening, open } = useOpenRequestPackages();
  return (
    <span className={styles.packages}>
      <button type="button" aria-busy={isOpening} onClick={open}>
        {t('common:buy_additional_requests')}
      </button>
      {isOpening && <Loader size={14} color="currentColor" />}
    </span>
  );
}

/**
 * Returns a function that returns the tooltip for a plan's button: why the plan can't be chosen, or in Telegram, on
 * which site the user can pay.
 */
export function useUnavailablePlanHint({
  user,
}: Pick<PlanTableProps, 'user'>): (plan: PlanColumn) => string | undefined {
  const { t } = useLanguage();
  const { appType } = useAppType();
  return ({ isDisabled }) => {
    if (appType === 'webapp') return `${t('common:can_pay')} ${new URL(appConfig.SITE_URL).host}`;
    if (!isDisabled || !user.subscription) return undefined;
    return t('common:tooltip_subscribe_button', { subscribe: t(planTable[user.subscription.type].label) });
  };
}

/** A link to the complete price list on our website. */
export function FullTariffsLink() {
  const { t } = useLanguage();
  return (
    <a
      className={styles.tariffs}
      style={{ color: linkColor }}
      href={`${appConfig.SITE_URL}/price`}
      target="_blank"
      rel="noopener"
    >
      {t('common:full_tariffs')}
    </a>
  );
}

/** The title of a section of the plan table. */
export const SectionTitle = ({ title, tooltip }: Pick<PlanFeatureSection, 'title' | 'tooltip'>) => (
  <span className={styles.title}>
    {title}
    {tooltip && (
      <TouchTooltip label={tooltip}>
        <button type="button" className={styles.info} aria-label={tooltip}>
          i
        </button>
      </TouchTooltip>
    )}
  </span>
);

/** The name of a row of the plan table, with its icon, link or tooltip. */
export const FeatureName = memo(function FeatureName({ name, icon, link, tooltip, model }: PlanFeatureRow) {
  const { t } = useLanguage();
  const rating = model?.kind === 'chat' ? 'common:intelligence' : 'common:quality';
  return (
    <span className={styles.name}>
      {icon && <img src={icon} alt="" width={16} height={16} />}
      {model && <ModelIcon model={model.id} size={16} />}
      {link ? (
        <a style={{ color: linkColor }} href={link} target="_blank" rel="noopener">
          {name}
        </a>
      ) : tooltip ? (
        <TouchTooltip label={tooltip}>
          <span className={styles.explained}>{name}</span>
        </TouchTooltip>
      ) : (
        name
      )}
      {model && <IntelligenceStars model={model.id} intelligence={model.intelligence} tooltip={t(rating)} />}
    </span>
  );
});

/** Shows what a plan includes: a text, or an icon for yes or no. */
export function FeatureValue({ value }: { value?: boolean | string }) {
  const { t } = useLanguage();
  if (typeof value !== 'boolean') return value;
  return (
    <span role="img" aria-label={t(value ? 'common:yes' : 'common:no')} className={value ? styles.yes : styles.no} />
  );
}

// The tab with the user's referral link. A friend who signs up through the link gets additional requests to AI models.
// The user gets some when the friend buys a plan.
import { Loader } from '@mantine/core';
import { type ReactNode, useEffect } from 'react';
import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from '~/foundation/ui/controls/AppButton';
import { CheckmarkIcon } from '~/foundation/ui/icons/CheckmarkIcon';
import { CopyIcon } from '~/foundation/ui/icons/CopyIcon';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import { Markup } from '~/foundation/ui/Markup';
import { useCopy } from '~/foundation/ui/useCopy';
import { useReferrerInfo } from '../../profileApi';
import { FriendsIcon, GemIcon } from '../../profileIcons';
import styles from './ReferralTab.module.css';

/**
 * A CSS variable rather than a fixed colour, so the browser resolves it where the text is shown.
 * Both texts about the bonus receive it as their `color` value.
 */
const TEXT_COLOR = 'var(--textColorDefault)';

/** The tab with the link through which the user invites friends. */
export default function ReferralTab() {
  const { t } = useLanguage();
  // `referral` is undefined until a response has arrived. The link, `isKnown` and both numbers at
  // the bottom derive from it, so they need no loading flag of their own.
  const { data: referral, isError, mutate: load } = useReferrerInfo();
  const isMobile = isMobileUserAgent();
  const link = referral?.referrerLink ?? '';
  const { isCopied, copy } = useCopy(() => link);

  // Loads again each time the tab is shown, until a response has arrived.
  const isKnown = Boolean(referral);
  // A failed load leaves `isKnown` false, so the failure alone doesn't run the effect again.
  // `load` must stay the same function between renders: otherwise each render without a response
  // would send another request.
  useEffect(() => {
    if (!isKnown) load();
  }, [isKnown, load]);
  // Takes the same condition as the effect above, so the flag turns false as soon as the referral
  // data is there.
  useBackOnline(load, !isKnown);

  // The figures +25% and 300 are fixed here and don't come from the response. An error replaces
  // only the link's field and its copy button, while the results stay. `link` decides both whether
  // the loader is shown and whether the button works. React would write `false` into a data
  // attribute as text, so `|| undefined` is needed to leave the attribute out. On mobile the
  // button has no visible text, and `aria-label` still names it.
  return (
    <div className={styles.tab}>
      <section className={styles.info}>
        <h2>{t('common:menu_referral_invite_title')}</h2>
        <ul>
          <li>
            <Markup of="common:menu_referral_you_get" values={{ percent: '+25%', color: TEXT_COLOR }} />
          </li>
          <li>
            <Markup of="common:menu_referral_friend_gets" values={{ value: '300', color: TEXT_COLOR }} />
          </li>
        </ul>
      </section>
      <section>
        <h3 className={styles.label}>{t('common:menu_referral_link')}</h3>
        {isError ? (
          <AppButton onClick={() => load()}>{t('common:reload')}</AppButton>
        ) : (
          <div className={styles.field}>
            <span className={styles.link}>{link || <Loader size="sm" />}</span>
            <button
              type="button"
              aria-label={t('common:menu_referral_copy')}
              data-icon-only={isMobile || undefined}
              data-copied={isCopied || undefined}
              disabled={!link}
              onClick={copy}
            >
              {isCopied ? (
                <CheckmarkIcon size="20px" color="currentColor" />
              ) : (
                <CopyIcon size="20px" color="currentColor" />
              )}
              {!isMobile && t('common:menu_referral_copy')}
            </button>
          </div>
        )}
      </section>
      <dl className={styles.results}>
        <Result icon={<GemIcon size="28px" color="var(--brand500)" />} label={t('common:menu_referral_bonus_requests')}>
          {referral?.totalBonus}
        </Result>
        <Result icon={<FriendsIcon size="28px" color="var(--brand500)" />} label={t('common:menu_referral_count')}>
          {referral?.referralsCount}
        </Result>
      </dl>
    </div>
  );
}

/**
 * The default replaces undefined but not null. Before the response, `referral?.totalBonus` is
 * undefined and the row shows 0; a loaded bonus of 50 shows 50. A loaded 0 therefore looks the
 * same as a number that hasn't arrived.
 */
const Result = ({ icon, label, children = 0 }: { icon: ReactNode; label: string; children?: number }) => (
  <div>
    {icon}
    <dt>{label}</dt>
    <dd>{children}</dd>
  </div>
);

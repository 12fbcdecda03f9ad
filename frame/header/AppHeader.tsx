import { UnstyledButton } from '@mantine/core';
import { type CSSProperties, type ReactNode, Suspense, useState } from 'react';
import { Link } from 'react-router';
import type { UserRecord } from '~/foundation/api/types';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { SUBSCRIBE_PARAM } from '~/foundation/config/queryKeys';
import { currentSearch } from '~/foundation/shell/address/address';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { loadWhenIdle } from '~/foundation/shell/idleCode';
import { useLanguage } from '~/foundation/shell/language';
import { selectedSubscriptionStore } from '~/foundation/shell/selectedSubscription';
import { useUserContext } from '~/foundation/shell/user';
import { BellIcon } from '~/foundation/ui/icons/BellIcon';
import { lazyOptional, lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { HeaderBrand } from '~/frame/layout/HeaderBrand';
import controlStyles from '~/frame/layout/headerControl.module.css';
import { useLayout } from '~/frame/layout/layoutContext';
import { ThemeToggle } from '~/frame/layout/ThemeToggle';
import { useSidebarVisibility } from '~/frame/layout/useSidebarVisibility';
import { canBumpSubscription } from '~/plans/plans';
import { priceStore } from '~/plans/priceStore';
import { useOpenPriceList } from '~/plans/useOpenPriceList';
import styles from './AppHeader.module.css';
import { BumpSubscriptionButton } from './BumpSubscriptionButton';
import { LanguageMenu } from './LanguageMenu';
import { UserMenu } from './UserMenu';

const isPriceListRequested = () =>
  Boolean(selectedSubscriptionStore.getState().tariff) || new URLSearchParams(currentSearch()).has(SUBSCRIBE_PARAM);

const loadNotices = () => import('./HeaderNotices');
const AskedNotices = lazyOverlay(loadNotices);
const LaterNotices = lazyOptional(() => loadWhenIdle(loadNotices));

/**
 * Shows signed-in users the notices that open by themselves. The code of the notices loads when the page is idle, and
 * no error message appears if that fails. If the user has followed a link to the price list, the code loads at once,
 * and after a failure the user can retry.
 */
function HeaderNotices({ user }: { user: UserRecord }) {
  const [Notices] = useState(() => (isPriceListRequested() ? AskedNotices : LaterNotices));
  return <Notices user={user} />;
}

interface AppHeaderProps {
  height: string;
  maxWidth: CSSProperties['maxWidth'];
  /** More controls, which stand before the language menu. */
  children?: ReactNode;
}

/** The standard header of a page: logo, offer of a better plan, language, colour mode, news and user menu. */
export function AppHeader({ height, maxWidth, children }: AppHeaderProps) {
  const { t, updateLanguage } = useLanguage();
  const { user, displayedUsername } = useUserContext();
  const { isNewVariant } = useUrlVariant();
  const isLoadingPrice = priceStore(({ isLoading }) => isLoading);
  const { isShowSidebar } = useSidebarVisibility();
  const layout = useLayout();
  const priceList = useOpenPriceList();
  const iconColor = isNewVariant ? 'var(--white01)' : 'var(--neutralsLight)';

  // Choosing a language reloads the whole page. An offline device can't do that and would show no page at all, so the
  // user gets an error message instead.
  const chooseLanguage = (code: string) =>
    navigator.onLine ? updateLanguage(code) : toasts.errorToast(t('common:unknown_error_repeat'));

  return (
    <header className={styles.bar} data-variant={isNewVariant ? 'new' : undefined} style={{ height }}>
      <Suspense>{user && <HeaderNotices user={user} />}</Suspense>
      <div className={styles.row} style={{ maxWidth }}>
        <Link to="/" className={styles.home}>
          <HeaderBrand />
        </Link>
        <div className={styles.middle}>
          {user && canBumpSubscription(user) && (
            <BumpSubscriptionButton
              {...(isNativePlatform() && { miw: 0, maw: 160 })}
              isLoadingPrice={isLoadingPrice}
              onClick={() => priceList.open()}
            />
          )}
        </div>
        <div className={styles.controls}>
          {children}
          <LanguageMenu onClick={chooseLanguage} color={isNewVariant ? iconColor : undefined} />
          {!isNativePlatform() && <ThemeToggle color={iconColor} />}
          <UnstyledButton
            className={controlStyles.control}
            aria-label={t('chat:news')}
            onClick={layout.openNews.onOpen}
          >
            <BellIcon size="20px" color={iconColor} />
            {layout.isNotificationNews && <span className={styles.unread} />}
          </UnstyledButton>
          <UserMenu isShowMinimal={isShowSidebar} displayedUsername={displayedUsername} avatar={user?.avatar} />
        </div>
      </div>
    </header>
  );
}

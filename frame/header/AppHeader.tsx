import { UnstyledButton } from '@mantine/core';
import type { CSSProperties, ReactNode } from 'react';
import { Link } from 'react-router';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { BellIcon } from '~/foundation/ui/icons/BellIcon';
import { lazyOverlay } from '~/foundation/ui/lateParts/lazyPart';
import { toasts } from '~/foundation/ui/toasts/toasts';
import { HeaderBrand } from '~/frame/layout/HeaderBrand';
import controlStyles from '~/frame/layout/headerControl.module.css';
import { useLayout } from '~/frame/layout/layoutContext';
import { ThemeToggle } from '~/frame/layout/ThemeToggle';
import { useSidebarVisibility } from '~/frame/layout/useSidebarVisibility';
import { canBumpSubscription } from '~/plans/plans';
import { usePrice } from '~/plans/priceStore';
import { usePriceList } from '~/plans/usePriceList';
import styles from './AppHeader.module.css';
import { BumpSubscriptionButton } from './BumpSubscriptionButton';
import { LanguageMenu } from './LanguageMenu';
import { UserMenu } from './UserMenu';

// Visitors aren't greeted.
const HeaderNotices = lazyOverlay(() => import('./HeaderNotices'));

interface AppHeaderProps {
  height: string;
  maxWidth: CSSProperties['maxWidth'];
  /** More controls, before the language menu. */
  children?: ReactNode;
}

export function AppHeader({ height, maxWidth, children }: AppHeaderProps) {
  const { t, updateLanguage } = useLanguage();
  const { user, displayedUsername } = useUserContext();
  const { isNewVariant } = useUrlVariant();
  const { isLoading: isLoadingPrice } = usePrice();
  const { isShowSidebar } = useSidebarVisibility();
  const layout = useLayout();
  const priceList = usePriceList();
  const iconColor = isNewVariant ? 'var(--white01)' : 'var(--neutralsLight)';

  // The page loads anew: without a line there would be none.
  const chooseLanguage = (code: string) =>
    navigator.onLine ? updateLanguage(code) : toasts.errorToast(t('common:unknown_error_repeat'));

  return (
    <header className={styles.bar} data-variant={isNewVariant ? 'new' : undefined} style={{ height }}>
      {user && <HeaderNotices user={user} isPriceListOpen={priceList.isOpen} openPriceList={priceList.open} />}
      <div className={styles.row} style={{ maxWidth }}>
        <Link to="/" className={styles.home}>
          <HeaderBrand />
        </Link>
        <div className={styles.middle}>
          {user && canBumpSubscription(user) && (
            <BumpSubscriptionButton isLoadingPrice={isLoadingPrice} onClick={() => priceList.open()} />
          )}
        </div>
        <div className={styles.controls}>
          {children}
          <LanguageMenu onClick={chooseLanguage} color={iconColor} />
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

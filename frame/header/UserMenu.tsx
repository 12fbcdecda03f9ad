/*
 * Renders the menu button in the header and holds the state that its late-loaded parts share. The
 * rows and the install dialog come through dynamic imports, so the header can appear before their
 * code arrives. The count of remaining requests is kept here, refreshed through the menu's toggle
 * handler and passed down to the rows. The install dialog is a sibling of the menu, so it doesn't
 * depend on the list being mounted; a row opens it through `instructions.open`.
 */
import { Loader } from '@mantine/core';
import { Suspense, useEffect } from 'react';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useAnalytics } from '~/foundation/shell/analytics/analytics';
import { loadWhenIdle, prefetchSmallWhenIdle } from '~/foundation/shell/idleCode';
import { useUserContext } from '~/foundation/shell/user';
import { HoverMenu } from '~/foundation/ui/controls/HoverMenu';
import { MenuIcon } from '~/foundation/ui/icons/MenuIcon';
import { lazyDialog, lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { useBackOnline } from '~/foundation/ui/lateParts/missingParts';
import styles from './menu.module.css';
import { UserAvatar } from './UserAvatar';
import { useInstallInstructions } from './useInstallInstructions';
import { useRequestsLeft } from './useRequestsLeft';

/**
 * One loader serves the lazy component, the idle loading and the retry after a lost connection, so
 * they all ask for the same module.
 */
const loadList = () => import('./UserMenuList');
const loadTooltip = () => import('~/foundation/ui/controls/kitTooltip');
const UserMenuList = lazyPart(loadList);
/**
 * Goes both to the lazy dialog and to useInstallInstructions, which hands it to useAutoOpen for
 * the case where the dialog opens by itself.
 */
const loadInstructions = () => import('./InstallInstructions');
const InstallInstructions = lazyDialog(loadInstructions);

interface UserMenuProps {
  /**
   * UserAvatar takes initials from this name when it can't show a picture: 'anna maria lee' gives
   * 'AM'.
   */
  displayedUsername?: string;
  avatar?: string | null;
  isShowMinimal: boolean;
}

/** The user menu in the header. Its button shows the user's picture, or an icon for visitors. */
export function UserMenu({ displayedUsername = '', avatar, isShowMinimal }: UserMenuProps) {
  const { user } = useUserContext();
  const { isNewVariant } = useUrlVariant();
  const requestsLeft = useRequestsLeft();
  const instructions = useInstallInstructions(loadInstructions);
  // A boolean keeps the effect below from running again when the user record is replaced by a
  // newer one.
  const isSignedIn = Boolean(user);
  useAnalytics({ user });

  // Visitors seldom open this menu, so its code is loaded in advance only for signed-in users, once the page is idle.
  // The tooltip's code is loaded then, too. It includes code that every dialog needs.
  useEffect(() => {
    if (!isSignedIn) return;
    // A failed early load is ignored here, so that it doesn't surface as an unhandled rejection.
    loadWhenIdle(loadList).catch(() => {});
    // React uses the returned value as the effect's cleanup, on sign-out or unmount.
    return prefetchSmallWhenIdle(loadTooltip);
  }, [isSignedIn]);
  useBackOnline(() => loadList().catch(() => {}), isSignedIn);

  return (
    <>
      <HoverMenu
        label="menu"
        trigger={
          user ? (
            <UserAvatar name={displayedUsername} picture={avatar} />
          ) : (
            <MenuIcon size="24px" color={isNewVariant ? 'var(--white01)' : 'var(--neutralsLight)'} />
          )
        }
        triggerClassName={styles.userTrigger}
        listClassName={styles.userList}
        align="end"
        onToggle={requestsLeft.refresh}
      >
        <Suspense fallback={<Loader className={styles.onItsWay} size="sm" />}>
          <UserMenuList
            isShowMinimal={isShowMinimal}
            requestsLeft={requestsLeft}
            onOpenInstructions={instructions.open}
          />
        </Suspense>
      </HoverMenu>
      <InstallInstructions {...instructions} />
    </>
  );
}

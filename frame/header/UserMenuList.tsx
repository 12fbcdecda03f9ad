/*
 * Builds the rows of the open menu from the user, the app type, the screen width, the platform and
 * the configuration. Each row appears under its own condition, so the order in the markup is the
 * order on the screen. The plan, the profile rows and the sign-out depend on a signed-in user,
 * while the chat row is there for everybody. The count of remaining requests and the opening of
 * the install dialog come from the parent, which outlives this list.
 */
import { appConfig } from '~/foundation/config/appConfig';
import { CHAT_ROUTE } from '~/foundation/config/appConstants';
import { isNativePlatform } from '~/foundation/config/platformInfo';
import { trackGtagEvent, useAnalytics } from '~/foundation/shell/analytics/analytics';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { useAppType } from '~/foundation/shell/appType';
import { useLanguage } from '~/foundation/shell/language';
import { useUserContext } from '~/foundation/shell/user';
import { ChatBubblesIcon } from '~/foundation/ui/icons/ChatBubblesIcon';
import { ImageIcon } from '~/foundation/ui/icons/ImageIcon';
import { LogoutIcon } from '~/foundation/ui/icons/LogoutIcon';
import { PaperPlaneIcon } from '~/foundation/ui/icons/PaperPlaneIcon';
import { SmartphoneIcon } from '~/foundation/ui/icons/SmartphoneIcon';
import { VkLogoIcon } from '~/foundation/ui/icons/VkLogoIcon';
import { useIsNarrow } from '~/foundation/ui/screen';
import { DarkThemeRow } from './DarkThemeRow';
import { MenuRow } from './MenuRow';
import styles from './menu.module.css';
import { PlanRow } from './PlanRow';
import { ProfileRows } from './ProfileRows';
import { signOut } from './signOut';
import type { RequestsLeft } from './useRequestsLeft';
import { VersionLabel } from './VersionLabel';

interface UserMenuListProps {
  isShowMinimal: boolean;
  requestsLeft: RequestsLeft;
  onOpenInstructions: () => void;
}

/** The rows of the user menu. */
export default function UserMenuList(props: UserMenuListProps) {
  const { t } = useLanguage();
  // Without a user in a desktop browser, the list shrinks to the chat, the chat bot and the VK
  // row, and the last two also need their addresses in the configuration.
  const { user } = useUserContext();
  const { appType } = useAppType();
  const isNarrow = useIsNarrow();
  const { trackAnalytics, resetAnalytics } = useAnalytics({ utmQuery: useUtmParams() });
  // In the phone app, this adds the theme row and the version, and removes the install row, which
  // is meant for a narrow browser window.
  const isPhoneApp = isNativePlatform();

  // The parent's function opens the dialog without its "do not show" checkbox, because the user
  // has asked for it.
  const openInstructions = () => {
    trackGtagEvent('click', 'menu', 'pwa_install', 1);
    props.onOpenInstructions();
  };

  // The order matters. The event needs the user's id, so it goes out before the analytics are
  // reset, and both steps come before `signOut`, which finishes by reloading the page. The call
  // isn't awaited: if the session can't be ended, the rejection stays uncaught, as signOut.ts
  // expects.
  const leave = () => {
    trackAnalytics(user?.uuid, 'Logout Completed');
    resetAnalytics();
    signOut();
  };

  return (
    <>
      {user && (
        <>
          <PlanRow user={user} requestsLeft={props.requestsLeft} />
          <hr className={styles.divider} />
          <ProfileRows user={user} isShort={props.isShowMinimal} />
        </>
      )}
      <MenuRow Icon={ChatBubblesIcon} testId="chat" to={CHAT_ROUTE}>
        {t('header:menu_item_chat')}
      </MenuRow>
      {user && (
        <MenuRow Icon={ImageIcon} testId="gallery" to="/images">
          {t('common:gallery')}
        </MenuRow>
      )}
      {appConfig.TELEGRAM_BOT_URL && (
        <MenuRow Icon={PaperPlaneIcon} testId="chat_bot" href={appConfig.TELEGRAM_BOT_URL}>
          {t('header:menu_item_chat_bot')}
        </MenuRow>
      )}
      {!user && !appConfig.IS_INTERNATIONAL && appConfig.VK_COMMUNITY_URL && (
        <MenuRow Icon={VkLogoIcon} testId="vk_group" href={appConfig.VK_COMMUNITY_URL}>
          {t('header:menu_item_chat_bot')} VK
        </MenuRow>
      )}
      {user && isNarrow && !isPhoneApp && appType === 'web' && (
        <MenuRow Icon={SmartphoneIcon} testId="mobile_instruction" onClick={openInstructions}>
          {t('header:menu_item_install')}
        </MenuRow>
      )}
      {isPhoneApp && <DarkThemeRow />}
      {user && appType !== 'webapp' && (
        <>
          <hr className={styles.divider} />
          <MenuRow Icon={LogoutIcon} testId="exit" onClick={leave}>
            {t('header:menu_item_exit')}
          </MenuRow>
        </>
      )}
      {isPhoneApp && <VersionLabel />}
    </>
  );
}

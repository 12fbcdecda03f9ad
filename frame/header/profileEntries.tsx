// The rows of the user menu that open the tabs of the profile page.

import type { ComponentType } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import type { TextKey } from '~/foundation/format/translate';
import { HandshakeIcon } from '~/foundation/ui/icons/HandshakeIcon';
import type { IconProps } from '~/foundation/ui/icons/LineIcon';
import { UserIcon } from '~/foundation/ui/icons/UserIcon';
import { type ProfileTab, profileTabsOf } from './profileTabs';

/** A row of the user menu that opens a tab of the profile page. */
export interface ProfileEntry {
  tab: string;
  text: TextKey;
  Icon: ComponentType<IconProps>;
}

/** The values of menu rows that differ from those of the profile tabs, by the tab's key. */
const MENU_OVERRIDES: Partial<Record<ProfileTab, Partial<ProfileEntry>>> = {
  subscribe: { tab: 'personal_data', Icon: UserIcon },
  business: { text: 'common:category_business' },
};

/** Returns a row for each profile tab that the user can open. */
export const profileEntriesOf = (user: UserRecord): ProfileEntry[] =>
  profileTabsOf(user).map(({ key, label, Icon }) => ({ tab: key, text: label, Icon, ...MENU_OVERRIDES[key] }));

/**
 * The only rows for the profile in a short user menu. The menu is short while a side panel, such as the list of chats,
 * is visible. Otherwise the menu has a row for each profile tab.
 */
export const SHORT_PROFILE_ENTRIES: ProfileEntry[] = [
  { tab: 'subscribe', text: 'header:menu_item_profile', Icon: UserIcon },
  { tab: 'referral', text: 'common:invite_friend', Icon: HandshakeIcon },
];

// The rows of the user menu that lead into the profile page's tabs.

import type { ComponentType } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import type { TextKey } from '~/foundation/format/translate';
import { HandshakeIcon } from '~/foundation/ui/icons/HandshakeIcon';
import type { IconProps } from '~/foundation/ui/icons/LineIcon';
import { UserIcon } from '~/foundation/ui/icons/UserIcon';
import { type ProfileTab, profileTabsOf } from './profileTabs';

export interface ProfileEntry {
  tab: string;
  text: TextKey;
  Icon: ComponentType<IconProps>;
}

/** What the menu says in its own way. */
const MENU_OVERRIDES: Partial<Record<ProfileTab, Partial<ProfileEntry>>> = {
  subscribe: { tab: 'personal_data', Icon: UserIcon },
  business: { text: 'common:category_business' },
};

export const profileEntriesOf = (user: UserRecord): ProfileEntry[] =>
  profileTabsOf(user).map(({ key, label, Icon }) => ({ tab: key, text: label, Icon, ...MENU_OVERRIDES[key] }));

/** Shown in place of the group when the panel beside the page leaves the menu little to do. */
export const SHORT_PROFILE_ENTRIES: ProfileEntry[] = [
  { tab: 'subscribe', text: 'header:menu_item_profile', Icon: UserIcon },
  { tab: 'referral', text: 'common:invite_friend', Icon: HandshakeIcon },
];

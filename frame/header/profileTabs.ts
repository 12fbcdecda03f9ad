// The tabs of the profile page: which ones a user sees, and which one the address selects.

import type { ComponentType } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import type { TextKey } from '~/foundation/format/translate';
import { BriefcaseIcon } from '~/foundation/ui/icons/BriefcaseIcon';
import { ChatBotIcon } from '~/foundation/ui/icons/ChatBotIcon';
import { DocumentClockIcon } from '~/foundation/ui/icons/DocumentClockIcon';
import { HandshakeIcon } from '~/foundation/ui/icons/HandshakeIcon';
import type { IconProps } from '~/foundation/ui/icons/LineIcon';
import { RocketIcon } from '~/foundation/ui/icons/RocketIcon';
import { SettingsGearIcon } from '~/foundation/ui/icons/SettingsGearIcon';
import { UserSettingsIcon } from '~/foundation/ui/icons/UserSettingsIcon';
import { isBusinessPlan } from '~/plans/plans';

export type ProfileTab = 'subscribe' | 'settings' | 'referral' | 'requests' | 'history' | 'assistant' | 'business';

/** What the profile page and the user menu need to show the button of a tab. */
export interface ProfileTabEntry {
  key: ProfileTab;
  label: TextKey;
  Icon: ComponentType<IconProps>;
}

type TabUser = Pick<UserRecord, 'subscription' | 'isManagedByBusiness'>;

interface ConditionalEntry extends ProfileTabEntry {
  isShown?: (user: TabUser) => boolean;
}

const isBusinessUser = (user: TabUser) => isBusinessPlan(user) || user.isManagedByBusiness;
const isDomestic = () => !appConfig.IS_INTERNATIONAL;

const TABS: ConditionalEntry[] = [
  { key: 'subscribe', label: 'common:personal_data', Icon: UserSettingsIcon },
  { key: 'settings', label: 'common:menu_chat_settings', Icon: SettingsGearIcon },
  { key: 'referral', label: 'common:menu_referral_program', Icon: HandshakeIcon },
  { key: 'requests', label: 'common:menu_additional_requests', Icon: RocketIcon, isShown: isDomestic },
  {
    key: 'history',
    label: 'common:requests_deduction',
    Icon: DocumentClockIcon,
    isShown: (user) => isDomestic() || isBusinessUser(user),
  },
  { key: 'assistant', label: 'common:menu_ai_assistant', Icon: ChatBotIcon, isShown: isDomestic },
  { key: 'business', label: 'profile:business_subscription', Icon: BriefcaseIcon, isShown: isBusinessUser },
];

/** Returns the profile tabs that the user can open. */
export const profileTabsOf = (user: TabUser): ProfileTabEntry[] =>
  TABS.filter(({ isShown }) => !isShown || isShown(user));

/** Returns the tab from the address, or the first tab if the user doesn't have the requested one. */
export const findProfileTab = (tabs: readonly ProfileTabEntry[], asked: string): ProfileTab =>
  tabs.find(({ key }) => key === asked)?.key ?? 'subscribe';

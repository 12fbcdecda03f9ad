// The rows of the user menu that lead into the profile page's tabs.
import type { ComponentType } from 'react';
import type { UserRecord } from '~/foundation/api/types';
import { appConfig } from '~/foundation/config/appConfig';
import { BriefcaseIcon } from '~/foundation/ui/icons/BriefcaseIcon';
import { ChatBotIcon } from '~/foundation/ui/icons/ChatBotIcon';
import { DocumentClockIcon } from '~/foundation/ui/icons/DocumentClockIcon';
import { HandshakeIcon } from '~/foundation/ui/icons/HandshakeIcon';
import type { IconProps } from '~/foundation/ui/icons/LineIcon';
import { RocketIcon } from '~/foundation/ui/icons/RocketIcon';
import { SettingsGearIcon } from '~/foundation/ui/icons/SettingsGearIcon';
import { UserIcon } from '~/foundation/ui/icons/UserIcon';
import { isBusinessPlan } from '~/plans/plans';

export interface ProfileEntry {
  tab: string;
  text: string;
  Icon: ComponentType<IconProps>;
}

interface ConditionalEntry extends ProfileEntry {
  isShown?: (user: UserRecord) => boolean;
}

const isDomestic = () => !appConfig.IS_INTERNATIONAL;

const isBusinessUser = (user: UserRecord) => isBusinessPlan(user) || user.isManagedByBusiness;

const GROUP: ConditionalEntry[] = [
  { tab: 'personal_data', text: 'common:personal_data', Icon: UserIcon },
  { tab: 'settings', text: 'common:menu_chat_settings', Icon: SettingsGearIcon },
  { tab: 'referral', text: 'common:menu_referral_program', Icon: HandshakeIcon },
  { tab: 'requests', text: 'common:menu_additional_requests', Icon: RocketIcon, isShown: isDomestic },
  {
    tab: 'history',
    text: 'common:requests_deduction',
    Icon: DocumentClockIcon,
    isShown: (user) => isDomestic() || isBusinessUser(user),
  },
  { tab: 'assistant', text: 'common:menu_ai_assistant', Icon: ChatBotIcon, isShown: isDomestic },
  { tab: 'business', text: 'common:category_business', Icon: BriefcaseIcon, isShown: isBusinessUser },
];

export const profileGroup = (user: UserRecord): ProfileEntry[] =>
  GROUP.filter(({ isShown }) => !isShown || isShown(user));

/** Shown in place of the group when the panel beside the page leaves the menu little to do. */
export const SHORT_PROFILE_ENTRIES: ProfileEntry[] = [
  { tab: 'subscribe', text: 'header:menu_item_profile', Icon: UserIcon },
  { tab: 'referral', text: 'common:invite_friend', Icon: HandshakeIcon },
];

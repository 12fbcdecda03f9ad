// The profile page: the list of its tabs, and the tab that the address names.
import { Loader } from '@mantine/core';
import { Activity, type ComponentType, Suspense, useState } from 'react';
import { PROFILE_TAB_PARAM } from '~/foundation/config/appConstants';
import { DEFAULT_PROFILE_TAB } from '~/foundation/config/queryKeys';
import { useQueryParamState } from '~/foundation/shell/address/address';
import { useUserContext } from '~/foundation/shell/user';
import { lazyPart } from '~/foundation/ui/lateParts/lazyPart';
import { findProfileTab, type ProfileTab, profileTabsOf } from '~/frame/header/profileTabs';
import styles from './ProfileScreen.module.css';
import { ProfileTabList } from './ProfileTabList';
import { PersonalDataTab } from './personal/PersonalDataTab';
import { useLoadFreeRequests } from './useLoadFreeRequests';
import { useShowToastsFromAddress } from './useShowToastsFromAddress';

const TAB_SCREENS: Record<ProfileTab, ComponentType> = {
  subscribe: PersonalDataTab,
  settings: lazyPart(() => import('./tabs/SettingsTab')),
  referral: lazyPart(() => import('./tabs/ReferralTab')),
  requests: lazyPart(() => import('./tabs/RequestsTab')),
  history: lazyPart(() => import('./tabs/HistoryTab')),
  assistant: lazyPart(() => import('./tabs/AssistantTab')),
  business: lazyPart(() => import('./members/BusinessMembers')),
};

/** Shows the content of the profile page: the list of tabs and the current tab. */
export function ProfileScreen() {
  const { user } = useUserContext();
  const [askedTab, openTab] = useQueryParamState(PROFILE_TAB_PARAM, DEFAULT_PROFILE_TAB);
  const tabs = user ? profileTabsOf(user) : [];
  const currentTab = findProfileTab(tabs, askedTab);

  // A tab is rendered when the user opens it for the first time. After that it keeps its state while it is hidden, but
  // its effects run again each time it is shown.
  const [visited, setVisited] = useState<ProfileTab[]>([]);
  if (!visited.includes(currentTab)) setVisited([...visited, currentTab]);

  useShowToastsFromAddress();
  if (!useLoadFreeRequests()) return <Loader className={styles.loader} size="xl" />;

  return (
    <>
      <ProfileTabList tabs={tabs} currentTab={currentTab} onOpen={openTab} />
      <main className={styles.content}>
        <div className={styles.card}>
          {visited.map((tab) => {
            const Screen = TAB_SCREENS[tab];
            return (
              <Activity key={tab} mode={tab === currentTab ? 'visible' : 'hidden'}>
                <Suspense fallback={<Loader className={styles.loader} size="lg" />}>
                  <Screen />
                </Suspense>
              </Activity>
            );
          })}
        </div>
      </main>
    </>
  );
}

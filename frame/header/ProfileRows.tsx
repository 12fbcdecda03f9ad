/*
 * Renders the profile part of the user menu, either as a short fixed set of rows or as a button
 * that unfolds a group with a row for each tab the user can open. Both forms pass a ProfileEntry
 * to ProfileRow, which builds a MenuRow with an action instead of a link. A click writes the
 * entry's tab into the address and then requests fresh user data.
 */
import { useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import type { UserRecord } from '~/foundation/api/types';
import { PROFILE_TAB_PARAM } from '~/foundation/config/appConstants';
import { useSetQueryParam } from '~/foundation/shell/address/address';
import { useLanguage } from '~/foundation/shell/language';
import { refetchUser } from '~/foundation/shell/user';
import { ChevronDownIcon } from '~/foundation/ui/icons/ChevronDownIcon';
import { UserSettingsIcon } from '~/foundation/ui/icons/UserSettingsIcon';
import { MenuRow } from './MenuRow';
import styles from './menu.module.css';
import { type ProfileEntry, profileEntriesOf, SHORT_PROFILE_ENTRIES } from './profileEntries';

const PROFILE_ROUTE = '/profile';

interface ProfileRowsProps {
  user: UserRecord;
  isShort: boolean;
}

/** The rows of the user menu that open the profile page. */
export function ProfileRows({ user, isShort }: ProfileRowsProps) {
  const { t } = useLanguage();
  const [isExpanded, setIsExpanded] = useState(false);
  // Stays below the hooks, because React needs the same hooks in the same order when isShort
  // changes between renders.
  if (isShort) return SHORT_PROFILE_ENTRIES.map((entry) => <ProfileRow key={entry.tab} entry={entry} />);
  return (
    <>
      <button
        type="button"
        role="menuitem"
        tabIndex={-1}
        className={styles.item}
        data-stays-open
        aria-expanded={isExpanded}
        onClick={() => setIsExpanded(!isExpanded)}
      >
        <UserSettingsIcon size="16px" />
        {t('header:menu_item_profile')}
        <ChevronDownIcon size="16px" className={styles.chevron} />
      </button>
      <div className={styles.group} data-expanded={isExpanded || undefined} inert={!isExpanded}>
        <div>
          {profileEntriesOf(user).map((entry) => (
            <ProfileRow key={entry.tab} entry={entry} isInGroup />
          ))}
        </div>
      </div>
    </>
  );
}

function ProfileRow({ entry: { tab, text, Icon }, isInGroup }: { entry: ProfileEntry; isInGroup?: boolean }) {
  const { t } = useLanguage();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const setQueryParam = useSetQueryParam();

  const openTab = () => {
    // On the profile page, a change of the query parameter is enough. From another page, the row
    // navigates to the route and the tab together. The tab can be 'personal_data', which is no key
    // in profileTabs; findProfileTab turns it into 'subscribe'.
    if (pathname === PROFILE_ROUTE) setQueryParam(PROFILE_TAB_PARAM, tab);
    else navigate(`${PROFILE_ROUTE}?${PROFILE_TAB_PARAM}=${tab}`);
    refetchUser();
  };

  return (
    <MenuRow Icon={Icon} testId={`profile_${tab}`} onClick={openTab} isInGroup={isInGroup}>
      {t(text)}
    </MenuRow>
  );
}

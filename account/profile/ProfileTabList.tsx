import { isMobileUserAgent } from '~/foundation/config/platformInfo';
import { useLanguage } from '~/foundation/shell/language';
import type { ProfileTab, ProfileTabEntry } from '~/frame/header/profileTabs';
import { useLayout } from '~/frame/layout/layoutContext';
import sidePanel from '~/frame/layout/sidePanel.module.css';
import { useSidebarVisibility } from '~/frame/layout/useSidebarVisibility';
import styles from './ProfileTabList.module.css';

interface ProfileTabListProps {
  tabs: ProfileTabEntry[];
  currentTab: ProfileTab;
  onOpen: (tab: ProfileTab) => void;
}

/** The list of tabs beside the page. If there is no room for the list, the header's menu shows the same tabs. */
export function ProfileTabList({ tabs, currentTab, onOpen }: ProfileTabListProps) {
  const { t } = useLanguage();
  const { sidebarRef } = useLayout();
  const { isShowSidebar: hasRoom } = useSidebarVisibility();
  // On phones, the list isn't rendered. So the header finds no list to measure, and shows the tabs in its menu.
  if (isMobileUserAgent()) return null;

  return (
    <nav
      ref={sidebarRef}
      className={`${sidePanel.left} ${styles.list}`}
      aria-label={t('header:menu_item_profile')}
      data-has-room={hasRoom || undefined}
    >
      {tabs.map(({ key, label, Icon }) => (
        <button
          key={key}
          type="button"
          aria-current={key === currentTab ? 'page' : undefined}
          data-test-id={`profile_tab_${key}`}
          onClick={() => onOpen(key)}
        >
          <Icon size="16px" />
          <span>{t(label)}</span>
        </button>
      ))}
    </nav>
  );
}

// The parts of the free chat: beside the column like the chats of a signed-in user, or above it where there is no room.
import { DEMONSTRATION_MODE, IMAGE_MODE, VIDEO_MODE } from '~/foundation/config/queryKeys';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useLanguage } from '~/foundation/shell/language';
import { useLayout } from '~/frame/layout/layoutContext';
import sidePanel from '~/frame/layout/sidePanel.module.css';
import { useSidebarVisibility } from '~/frame/layout/useSidebarVisibility';
import styles from './FreeChatTabs.module.css';
import { type FreeChatMode, openFreeChatMode } from './freeChatAddress';
import { refuseLockedAction } from './signUpGate';

/**
 * The tabs appear in one place at most: in the side panel if it has room, otherwise above the
 * column, and nowhere if a frame leaves no room. The `aside` is rendered even when it is empty, so
 * `sidebarRef` keeps its element while the tabs move.
 */
export function FreeChatTabs({ mode }: { mode: FreeChatMode }) {
  const { sidebarRef } = useLayout();
  const { isShowSidebar: hasRoom } = useSidebarVisibility();
  const { isIframe } = useUrlVariant();
  return (
    <>
      <aside ref={sidebarRef} className={sidePanel.left}>
        {hasRoom && <Tabs mode={mode} place="beside" />}
      </aside>
      {!hasRoom && !isIframe && <Tabs mode={mode} place="above" />}
    </>
  );
}

/** Where the tabs have little room, the open one may lie beyond the edge. */
const scrollIntoSight = (tab: HTMLElement | null) => tab?.scrollIntoView({ inline: 'center', block: 'nearest' });

function Tabs({ mode, place }: { mode: FreeChatMode; place: 'beside' | 'above' }) {
  const { t } = useLanguage();
  // `newChat` is an action and not a mode, so it isn't marked as the open tab, and a click on it
  // leads to `refuseLockedAction` instead of changing the address.
  const tabs: { id: FreeChatMode | 'newChat'; title: string }[] = [
    { id: VIDEO_MODE, title: t('chat:create_video') },
    { id: IMAGE_MODE, title: `🖼️ ${t('common:create_a_images')}` },
    { id: 'newChat', title: t('chat:new_chat') },
    { id: DEMONSTRATION_MODE, title: t('free_chat:tab_name') },
  ];
  // `scrollIntoSight` is defined outside the component, so React sees the same ref at each render
  // and calls it only when a tab becomes the open one or appears. When the ref is removed it gets
  // `null`, which it ignores.
  return (
    <nav className={styles.tabs} data-place={place} aria-label={t('common:chat')}>
      {tabs.map(({ id, title }) => (
        <button
          key={id}
          ref={id === mode ? scrollIntoSight : undefined}
          type="button"
          data-test-id={`free_chat_tab_${id}`}
          aria-current={id === mode ? 'page' : undefined}
          onClick={() => (id === 'newChat' ? refuseLockedAction('try_to_change_tab') : openFreeChatMode(id))}
        >
          {title}
        </button>
      ))}
    </nav>
  );
}

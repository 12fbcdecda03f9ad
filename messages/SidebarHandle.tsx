import { getAssetPath } from '~/foundation/format/assets';
import { useLanguage } from '~/foundation/shell/language';
import { MenuIcon } from '~/foundation/ui/icons/MenuIcon';
import styles from './SidebarHandle.module.css';

/** The button at the left edge that opens the list of chats, for screens that don't show this list beside the chat. */
export function SidebarHandle({ onOpen }: { onOpen: () => void }) {
  const { t } = useLanguage();
  return (
    <div className={styles.column}>
      <button
        type="button"
        className={styles.handle}
        data-test-id="button_menu_change_tab"
        aria-label={t('common:chat')}
        onClick={onOpen}
      >
        <img src={getAssetPath('android-chrome-192x192.png')} alt="" width={24} height={24} draggable={false} />
        <MenuIcon color="currentColor" />
      </button>
    </div>
  );
}

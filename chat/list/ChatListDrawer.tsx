import { Drawer, FocusTrap } from '@mantine/core';
import type { CSSProperties, MouseEvent } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { useDialogStack } from '~/foundation/ui/controls/openDialogs';
import { useSwipeAway } from '~/foundation/ui/controls/useSwipeAway';
import { HEADER_HEIGHT } from '~/frame/layout/PageLayout';
import type { ChatTab } from '../chatTab';
import { ChatList } from './ChatList';
import styles from './ChatListDrawer.module.css';

interface ChatListDrawerProps {
  tabs: readonly ChatTab[];
  isOpen: boolean;
  onClose: () => void;
}

export default function ChatListDrawer({ tabs, isOpen, onClose }: ChatListDrawerProps) {
  const { t } = useLanguage();
  const isOnTop = useDialogStack(isOpen, onClose);
  const swipe = useSwipeAway('left', onClose);

  const closeAfterChoice = ({ target, ctrlKey, metaKey }: MouseEvent) => {
    if (!ctrlKey && !metaKey && (target as Element).closest('[data-closes-drawer]')) onClose();
  };

  return (
    <Drawer.Root
      opened={isOpen}
      onClose={onClose}
      position="left"
      size="min(88vw, 360px)"
      closeOnEscape={isOnTop}
      {...swipe}
    >
      <Drawer.Overlay />
      <Drawer.Content
        classNames={{ content: styles.content }}
        style={{ '--headerHeight': HEADER_HEIGHT } as CSSProperties}
        aria-label={t('common:chat')}
      >
        {/* biome-ignore lint/a11y/noStaticElementInteractions: the element only receives the clicks on the rows inside. */}
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: the rows are links and buttons, which fire a click for keys, too. */}
        <div className={styles.body} onClick={closeAfterChoice}>
          <FocusTrap.InitialFocus />
          <ChatList tabs={tabs} isDrawerOnTop={isOnTop} />
        </div>
      </Drawer.Content>
    </Drawer.Root>
  );
}

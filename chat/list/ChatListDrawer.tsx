/*
 * Slides the chat list in from the left as a dialog over the page. The parent owns `isOpen`, but
 * the drawer is shown only once the focus hook is ready too, and that combined value drives the
 * drawer, the dialog stack and the undo toasts. Being on top of the stack decides whether Escape
 * closes the drawer, and is passed to the list for its keyboard shortcut.
 */
import { Drawer, FocusTrap } from '@mantine/core';
import type { CSSProperties, MouseEvent } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { DialogAnnouncementRegion } from '~/foundation/ui/announcements';
import { useDialogFocus } from '~/foundation/ui/controls/dialogFocus';
import { useDialogStack } from '~/foundation/ui/controls/openDialogs';
import { useSwipeAway } from '~/foundation/ui/controls/useSwipeAway';
import { UndoToastPlace } from '~/foundation/ui/toasts/UndoToastPlace';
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
  const { isReady, prepareFocusReturn } = useDialogFocus(isOpen);
  const isShown = isOpen && isReady;
  const close = () => {
    // Must come before `onClose`, which ends the open state. Mantine's own focus return is
    // switched off below, so the focus goes back by way of this hook.
    prepareFocusReturn();
    onClose();
  };
  const isOnTop = useDialogStack(isShown, close);
  const swipe = useSwipeAway('left', close);

  // Closes the drawer after a click inside an element marked `data-closes-drawer`, such as the
  // button that creates a folder. A click with Ctrl or Cmd opens a link in a new tab, so the
  // drawer stays. This path doesn't prepare a focus return.
  const closeAfterChoice = ({ target, ctrlKey, metaKey }: MouseEvent) => {
    if (!ctrlKey && !metaKey && (target as Element).closest('[data-closes-drawer]')) onClose();
  };

  return (
    <Drawer.Root
      opened={isShown}
      onClose={close}
      returnFocus={false}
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
        data-closing={!isOpen || undefined}
      >
        {isOpen && isOnTop && <DialogAnnouncementRegion />}
        {/* biome-ignore lint/a11y/noStaticElementInteractions: the element only receives the clicks on the rows inside. */}
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: the rows are links and buttons, which fire a click for keys, too. */}
        <div className={styles.body} onClick={closeAfterChoice}>
          <FocusTrap.InitialFocus />
          <ChatList tabs={tabs} isDrawerOnTop={isOnTop} />
        </div>
        <UndoToastPlace isOpen={isShown} />
      </Drawer.Content>
    </Drawer.Root>
  );
}

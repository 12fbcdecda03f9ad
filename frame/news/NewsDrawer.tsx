/*
 * Shows its children in a Mantine drawer with a title and a close button. The parent owns the open
 * state: Mantine's ways of closing and the swipe to the right only call `onClose`, and the drawer
 * closes once `isOpen` becomes false. The dialog stack decides whether this drawer or another
 * dialog reacts to Escape.
 */
import { Drawer, FocusTrap } from '@mantine/core';
import { type ReactNode, useEffect, useState } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { DialogAnnouncementRegion } from '~/foundation/ui/announcements';
import { useDialogStack } from '~/foundation/ui/controls/openDialogs';
import { useSwipeAway } from '~/foundation/ui/controls/useSwipeAway';
import styles from './NewsDrawer.module.css';

interface NewsDrawerProps {
  isOpen: boolean;
  onClose: () => void;
  /**
   * A CSS background, set on both the content and the header so that they match.
   */
  background: string;
  children: ReactNode;
}

/** The drawer at the right edge of the window that contains the news. */
export default function NewsDrawer({ isOpen, onClose, background, children }: NewsDrawerProps) {
  const { t } = useLanguage();
  // Mantine returns the focus after closing only if the drawer was first rendered closed.
  const [isMounted, setIsMounted] = useState(false);
  // If `isOpen` is true from the start, the first render is still closed, and this effect opens
  // the drawer in the next one.
  useEffect(() => setIsMounted(true), []);
  // False while another dialog lies above. Escape then doesn't close this drawer, and it renders
  // no announcement region.
  const isOnTop = useDialogStack(isOpen, onClose);
  const swipe = useSwipeAway('right', onClose);

  return (
    <Drawer.Root
      opened={isOpen && isMounted}
      onClose={onClose}
      closeOnEscape={isOnTop}
      position="right"
      size="clamp(300px, 88vw, 350px)"
      {...swipe}
    >
      <Drawer.Overlay />
      <Drawer.Content classNames={{ content: styles.content }} styles={{ content: { background } }}>
        {isOpen && isOnTop && <DialogAnnouncementRegion />}
        <Drawer.Header className={styles.header} style={{ background }}>
          <Drawer.Title className={styles.title}>{t('chat:news')}</Drawer.Title>
          <Drawer.CloseButton aria-label={t('common:close')} />
        </Drawer.Header>
        <div className={styles.body}>
          <FocusTrap.InitialFocus />
          {children}
        </div>
      </Drawer.Content>
    </Drawer.Root>
  );
}

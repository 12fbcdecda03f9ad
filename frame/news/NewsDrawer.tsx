import { Drawer, FocusTrap } from '@mantine/core';
import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { useIsOnTop } from '~/foundation/ui/controls/openDialogs';
import { useSwipeAway } from '~/foundation/ui/toasts/useSwipeAway';
import styles from './NewsDrawer.module.css';

interface NewsDrawerProps {
  isOpen: boolean;
  onClose: () => void;
  background: string;
  children: ReactNode;
}

export default function NewsDrawer({ isOpen, onClose, background, children }: NewsDrawerProps) {
  const { t } = useLanguage();
  const isOnTop = useIsOnTop(isOpen, onClose);
  const swipe = useSwipeAway('right', onClose);

  return (
    <Drawer
      opened={isOpen}
      onClose={onClose}
      closeOnEscape={isOnTop}
      position="right"
      size="clamp(300px, 88vw, 350px)"
      title={t('chat:news')}
      closeButtonProps={{ 'aria-label': t('common:close') }}
      classNames={{ content: styles.content, header: styles.header, title: styles.title, body: styles.body }}
      styles={{ content: { background }, header: { background } }}
      {...swipe}
    >
      <FocusTrap.InitialFocus />
      {children}
    </Drawer>
  );
}

// A dialog that slides in from the lower edge of the screen, where the thumb reaches it on a phone.
import { Drawer } from '@mantine/core';
import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { DialogAnnouncementRegion } from '../announcements';
import styles from './BottomSheet.module.css';
import { useDialogStack } from './openDialogs';

interface BottomSheetProps {
  isOpen: boolean;
  onClose: () => void;
  title: ReactNode;
  children: ReactNode;
}

/** A dialog that slides in from the bottom of the window. */
export function BottomSheet({ isOpen, onClose, title, children }: BottomSheetProps) {
  const { t } = useLanguage();
  const isOnTop = useDialogStack(isOpen, onClose);
  return (
    <Drawer.Root opened={isOpen} onClose={onClose} closeOnEscape={isOnTop} position="bottom" size="auto">
      <Drawer.Overlay color="#000" backgroundOpacity={0.48} />
      <Drawer.Content classNames={{ content: styles.sheet }}>
        {isOpen && isOnTop && <DialogAnnouncementRegion />}
        <div className={styles.head}>
          <Drawer.Title className={styles.title}>{title}</Drawer.Title>
          <Drawer.CloseButton className={styles.close} size={40} iconSize={18} aria-label={t('common:close')} />
        </div>
        <div className={styles.body}>{children}</div>
      </Drawer.Content>
    </Drawer.Root>
  );
}

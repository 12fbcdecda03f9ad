// A dialog that rises from the lower edge: on a phone, where the thumb is.
import { Drawer } from '@mantine/core';
import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { BackArrowIcon } from '../icons/BackArrowIcon';
import styles from './BottomSheet.module.css';

interface BottomSheetProps {
  isOpen: boolean;
  onClose: () => void;
  title: ReactNode;
  /** Shows the back arrow. */
  onBack?: () => void;
  children: ReactNode;
}

export function BottomSheet({ isOpen, onClose, title, onBack, children }: BottomSheetProps) {
  const { t } = useLanguage();
  return (
    <Drawer.Root opened={isOpen} onClose={onClose} position="bottom" size="auto">
      <Drawer.Overlay color="#000" backgroundOpacity={0.48} />
      <Drawer.Content classNames={{ content: styles.sheet }}>
        <div className={styles.head}>
          {onBack && (
            <button type="button" className={styles.back} aria-label={t('common:back')} onClick={onBack}>
              <BackArrowIcon size="24px" />
            </button>
          )}
          <Drawer.Title className={styles.title}>{title}</Drawer.Title>
          <Drawer.CloseButton className={styles.close} size={40} iconSize={18} aria-label={t('common:close')} />
        </div>
        <div className={`${styles.body} custom-scrollbar`}>{children}</div>
      </Drawer.Content>
    </Drawer.Root>
  );
}

import type { ReactNode } from 'react';
import { useLanguage } from '~/foundation/shell/language';
import { AppButton } from './AppButton';
import { AppModal, DialogMessage, type DialogSize, useDismissDialog } from './AppModal';
import styles from './ConfirmModal.module.css';

interface ConfirmModalProps {
  isOpen: boolean;
  onClose: () => void;
  onConfirm: () => void;
  /** "md" by default. */
  size?: DialogSize;
  title?: ReactNode;
  message?: ReactNode;
  /** The content of the button that confirms, "Yes" by default. */
  yes?: ReactNode;
  isLoading?: boolean;
  /** If true, "Yes" doesn't close the dialog. Instead, the caller closes it when the work is done. */
  isWaiting?: boolean;
  onBack?: () => void;
  returnFocusOnClose?: boolean;
  onCloseComplete?: () => void;
}

/** Asks the user to confirm an action with "Yes" or "No". */
export function ConfirmModal({
  isOpen,
  onClose,
  onConfirm,
  size = 'md',
  title,
  message,
  yes,
  isLoading,
  isWaiting,
  onBack,
  returnFocusOnClose,
  onCloseComplete,
}: ConfirmModalProps) {
  const { t } = useLanguage();

  function confirm() {
    onConfirm();
    if (!isWaiting) onClose();
  }

  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      onBack={onBack}
      returnFocusOnClose={returnFocusOnClose}
      onCloseComplete={onCloseComplete}
      size={size}
      title={title}
      body={
        <>
          <DialogMessage className={styles.message}>{message}</DialogMessage>
          <div className={styles.buttons}>
            <AppButton
              bg="var(--red500)"
              color="var(--neutral-0)"
              miw={80}
              loading={isLoading}
              data-once
              onClick={confirm}
            >
              {yes ?? t('common:yes')}
            </AppButton>
            <NoButton />
          </div>
        </>
      }
    />
  );
}

function NoButton() {
  const { t } = useLanguage();
  return (
    <AppButton bg="var(--buttonPrimary)" color="var(--neutral-0)" miw={80} onClick={useDismissDialog()}>
      {t('common:no')}
    </AppButton>
  );
}

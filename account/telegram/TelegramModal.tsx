/*
 * Puts a title with an icon, a text and the ways to connect into one modal, with room for extra
 * content from the caller. It holds no state and isn't told when the account becomes connected. A
 * dialog that should close at that moment has to watch the user itself, as `TelegramLinkModal`
 * does.
 */
import type { ReactNode } from 'react';
import { AppModal } from '~/foundation/ui/controls/AppModal';
import { PaperPlaneIcon } from '~/foundation/ui/icons/PaperPlaneIcon';
import { TelegramConnect } from './TelegramConnect';
import styles from './TelegramModal.module.css';

interface TelegramModalProps {
  isOpen: boolean;
  onClose: () => void;
  title: string;
  text: string;
  /** Shown below the buttons that connect the account. */
  children?: ReactNode;
}

/** The common frame of the dialogs that connect the account with Telegram. */
export const TelegramModal = ({ isOpen, onClose, title, text, children }: TelegramModalProps) => (
  <AppModal
    isOpen={isOpen}
    onClose={onClose}
    size="xl"
    maxWidth="min(90vw, 527px)"
    title={
      <span className={styles.title}>
        <PaperPlaneIcon size="32px" stroke={2.25} color="var(--blueDefault)" />
        {title}
      </span>
    }
    titleSize={20}
    paddingTop={0}
    returnFocusOnClose={false}
    body={
      <div className={styles.content}>
        <p>{text}</p>
        <TelegramConnect />
        {children}
      </div>
    }
  />
);

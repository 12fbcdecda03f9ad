import { type ReactNode, useEffect, useRef } from 'react';
import { AppModal, DialogMessage, type DialogSize } from '~/foundation/ui/controls/AppModal';
import styles from './InfoModal.module.css';

interface InfoModalProps {
  isOpen: boolean;
  onClose: () => void;
  onBack?: () => void;
  size?: DialogSize;
  borderRadius?: number;
  icon: ReactNode;
  title: string;
  message?: ReactNode;
  /** Shown between the message and the buttons. */
  children?: ReactNode;
  buttons: ReactNode;
  /** On wide screens, keeps the dialog at the same height when its step changes. */
  isTall?: boolean;
}

/** A dialog with one message or question: an icon, a title, a text and buttons. */
export function InfoModal(props: InfoModalProps) {
  const { isOpen, onClose, onBack, size = 'xl', borderRadius, icon, title, message, children, buttons, isTall } = props;
  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      onBack={onBack}
      size={size}
      borderRadius={borderRadius}
      title={title}
      hideHeader
      paddingTop={24}
      body={
        // With this `key`, React replaces the buttons at each step, so that the second click of a double click can't
        // press a button of the next step.
        <div key={title} className={styles.info} data-tall={isTall || undefined}>
          <div className={styles.heading}>
            {icon}
            <Title>{title}</Title>
          </div>
          {message && <DialogMessage>{message}</DialogMessage>}
          {children}
          <div className={styles.buttons}>{buttons}</div>
        </div>
      }
    />
  );
}

/**
 * Takes the focus with each new step. Otherwise the key that pressed a button of the previous step could also press a
 * button of the new one.
 */
function Title({ children }: { children: string }) {
  const title = useRef<HTMLHeadingElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs at each new step, which has another title.
  useEffect(() => title.current?.focus(), [children]);
  return (
    <h2 ref={title} tabIndex={-1} data-autofocus>
      {children}
    </h2>
  );
}

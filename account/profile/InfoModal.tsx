import { type ReactNode, useEffect, useRef } from 'react';
import { AppModal, DialogMessage, type DialogSize } from '~/foundation/ui/controls/AppModal';
import styles from './InfoModal.module.css';

interface InfoModalProps {
  isOpen: boolean;
  onClose: () => void;
  onBack?: () => void;
  size?: DialogSize;
  icon: ReactNode;
  title: string;
  message?: ReactNode;
  /** Between the message and the buttons. */
  children?: ReactNode;
  buttons: ReactNode;
  /** Keeps its height while one step of it follows another. */
  isTall?: boolean;
}

/** Tells or asks one thing: an icon over a title, the message, and what to do about it. */
export function InfoModal(props: InfoModalProps) {
  const { isOpen, onClose, onBack, size = 'xl', icon, title, message, children, buttons, isTall } = props;
  return (
    <AppModal
      isOpen={isOpen}
      onClose={onClose}
      onBack={onBack}
      size={size}
      title={title}
      hideHeader
      paddingTop={24}
      body={
        // Of two steps, the second click of a double click means the first.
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

/** Takes the focus with every new step, so that the button of the last one isn't pressed again by accident. */
function Title({ children }: { children: string }) {
  const title = useRef<HTMLHeadingElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another title is another step.
  useEffect(() => title.current?.focus(), [children]);
  return (
    <h2 ref={title} tabIndex={-1} data-autofocus>
      {children}
    </h2>
  );
}
